import type { DisplayMessage } from '../displayMessage';
import { MessageActionSheet } from '../messages/menu/MessageActionSheet';
import type { Frame } from '../messages/menu/popoverPlacement';
import type { Room } from '../roomContext';
import { MESSAGE_ACTIONS } from './actions';

interface Props {
  room: Room;
  message: DisplayMessage;
  /** Of the message's bubble. */
  frame: Frame;
  onClose(): void;
}

/** Taken away at once rather than faded out: the input may have the focus next. */
export function MessageMenu({ room, message, frame, onClose }: Props) {
  const offered = MESSAGE_ACTIONS.filter(action => action.isOffered?.(message, room) ?? true);
  return (
    <MessageActionSheet
      position={frame}
      onClose={onClose}
      choices={offered.map(({ label, icon, done, run }) => ({
        label,
        icon,
        doneLabel: done?.applies(message) ? done.label : undefined,
        onChoose() {
          onClose();
          run(message, room);
        },
      }))}
    />
  );
}
