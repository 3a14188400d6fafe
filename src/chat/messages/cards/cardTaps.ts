/** Where the cards lead that point to something in the app. */
import { readPersonalCard, readReminderCard, readScheduleCard } from '../../../core/messages/cards';
import { remindedTaskId } from '../../../core/messages/taskReminder';
import { openRoute, pushRoute } from '../../../core/navigation/navigation';
import type { DisplayMessage } from '../../displayMessage';
import { callPerson } from '../../room/features/call';
import type { Room } from '../../roomContext';

export function openReminded({ extra = {} }: DisplayMessage): void {
  const card = readReminderCard(extra);
  if (!card.sourceConversationId) return;
  const taskId = remindedTaskId(card.sourceConversationId);
  if (taskId) {
    pushRoute('TaskDetail', { taskId });
    return;
  }
  pushRoute('ChatRoom', {
    // The assistant of older versions has put it so where it was asked on a friend's profile.
    sessionId: card.sourceConversationId.replace(/^contact-/, ''),
    name: card.sourceConversationName || '聊天',
    isGroup: card.sourceIsGroup,
    scrollToMessageId: card.sourceMessageId,
  });
}

export function openSchedule({ extra = {} }: DisplayMessage): void {
  const { eventId } = readScheduleCard(extra);
  if (eventId) openRoute('ScheduleDetail', { eventId });
}

export function openPerson({ extra = {} }: DisplayMessage): void {
  const { username, userId } = readPersonalCard(extra);
  if (username || userId) openRoute('UserProfile', { userId: username || userId });
}

/** The same kind of call once more; not in a group. */
export function callAgain({ extra }: DisplayMessage, room: Room): void {
  const callType = extra?.callType;
  if (!room.peer.isGroup && (callType === 'audio' || callType === 'video'))
    callPerson(room, callType);
}
