/** How each kind of message is drawn. What has no entry says in one line what it is. */

import { parseProduct } from '../../core/messages/cards';
import type { MessageKind } from '../../core/messages/kinds';
import { openRoute } from '../../core/navigation/navigation';
import { asNumber } from '../../core/read';
import type { DisplayMessage } from '../displayMessage';
import { recordView } from '../forward/RecordCard';
import { CARDS, interactiveViewOf, PRODUCT_TEXT, UNKNOWN_CARD } from './cards/cardViews';
import { locationView } from './kinds/locationView';
import { FileBubble, PictureBubble, VideoBubble } from './kinds/MediaMessages';
import { StickerMessage } from './kinds/StickerMessage';
import { MarkdownMessage, OneLineMessage, TextMessage } from './kinds/TextMessages';
import { voiceView } from './kinds/voiceView';
import type { MessageView } from './messageView';

const KINDS: Partial<Record<MessageKind, MessageView>> = {
  text: { Content: TextMessage, frame: 'bubble' },
  image: { Content: PictureBubble, frame: 'bare' },
  video: { Content: VideoBubble, frame: 'bare' },
  file: { Content: FileBubble, frame: 'bare' },
  merge_forward: recordView,
  voice: voiceView,
  location: locationView,
  sticker: { Content: StickerMessage, frame: 'bare' },
  markdown: { Content: MarkdownMessage, frame: 'bubble' },
};

const ONE_LINE: MessageView = { Content: OneLineMessage, frame: 'bubble' };

export function viewOf(message: DisplayMessage): MessageView {
  const view = viewOfKind(message);
  // Whatever an assistant says about a task leads to that task.
  const task = message.extra?.assistantTask;
  return task ? { ...view, onPress: () => openRoute('AssistantTaskDetail', task) } : view;
}

function viewOfKind({ type, content, extra }: DisplayMessage): MessageView {
  if (type === 'custom') return CARDS[asNumber(extra?.customType) ?? -1] ?? UNKNOWN_CARD;
  if (type === 'card') return interactiveViewOf(content);
  if (type === 'text' && parseProduct(content)) return PRODUCT_TEXT;
  return KINDS[type] ?? ONE_LINE;
}
