/** Messages that speak for the service. It takes none of them from a phone, also not as a forward. */
import { asNumber } from '../read';
import type { MessageBody } from './content';
import { CustomMsgType } from './kinds';

const SERVICE_CARDS = new Set<number | undefined>([
  CustomMsgType.APPROVAL_CARD,
  CustomMsgType.CHECKIN_CARD,
  CustomMsgType.OFFICIAL_NOTICE,
  CustomMsgType.REMINDER_CARD,
  CustomMsgType.CALL_RESULT,
  CustomMsgType.CS_EVALUATE_CARD,
]);

export const isMadeByService = ({ type, extra }: Pick<MessageBody, 'type' | 'extra'>): boolean =>
  type === 'action' || type === 'card' || SERVICE_CARDS.has(asNumber(extra?.customType));
