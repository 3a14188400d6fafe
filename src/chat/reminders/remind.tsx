/** The action "提醒" on a message. */
import { useAuthStore } from '../../auth/authStore';
import { summarizeMessage } from '../../core/messages/summary';
import { useGroupStore } from '../../im/groups/groupStore';
import { useMessageStore } from '../../im/messages/messageStore';
import { findFriend } from '../../im/people/friendStore';
import { showToast, useAction } from '../../ui';
import type { DisplayMessage } from '../displayMessage';
import { quotedName } from '../room/messageRules';
import type { Room } from '../roomContext';
import { type CustomEntry, RemindPickerModal } from './RemindPickerModal';
import { reminderService } from './reminderService';

/** What was typed is still there the next time in the same room. */
const lastEntries = new WeakMap<Room, CustomEntry>();

export const askForReminder = (message: DisplayMessage, room: Room) =>
  room.present(close => <ReminderSheet message={message} room={room} onClose={close} />);

function ReminderSheet(props: { message: DisplayMessage; room: Room; onClose(): void }) {
  const { message, room, onClose } = props;
  const schedule = useAction(
    (remindAt: number) =>
      reminderService.scheduleReminder({ ...sourceOf(message, room), remindAt }),
    {
      failureTitle: '设置失败',
      failure: '请稍后重试',
      onDone() {
        onClose();
        showToast('已设置提醒，消息助手将在指定时间提醒你');
      },
    },
  );
  return (
    <RemindPickerModal
      visible
      lastEntry={lastEntries.get(room)}
      onEntryChange={entry => lastEntries.set(room, entry)}
      onSelect={schedule.run}
      onCancel={onClose}
    />
  );
}

function sourceOf(message: DisplayMessage, { peer, title }: Room) {
  const { user } = useAuthStore.getState();
  const members = useGroupStore.getState().groupMembers[peer.id] ?? [];
  const conversation = useMessageStore.getState().conversations.find(({ id }) => id === peer.id);
  const friend = findFriend(peer.id);
  return {
    messageId: message.id,
    conversationId: peer.id,
    conversationName: title,
    conversationAvatar: conversation?.avatar || friend?.avatar,
    senderName: quotedName(message, { user, members }, peer.isGroup ? '群成员' : title),
    isGroup: peer.isGroup,
    content: summarizeMessage(message),
  };
}
