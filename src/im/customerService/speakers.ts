/** Who speaks in a message of customer service. An extra is given as an object or as its JSON. */
import { readMessageExtra } from '../../core/messages/extra';
import type { CsExt } from '../../core/messages/kinds';

export const CS_ROLE = {
  CUSTOMER: 'customer',
  BOT: 'bot',
  AGENT: 'agent',
  SYSTEM: 'system',
} as const;

export const readCsExt = (extra: unknown): CsExt | null => readMessageExtra(extra)?.cs ?? null;

export const isCsMessage = (extra: unknown) => readCsExt(extra) !== null;

export function csSenderLabel(cs: CsExt | null): string {
  if (!cs) return '';
  if (cs.senderName) return cs.senderName;
  if (cs.role === CS_ROLE.AGENT) return '人工客服';
  return cs.role === CS_ROLE.SYSTEM ? '系统消息' : '澄语客服';
}

/** Nothing for the bot and the customer: the conversation is theirs. */
export function csBubbleSpeakerLabel(extra: unknown): string {
  const cs = readCsExt(extra);
  return cs?.role === CS_ROLE.AGENT || cs?.role === CS_ROLE.SYSTEM ? csSenderLabel(cs) : '';
}
