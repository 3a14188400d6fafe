/** A schedule or a meeting as a card in a conversation. */
import { ownUserId } from '../../auth/ownUser';
import { logWarn } from '../../core/log';
import { CustomMsgType } from '../../core/messages/kinds';
import { withoutDevice } from '../../im/messages/peer';
import { sendMessage } from '../../im/messages/sendMessage';
import type { EventType, ScheduleEvent } from '../schedule';

export const SCHEDULE_CARD_KINDS = {
  schedule: { customType: CustomMsgType.SCHEDULE_CARD },
  meeting: { customType: CustomMsgType.MEETING_CARD },
};

export interface ScheduleCardContent {
  eventId: string;
  title: string;
  startsAt: string;
  endsAt?: string;
  allDay?: boolean;
  timezone?: string;
  attendees?: readonly { userId: string; userName?: string; responseStatus?: string }[];
  location?: string;
  organizerName?: string;
  content?: string;
}

export function scheduleCardFromEvent(event: ScheduleEvent): ScheduleCardContent {
  const { title, startsAt, endsAt, allDay, timezone, attendees, location, organizerName } = event;
  const facts = { title, startsAt, endsAt, allDay, timezone, attendees, location, organizerName };
  return { eventId: event.id, ...facts, content: event.description };
}

export const buildScheduleCardExt = (card: ScheduleCardContent, kind: EventType) =>
  JSON.stringify(extraOf(card, kind));

export const attendeeUserIdsToCardAttendees = (ids: readonly string[]) =>
  ids.map(userId => ({ userId }));

export const scheduleCardRecipients = (
  attendees: readonly { userId: string }[],
  excluded: readonly string[],
): string[] =>
  [...new Set(attendees.map(({ userId }) => userId))].filter(id => id && !excluded.includes(id));

/** Resolves when the server has it. */
export async function sendScheduleCardToSession(
  conversationId: string,
  isGroup: boolean,
  card: ScheduleCardContent,
  kind: EventType,
): Promise<void> {
  const peer = withoutDevice({ id: conversationId, isGroup });
  if (!ownUserId()) throw new Error('登录状态异常，无法发送日程卡片');
  if (!peer.id) throw new Error('当前会话不存在，无法发送日程卡片');
  const extra = extraOf(card, kind);
  await sendMessage(peer, { type: 'custom', content: card.title, extra }).accepted;
}

export async function sendScheduleCard(userId: string, card: ScheduleCardContent, kind: EventType) {
  if (!userId) throw new Error('收件人无效，无法发送日程卡片');
  await sendScheduleCardToSession(userId, false, card, kind);
}

interface Notice {
  card: ScheduleCardContent;
  kind: EventType;
  recipientIds: readonly string[];
  /** The conversation that gets the first card. */
  sessionId?: string;
  isGroup?: boolean;
}

/** One card after the other. Resolves to the number of those that were not sent. */
export async function notifyScheduleParticipants(notice: Notice): Promise<number> {
  const { card, kind, recipientIds, sessionId, isGroup = false } = notice;
  const sends = recipientIds.map(id => () => sendScheduleCard(id, card, kind));
  if (sessionId) sends.unshift(() => sendScheduleCardToSession(sessionId, isGroup, card, kind));
  const sender = ownUserId();
  let failures = 0;
  for (const send of sends) {
    try {
      if (ownUserId() !== sender) throw new Error('somebody else has signed in');
      await send();
    } catch (error) {
      logWarn('[scheduleCardSend] 卡片发送失败', error);
      failures += 1;
    }
  }
  return failures;
}

/** What is empty is left out. */
function extraOf(card: ScheduleCardContent, kind: EventType) {
  const { eventId, title, startsAt } = card;
  const optional = Object.entries({
    endsAt: card.endsAt,
    allDay: card.allDay,
    timezone: card.timezone,
    attendees: card.attendees?.length ? card.attendees : undefined,
    location: card.location?.trim(),
    organizerName: card.organizerName?.trim(),
    content: card.content?.trim(),
  }).filter(([, value]) => value);
  return {
    ...SCHEDULE_CARD_KINDS[kind],
    eventId,
    title,
    startsAt,
    ...Object.fromEntries(optional),
  };
}
