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
import { asFields, asNumber, asText, type Fields, isFields } from '../../../core/read';
import { isHttpUrl } from '../../../core/webAddress';
import { wordsOfCard } from '../../../im/favorites/favoriteContent';
import type { OutgoingMessage } from '../../../im/messages/outgoingMessage';

/** What is kept of a message. Kinds that favourites don't have are kept as text that people can read. */
export function keptBodyOf({ type, content, extra }: MessageBody): MessageBody {
  switch (type) {
    case 'custom':
    case 'markdown':
      return { type: 'text', content, extra };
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
  const parsed = asFields(parseOrNothing(item.content));
  const raw = typeof parsed.raw === 'string' ? parsed.raw : item.content;
  const display = typeof parsed.text === 'string' ? parsed.text : item.displayTitle;
  const extra = readMessageExtra(parsed.extra) ?? {};
  if (parsed.msgType === 'merge_forward') return { type: 'merge_forward', content: raw };
  switch (item.contentType) {
    case 'text':
    case 'emoji':
    case 'miniprogram':
      return text(wordsOfCard(raw) ?? (raw || display));
    case 'link':
      return text((typeof parsed.url === 'string' ? parsed.url : raw) || display);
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
      return voice.content ? { type: 'voice', content: voice.content, extra: { duration } } : null;
    }
    case 'location':
      return locationMessage(parsed, raw);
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

function locationMessage(parsed: Fields, raw: string): OutgoingMessage | null {
  const place = isFields(parsed.extra) ? parsed.extra : parsed;
  const [latitude, longitude] = [asNumber(place.latitude), asNumber(place.longitude)];
  const address =
    asText(place.address) ?? (typeof parsed.text === 'string' ? stripAllMarkers(parsed.text) : raw);
  if (!address || latitude === undefined || longitude === undefined) return text(address);
  return { type: 'location', content: address, extra: { latitude, longitude, address } };
}
