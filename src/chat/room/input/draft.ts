/** What is being written in a conversation, and how it becomes a message. */
import type { Mention, MessageQuote } from '../../../core/messages/kinds';
import { summarizeMessage } from '../../../core/messages/summary';
import { buildMentionMetadata } from '../../../im/messages/mentions';
import type { OutgoingMessage } from '../../../im/messages/outgoingMessage';
import type { DisplayMessage } from '../../displayMessage';

export interface Draft {
  text: string;
  /** The message that it answers. */
  quote?: MessageQuote;
  /** Picked since the text was last empty. */
  mentions: readonly Mention[];
}

export const NOTHING_WRITTEN: Draft = { text: '', mentions: [] };

export const withText = (draft: Draft, text: string): Draft => ({
  ...draft,
  text,
  mentions: text.trim() === '' ? [] : draft.mentions,
});

/** Behind what is there already. */
export function withReply(draft: Draft, reply: string): Draft {
  const { text } = draft;
  if (text.trim() === '') return { ...draft, text: reply };
  return { ...draft, text: text.endsWith(' ') ? text + reply : `${text} ${reply}` };
}

export const withQuote = (draft: Draft, message: DisplayMessage, senderName: string): Draft => ({
  ...draft,
  quote: { id: message.id, content: summarizeMessage(message), senderName, type: message.type },
});

/** An "@" that somebody's name is being typed behind. */
export interface OpenMention {
  at: number;
  filter: string;
}

/** The "@" begins the text or stands behind a blank: one inside an e-mail address means nobody. */
export function detectMention(text: string): OpenMention | null {
  const at = text.lastIndexOf(' @') + 1;
  if (text[at] !== '@') return null;
  const filter = text.slice(at + 1);
  return /[ \n]/.test(filter) ? null : { at, filter };
}

/** The names take the place of the open "@" and what was typed behind it. */
export function withMentions(
  draft: Draft,
  { at, filter }: OpenMention,
  picked: readonly Mention[],
): Draft {
  const names = picked.map(({ nickname }) => `@${nickname} `).join('');
  const rest = draft.text.slice(at + 1 + filter.length);
  return {
    ...draft,
    text: draft.text.slice(0, at) + names + rest,
    mentions: [...draft.mentions, ...picked],
  };
}

/** Whoever was picked but is no longer named in the text is not mentioned. */
export function messageOf({ text, quote, mentions }: Draft): OutgoingMessage {
  const named = mentions.filter(({ nickname }) => text.includes(`@${nickname}`));
  const extra = { ...(quote && { quote }), ...(named.length > 0 && buildMentionMetadata(named)) };
  const hasExtra = Object.keys(extra).length > 0;
  return { type: 'text', content: text.trim(), ...(hasExtra && { extra }) };
}
