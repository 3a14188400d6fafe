/** The ways from a room to the forward picker. */
import { useAuthStore } from '../../auth/authStore';
import { isOnlyOnDevice } from '../../core/messages/content';
import { isMadeByService } from '../../core/messages/origin';
import { openRoute } from '../../core/navigation/navigation';
import { useGroupStore } from '../../im/groups/groupStore';
import { showToast } from '../../ui';
import type { DisplayMessage } from '../displayMessage';
import type { Room } from '../roomContext';
import { mergeItemOf } from './mergeRecord';

/** What only the service may say, nobody can say again. */
export const canForward = (message: DisplayMessage) =>
  !isMadeByService(message) && !isOnlyOnDevice(message);

export const forwardOne = ({ id, content, type, timestamp, extra }: DisplayMessage) =>
  openRoute('ForwardMessage', {
    messageId: id,
    messageContent: content,
    messageType: type,
    timestamp,
    extra,
  });

/** Takes them oldest first, which is how the receiver will read them. */
export function forwardEach(selected: readonly DisplayMessage[]): void {
  const messages = selected.filter(message => !isMadeByService(message));
  const leftOut = selected.length - messages.length;
  if (leftOut > 0) showToast(`${leftOut} 条消息不支持逐条转发`);
  if (messages.length > 0) openRoute('ForwardMulti', { mode: 'individual', messages });
}

export function forwardMerged(messages: readonly DisplayMessage[], { peer }: Room): void {
  const { user } = useAuthStore.getState();
  const members = useGroupStore.getState().groupMembers[peer.id] ?? [];
  // Readers of a record expect the newest first.
  const mergeData = messages.map(message => mergeItemOf(message, { user, members })).reverse();
  openRoute('ForwardMulti', {
    mode: 'merge',
    messages: messages.map((message, place) =>
      place === 0 ? { ...message, extra: { mergeData } } : message,
    ),
  });
}
