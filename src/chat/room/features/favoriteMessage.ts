import { parseOrNothing } from '../../../core/json';
import {
  decodeMsgContent,
  emojiMarker,
  type MessageBody,
  parseFileContent,
  stripAllMarkers,
} from '../../../core/messages/content';
import { readMessageExtra } from '../../../core/messages/extra';
import { type MessageExtra, MsgTypeCode } from '../../../core/messages/kinds';
import { formatSessionPreview } from '../../../core/messages/preview';
import { retellMessage } from '../../../core/messages/summary';
import { asFields, asNumber, asText, type Fields, isFields } from '../../../core/read';
import { isHttpUrl } from '../../../core/webAddress';
import { wordsOfCard } from '../../../im/favorites/favoriteContent';
import type { OutgoingMessage } from '../../../im/messages/outgoingMessage';

/** What is kept of a message. Kinds that favourites don't have are kept as text that people can read. */
export function keptBodyOf({ type, content, extra }: MessageBody): MessageBody {
  switch (type) {
    case 'custom':
    case 'markdown':
      return { type: 'text', content: retellMessage({ type, content }), extra };
    case 'sticker':
      return isHttpUrl(content)
        ? { type: 'image', content, extra }
        : { type: 'text', content: emojiMarker(content, true), extra };
    case 'card':
      return {
        type: 'text',
        content: formatSessionPreview({ content, msgType: MsgTypeCode.card }),
      };
    default:
      return { type, content, extra };
  }
}

/** The message that a favourite is sent as; media go with their stored addresses. Null when it can't be sent. */
export function parseFavoriteItemToMessage(item: {
  contentType: string;
  content: string;
  displayTitle: string;
}): OutgoingMessage | null {
  const stored = parseOrNothing(item.content);
  const parsed = asFields(stored);
  const raw = typeof parsed.raw === 'string' ? parsed.raw : item.content;
  const display = typeof parsed.text === 'string' ? parsed.text : item.displayTitle;
  // Not every client keeps `raw`, and what else such a content holds is code.
  const words = asText(parsed.raw) ?? (isFields(stored) ? display : item.content);
  const extra = readMessageExtra(parsed.extra) ?? {};
  if (parsed.msgType === 'merge_forward') return { type: 'merge_forward', content: raw };
  switch (item.contentType) {
    case 'text':
    case 'emoji':
    case 'miniprogram':
      return text(wordsOfCard(raw) ?? words);
    case 'link':
      return text(asText(parsed.url) ?? words);
    case 'note':
      return text(
        [parsed.title, parsed.content]
          .map(part => asText(part)?.trim())
          .filter(Boolean)
          .join('\n'),
      );
    case 'image': {
      const { url, thumbnailUrl } = parseFileContent(raw, extra);
      const shape = { width: extra.width, height: extra.height, thumbnailUrl };
      return isHttpUrl(url) ? { type: 'image', content: url, extra: shape } : null;
    }
    case 'video':
    case 'file':
      return fileMessage(item.contentType, raw, extra);
    case 'voice': {
      const voice = decodeMsgContent(raw);
      const duration = extra.duration ?? voice.extra?.duration;
      return isHttpUrl(voice.content)
        ? { type: 'voice', content: voice.content, extra: { duration } }
        : null;
    }
    case 'location':
      return locationMessage(parsed, words);
    default:
      return null;
  }
}

const text = (content: string): OutgoingMessage | null =>
  content ? { type: 'text', content } : null;

function fileMessage(
  type: 'video' | 'file',
  raw: string,
  stored: MessageExtra,
): OutgoingMessage | null {
  const { url, name, size, ...more } = parseFileContent(raw, stored);
  if (!isHttpUrl(url)) return null;
  return { type, content: url, extra: { fileName: name, fileSize: size, ...more } };
}

function locationMessage(parsed: Fields, words: string): OutgoingMessage | null {
  const place = isFields(parsed.extra) ? parsed.extra : parsed;
  const [latitude, longitude] = [asNumber(place.latitude), asNumber(place.longitude)];
  const address = asText(place.address) ?? stripAllMarkers(words);
  if (!address || latitude === undefined || longitude === undefined) return text(address);
  return { type: 'location', content: address, extra: { latitude, longitude, address } };
}
