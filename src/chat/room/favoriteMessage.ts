import { parseOrNothing } from '../../core/json';
import { decodeMsgContent, parseFileContent, stripAllMarkers } from '../../core/messages/content';
import { asFields, asNumber, asText, type Fields, isFields } from '../../core/read';
import { isHttpUrl } from '../../core/webAddress';
import type { OutgoingMessage } from '../../im/messages/outgoingMessage';

/** The message that a favourite is sent as; media go with their stored addresses. Null when it can't be sent. */
export function parseFavoriteItemToMessage(item: {
  contentType: string;
  content: string;
  displayTitle: string;
}): OutgoingMessage | null {
  const parsed = asFields(parseOrNothing(item.content));
  const raw = typeof parsed.raw === 'string' ? parsed.raw : item.content;
  const display = typeof parsed.text === 'string' ? parsed.text : item.displayTitle;
  switch (item.contentType) {
    case 'text':
    case 'emoji':
    case 'miniprogram':
      return text(raw || display);
    case 'link':
      return text((typeof parsed.url === 'string' ? parsed.url : raw) || display);
    case 'note':
      return text(
        [parsed.title, parsed.content]
          .map(part => asText(part)?.trim())
          .filter(Boolean)
          .join('\n'),
      );
    case 'image':
      return raw ? { type: 'image', content: raw } : null;
    case 'video':
    case 'file':
      return fileMessage(item.contentType, raw);
    case 'voice': {
      const voice = decodeMsgContent(raw);
      return voice.content ? { type: 'voice', ...voice } : null;
    }
    case 'location':
      return locationMessage(parsed, raw);
    default:
      return null;
  }
}

const text = (content: string): OutgoingMessage | null =>
  content ? { type: 'text', content } : null;

function fileMessage(type: 'video' | 'file', raw: string): OutgoingMessage | null {
  const { url, name, size, mimeType, duration } = parseFileContent(raw);
  if (!isHttpUrl(url)) return null;
  return { type, content: url, extra: { fileName: name, fileSize: size, mimeType, duration } };
}

function locationMessage(parsed: Fields, raw: string): OutgoingMessage | null {
  const place = isFields(parsed.extra) ? parsed.extra : parsed;
  const [latitude, longitude] = [asNumber(place.latitude), asNumber(place.longitude)];
  const address =
    asText(place.address) ?? (typeof parsed.text === 'string' ? stripAllMarkers(parsed.text) : raw);
  if (!address || latitude === undefined || longitude === undefined) return text(address);
  return { type: 'location', content: address, extra: { latitude, longitude, address } };
}
