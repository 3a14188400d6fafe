/** What is being written in a conversation, and how it becomes a message. */
import { withEmojiCharacters } from '../../../core/messages/content';
import type { Mention, MessageQuote } from '../../../core/messages/kinds';
import { retellMessage } from '../../../core/messages/summary';
import { withoutSyllableGaps } from '../../../core/typedText';
import { buildMentionMetadata } from '../../../im/messages/mentions';
import type { OutgoingMessage } from '../../../im/messages/outgoingMessage';
import { startOf } from '../../../ui/text/portions';
import type { DisplayMessage } from '../../displayMessage';

export interface Draft {
  text: string;
  /** The message that it answers. */
  quote?: MessageQuote;
  /** Picked since the text was last empty. */
  mentions: readonly Mention[];
  /** The "@" that somebody's name is being typed behind. */
  openMention?: OpenMention;
}

interface OpenMention {
  at: number;
  /** What stands between the "@" and the caret. */
  filter: string;
  /** Nobody else is to be picked here: the next letter doesn't ask again. */
  isAnswered: boolean;
}

export const NOTHING_WRITTEN: Draft = { text: '', mentions: [] };

export function withText(draft: Draft, text: string, caret = text.length): Draft {
  const found = detectMention(text.slice(0, caret));
  const { openMention } = draft;
  const isAnswered = found?.at === openMention?.at && openMention?.isAnswered === true;
  return {
    ...draft,
    text,
    mentions: text.trim() === '' ? [] : draft.mentions,
    openMention: found && { ...found, isAnswered },
  };
}

/** The "@" begins the text or stands behind a blank: one inside an e-mail address means nobody. */
function detectMention(text: string): Pick<OpenMention, 'at' | 'filter'> | undefined {
  const at = text.lastIndexOf(' @') + 1;
  if (text[at] !== '@') return undefined;
  const filter = text.slice(at + 1);
  return /[ \n]/.test(filter) ? undefined : { at, filter };
}

/** Behind what is there already. */
export function withReply(draft: Draft, reply: string): Draft {
  const { text } = draft;
  if (text.trim() === '') return { ...draft, text: reply };
  return { ...draft, text: text.endsWith(' ') ? text + reply : `${text} ${reply}` };
}

/** Of a long message only as much as shows: the answer would have no room left beside it. */
export function withQuote(draft: Draft, message: DisplayMessage, senderName: string): Draft {
  const { id, type } = message;
  return {
    ...draft,
    quote: { id, content: startOf(retellMessage(message), 2), senderName, type },
  };
}

/** The names take the place of the open "@" and what was typed behind it. */
export function withMentions(draft: Draft, picked: readonly Mention[]): Draft {
  const { text, openMention } = draft;
  if (!openMention) return draft;
  const { at, filter } = openMention;
  const names = picked.map(({ nickname }) => `@${nickname} `).join('');
  const [before, after] = [text.slice(0, at), text.slice(at + 1 + filter.length)];
  return {
    ...draft,
    text: before + names + after,
    // Whoever was picked here by mistake may have the same name, which now means somebody else.
    mentions: [...namedIn(before + after, draft.mentions), ...picked],
  };
}

export const withAnsweredMention = (draft: Draft): Draft => ({
  ...draft,
  openMention: draft.openMention && { ...draft.openMention, isAnswered: true },
});

/** Whoever was picked but is no longer named in the text is not mentioned. */
function namedIn(text: string, picked: readonly Mention[]): Mention[] {
  // Names hold emoji as characters, which a phone's field has made markers.
  const readable = withEmojiCharacters(text);
  return picked.filter(({ nickname }) => readable.includes(`@${nickname}`));
}

export function messageOf({ text, quote, mentions }: Draft): OutgoingMessage {
  const named = namedIn(text, mentions);
  const extra = { ...(quote && { quote }), ...(named.length > 0 && buildMentionMetadata(named)) };
  const hasExtra = Object.keys(extra).length > 0;
  return { type: 'text', content: withoutSyllableGaps(text).trim(), ...(hasExtra && { extra }) };
}
