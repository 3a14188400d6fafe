/** Messages that speak for the service. It takes none of them from a phone, also not as a forward. */
import { asNumber } from '../read';
import type { MessageBody } from './content';
import { CustomMsgType } from './kinds';

/** All others stand in the chat without a sender, or are unknown. */
const CARDS_OF_PEOPLE = new Set<number | undefined>([
  CustomMsgType.CUSTOMER_INVITE_CARD,
  CustomMsgType.SCHEDULE_CARD,
  CustomMsgType.MEETING_CARD,
  CustomMsgType.PERSONAL_CARD,
]);

export const isMadeByService = ({ type, extra }: Pick<MessageBody, 'type' | 'extra'>): boolean =>
  type === 'action' ||
  type === 'card' ||
  (extra?.customType !== undefined && !CARDS_OF_PEOPLE.has(asNumber(extra.customType)));
