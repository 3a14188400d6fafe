/** Tasks and schedules that come of a conversation. */
import { rememberUser } from '../../../auth/authStore';
import { logWarn } from '../../../core/log';
import { navigateToScheduleEdit, openRoute } from '../../../core/navigation/navigation';
import { useMessageStore } from '../../../im/messages/messageStore';
import type { Peer } from '../../../im/messages/peer';
import { isHumanId } from '../../../people/person';
import { showAlert } from '../../../platform/dialogs/alert';
import { SchedulePickerSheet } from '../../../schedules/cards/SchedulePickerSheet';
import {
  scheduleCardFromEvent,
  sendScheduleCardToSession,
} from '../../../schedules/cards/scheduleCards';
import type { EventType, ScheduleEvent } from '../../../schedules/schedule';
import type { TaskDraft } from '../../../tasks/task';
import { showToast } from '../../../ui';
import type { DisplayMessage } from '../../displayMessage';
import type { Room } from '../../roomContext';
import {
  buildTaskSourceSnapshot,
  extractMentionedUserIds,
  summarizeMessageForTask,
} from '../../taskSource';
import { ChatHeaderMenu } from './ChatHeaderMenu';

export function createTask(message: DisplayMessage, { peer, title }: Room): void {
  const snapshot = buildTaskSourceSnapshot(message, { name: title, isGroup: peer.isGroup });
  const draft: TaskDraft = {
    title: summarizeMessageForTask(message),
    sourceType: 'message',
    sourceConversationId: peer.id,
    sourceMessageId: message.id,
    sourceSnapshot: JSON.stringify(snapshot),
    followerIds: extractMentionedUserIds(message),
  };
  openRoute('TaskEdit', { draft });
}

/** Opens the editor for a schedule or meeting of this conversation, perhaps made from messages. */
export const openSchedule = (
  peer: Peer,
  messages: readonly DisplayMessage[],
  eventType: EventType,
) =>
  navigateToScheduleEdit({
    eventType,
    sourceConversationId: peer.id,
    sourceConversationIsGroup: peer.isGroup,
    ...(messages.length > 0 && { sourceMessageIds: messages.map(({ id }) => id) }),
    initialParticipants: defaultScheduleParticipants(peer),
  });

export const defaultScheduleParticipants = ({ id, isGroup }: Peer): string[] =>
  isGroup || !isHumanId(id) ? [] : [id];

export function scheduleSelected(messages: readonly DisplayMessage[], { peer }: Room): void {
  useMessageStore.getState().exitMultiSelect();
  openSchedule(peer, messages, 'schedule');
}

export function openScheduleMenu(room: Room): void {
  room.present(close => (
    <ChatHeaderMenu
      visible
      onClose={close}
      onNewSchedule={() => openSchedule(room.peer, [], 'schedule')}
      onNewMeeting={() => openSchedule(room.peer, [], 'meeting')}
      onPickExisting={() => pickSchedule(room)}
    />
  ));
}

function pickSchedule({ peer, present }: Room): void {
  present(close => (
    <SchedulePickerSheet
      visible
      onClose={close}
      onPick={event => {
        close();
        void sendCard(event, peer);
      }}
    />
  ));
}

async function sendCard(event: ScheduleEvent, { id, isGroup }: Peer): Promise<void> {
  const isSameUser = rememberUser();
  try {
    await sendScheduleCardToSession(id, isGroup, scheduleCardFromEvent(event), event.eventType);
    showToast(event.eventType === 'meeting' ? '会议卡片已发送' : '日程卡片已发送');
  } catch (error) {
    logWarn('[ChatRoom] send schedule card failed:', error);
    if (isSameUser()) showAlert('提示', '日程卡片发送失败');
  }
}
