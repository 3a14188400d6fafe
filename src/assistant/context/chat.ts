/** A conversation's latest messages, and the user's next weeks to plan around. */
import { useAuthStore } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { resolveSessionDisplay } from '../../chat/list/sessionDisplay';
import { formerMember } from '../../chat/room/messageRules';
import { RefusedError } from '../../core/errors';
import { extractPureUserId } from '../../core/ids';
import {
  type MessageBody,
  readStoredMessage,
  withEmojiCharacters,
} from '../../core/messages/content';
import type { MessageKind } from '../../core/messages/kinds';
import { timeOfStored } from '../../core/time/beijingTime';
import { addDays, localTime, toDateKeyFromDate } from '../../core/time/calendar';
import { useGroupStore } from '../../im/groups/groupStore';
import { findSession, messagesWith } from '../../im/messages/peer';
import { useFriendStore } from '../../im/people/friendStore';
import { expandScheduleEvents } from '../../schedules/recurrence/instances';
import { scheduleApi } from '../../schedules/scheduleApi';
import { lastShownDateOf, shownDateOf, toOffsetISO } from '../../schedules/times';
import { messageDAO } from '../../storage';
import type { AssistantRoute } from '../assistantRoute';
import { formatLocalTime } from '../localTimes';
import { type AssistantContextMessage, MESSAGE_KINDS } from './input';

const ASSISTANT_MESSAGE_LIMIT = 20;
const ASSISTANT_MAX_MESSAGE_CHARS = 20_000;
const DAYS_AHEAD = 30;
const EVENT_LIMIT = 50;

/** As in the list of chats: its opener may only have said "来源消息", or who has just written. */
export async function nameOfChat({
  conversationId: id,
  conversationName,
  isGroup,
}: AssistantRoute) {
  const session = await findSession({ id, isGroup }, ownUserId());
  if (!session) return conversationName;
  const { friends } = useFriendStore.getState();
  const { groups } = useGroupStore.getState();
  return resolveSessionDisplay(session, { friends, groups }).displayName || conversationName;
}

/** Oldest first. */
export async function readChatMessages(route: AssistantRoute): Promise<AssistantContextMessage[]> {
  const { conversationId: id, conversationName, isGroup } = route;
  const own = ownUserId();
  const { user } = useAuthStore.getState();
  const members = (isGroup && useGroupStore.getState().groupMembers[id]) || [];
  const nameOf = (userId: string) => {
    if (userId === own) return user?.nickname || user?.name || '我';
    const member = members.find(other => extractPureUserId(other.userId) === userId);
    const known = member?.remarkName || member?.userNickname;
    return known || (isGroup && formerMember(userId)?.nickname) || conversationName;
  };

  const rows = await messageDAO.getNewestMessages(
    messagesWith({ id, isGroup }, own),
    ASSISTANT_MESSAGE_LIMIT,
  );
  if (rows.length === 0) throw new RefusedError('当前会话没有可分析的消息');
  return rows.reverse().map(row => {
    const body = readStoredMessage(row);
    const senderId = extractPureUserId(row.msg_from);
    const time = timeOfStored(row.send_time);
    return {
      // Tasks, schedules and reminders find their way back to a message by its fingerprint.
      id: row.finger_print,
      seq: String(time),
      senderId,
      senderName: nameOf(senderId),
      senderRole: senderId === own ? 'current_user' : 'other',
      msgType: Math.max(0, MESSAGE_KINDS.indexOf(body.type)),
      content: describeMessage(body),
      sendTime: formatLocalTime(time),
    };
  });
}

export const buildChatContext = async (route: AssistantRoute) => ({
  schedule: await loadScheduleSnapshot().catch(() => []),
  conversation: { id: route.conversationId, name: route.conversationName, isGroup: route.isGroup },
});

const WITHOUT_TEXT: Partial<Record<MessageKind, string>> = {
  voice: '[语音]',
  merge_forward: '[合并转发消息]',
  sticker: '[表情]',
};
const LABELS: Partial<Record<MessageKind, string>> = {
  image: '图片',
  video: '视频',
  file: '文件',
  location: '位置',
};

function describeMessage({ type, content }: MessageBody): string {
  const text = withEmojiCharacters(content).trim();
  if (type === 'text' || type === 'markdown') return text.slice(0, ASSISTANT_MAX_MESSAGE_CHARS);
  return WITHOUT_TEXT[type] ?? `[${LABELS[type] ?? type}] ${text}`.trim();
}

async function loadScheduleSnapshot() {
  const today = toDateKeyFromDate(Date.now());
  const from = toOffsetISO(localTime(addDays(today, -1)));
  const to = toOffsetISO(localTime(addDays(today, DAYS_AHEAD), '23:59:59.999'));
  // The server lists a series once, at its first date.
  const instances = expandScheduleEvents(await scheduleApi.list(from, to), from, to);
  return instances.slice(0, EVENT_LIMIT).map(({ event }) => {
    const { id, title, allDay, eventType, status } = event;
    // `now` names no zone, and a server may write another one than the phone's.
    const [startsAt, endsAt] = allDay
      ? [localTime(shownDateOf(event)), localTime(lastShownDateOf(event), '23:59:59')]
      : [event.startsAt, event.endsAt];
    const location = event.location || undefined;
    const attendees = event.attendees.map(({ userId, userName }) => userName || userId);
    return {
      id,
      title,
      startsAt: toOffsetISO(startsAt),
      endsAt: toOffsetISO(endsAt),
      allDay,
      location,
      eventType,
      status,
      attendees,
    };
  });
}
