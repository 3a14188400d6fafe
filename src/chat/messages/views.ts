/** How each kind of message is drawn. What has no entry says in one line what it is. */

import { parseProduct } from '../../core/messages/cards';
import type { MessageKind } from '../../core/messages/kinds';
import { asNumber } from '../../core/read';
import type { DisplayMessage } from '../displayMessage';
import { recordView } from '../forward/RecordCard';
import { locationView } from './locationView';
import type { MessageView } from './messageView';
import { MarkdownMessage, OneLineMessage, TextMessage } from './TextMessages';
import { voiceView } from './voiceView';

const KINDS: Partial<Record<MessageKind, MessageView>> = {
  text: { Content: TextMessage, frame: 'bubble' },
  merge_forward: recordView,
  voice: voiceView,
  location: locationView,
  markdown: { Content: MarkdownMessage, frame: 'bubble' },
};

/** The cards of custom messages, by their `CustomMsgType`. */
const CARDS: Partial<Record<number, MessageView>> = {};

const ONE_LINE: MessageView = { Content: OneLineMessage, frame: 'bubble' };

export function viewOf({ type, content, extra }: DisplayMessage): MessageView {
  if (type === 'custom') return CARDS[asNumber(extra?.customType) ?? -1] ?? ONE_LINE;
  if (type === 'text' && parseProduct(content)) return ONE_LINE;
  return KINDS[type] ?? ONE_LINE;
}
