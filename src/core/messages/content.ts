/** The content text of a message: how its forms are written, and how every form that exists is read. */
import { parseOrNothing } from '../json';
import { asNumber, asText, type Fields, isFields } from '../read';
import { isHttpUrl } from '../webAddress';
import { readMessageExtra } from './extra';
import { type MessageExtra, type MessageKind, mapMsgTypeToType } from './kinds';

/** A content may carry the extra behind itself. This client never writes that form. */
export const EXTRA_SEPARATOR = '__MSG_EXT__';

export function decodeMsgContent(text: string | null | undefined): {
  content: string;
  extra?: MessageExtra;
} {
  const content = text ?? '';
  const at = content.indexOf(EXTRA_SEPARATOR);
  if (at < 0) return { content };
  return {
    content: content.slice(0, at),
    extra: readMessageExtra(content.slice(at + EXTRA_SEPARATOR.length)),
  };
}

export interface MessageBody {
  type: MessageKind;
  content: string;
  extra?: MessageExtra;
}

/**
 * A message as it arrives. Null when it is none: its content is no text, or its `ext` holds
 * something other than an object.
 */
export function readReceivedMessage(fields: Fields): MessageBody | null {
  const { msgType, msgContent = '', ext } = fields;
  const given = (typeof ext === 'string' ? parseOrNothing(ext) : ext) || undefined;
  if ((msgContent !== null && typeof msgContent !== 'string') || (given && !isFields(given))) {
    return null;
  }
  const decoded = decodeMsgContent(msgContent);
  return bodyOf(msgType, decoded.content, readMessageExtra(given) ?? decoded.extra);
}

export const RECALLED_TEXT = '撤回了一条消息';

/** So long after its sending a message can be recalled, in milliseconds. */
export const RECALL_WINDOW = 120_000;

/** A message as a row of the database holds it; a recalled one is only a notice. */
export function readStoredMessage(row: {
  msg_type?: number | null;
  msg_content?: string | null;
  ext?: string | null;
  is_recall?: number | null;
}): MessageBody {
  if (row.is_recall === 1) return { type: 'action', content: RECALLED_TEXT };
  const decoded = decodeMsgContent(row.msg_content);
  const ext = row.ext ? parseOrNothing(row.ext) : undefined;
  // Some rows hold an extra that was encoded twice: `readMessageExtra` decodes a text once more.
  return bodyOf(row.msg_type, decoded.content, readMessageExtra(ext) ?? decoded.extra);
}

const bodyOf = (code: unknown, content: string, extra?: MessageExtra): MessageBody => ({
  type: mapMsgTypeToType(code, extra),
  content,
  ...(extra && { extra }),
});

/** The content as it travels: media with their data, everything else unchanged. */
export function buildMsgContent({ type, content, extra }: MessageBody): string {
  if (type === 'image') return buildImageMsgContent(content, extra);
  if (type === 'video') return buildVideoMsgContent(content, extra);
  if (type === 'file') return buildFileMsgContent(content, extra);
  return content;
}

export const buildImageMsgContent = (url: string, extra?: MessageExtra): string =>
  JSON.stringify({ url, thumbnailUrl: extra?.thumbnailUrl || undefined });

export function buildVideoMsgContent(url: string, extra?: MessageExtra): string {
  const { name, size, mimeType, duration, thumbnailUrl } = mediaFields([extra]);
  return JSON.stringify({ url, name, size, mimeType, duration, thumbnailUrl });
}

export function buildFileMsgContent(url: string, extra?: MessageExtra): string {
  const { name, size, mimeType } = mediaFields([extra]);
  return JSON.stringify({ url, name, size, mimeType });
}

export const UNKNOWN_FILE_NAME = '未知文件';

/** What an image, video or file message shows. */
export interface FileContent {
  url: string;
  name: string;
  size: number;
  mimeType?: string;
  /** Seconds. */
  duration?: number;
  thumbnailUrl?: string;
}

/**
 * Accepts every form that such a content has had: JSON, JSON inside the JSON's `url`, or a bare
 * address, each perhaps followed by an extra. The message's own extra fills what is missing.
 */
export function parseFileContent(
  content: string | null | undefined,
  extra?: MessageExtra | string | null,
): FileContent {
  const { content: text, extra: behind } = decodeMsgContent(content);
  const outer = fieldsIn(content) ?? fieldsIn(text);
  const inner = fieldsIn(outer?.url);
  const { name, ...fields } = mediaFields([outer, inner, behind, readMessageExtra(extra)]);
  const address = decodeMsgContent(asText(inner?.url) ?? asText(outer?.url)).content;
  return {
    url: withoutDoubledSlashes(address) || text,
    name: name || UNKNOWN_FILE_NAME,
    ...fields,
  };
}

/** Only what is still to be uploaded may be a file of this device: others must not name one. */
export const withSafeAddresses = (
  { url, thumbnailUrl = '', ...file }: FileContent,
  { isUnsent = false } = {},
): FileContent => ({
  ...file,
  url: isUnsent || isHttpUrl(url) ? url : '',
  thumbnailUrl: isHttpUrl(thumbnailUrl) ? thumbnailUrl : undefined,
});

const WITH_ADDRESS: readonly MessageKind[] = ['image', 'voice', 'video', 'file'];

/** Media that have not been uploaded: their address is of no use to anybody else, or later. */
export const isOnlyOnDevice = ({ type, content }: MessageBody): boolean =>
  WITH_ADDRESS.includes(type) && !isHttpUrl(parseFileContent(content).url);

const fieldsIn = (text: unknown): Fields | undefined => {
  const value = typeof text === 'string' ? parseOrNothing(text) : undefined;
  return isFields(value) ? value : undefined;
};

const withoutDoubledSlashes = (address: string) => address.replace(/(?<![:/])\/{2,}/g, '/');

/** Each field from the first source that has it. */
function mediaFields(sources: (Fields | undefined)[]): Omit<FileContent, 'url'> {
  const first = <Value>(read: (value: unknown) => Value | undefined, ...names: string[]) => {
    for (const source of sources) {
      for (const name of names) {
        const value = read(source?.[name]);
        if (value) return value;
      }
    }
    return undefined;
  };
  return {
    name: first(asText, 'fileName', 'name') ?? '',
    size: first(asNumber, 'fileSize', 'size') ?? 0,
    mimeType: first(asText, 'mimeType'),
    duration: first(asNumber, 'duration'),
    thumbnailUrl: first(asText, 'thumbnailUrl', 'coverUrl'),
  };
}

const VIDEO_EXTENSIONS = new Set('mp4 avi mov wmv flv mkv webm m4v 3gp'.split(' '));

export function isVideoFile(mimeType?: string | null, fileName?: string | null): boolean {
  if (mimeType?.startsWith('video/')) return true;
  return VIDEO_EXTENSIONS.has(fileName?.split('.').at(-1)?.toLowerCase() ?? '');
}

/**
 * Emoji stand in texts as markers around their key, the code points in lower-case hexadecimal
 * joined by "_". A big emoji is a message of its own size.
 */
export const EMOJI_MARKER_PREFIX = '\u200b[EMOJI:';
export const EMOJI_MARKER_SUFFIX = ']\u200b';
export const BIGEMOJI_MARKER_PREFIX = '\u200b[BIGEMOJI:';
export const BIGEMOJI_MARKER_SUFFIX = ']\u200b';

export const emojiMarker = (key: string, isBig = false) =>
  isBig
    ? BIGEMOJI_MARKER_PREFIX + key + BIGEMOJI_MARKER_SUFFIX
    : EMOJI_MARKER_PREFIX + key + EMOJI_MARKER_SUFFIX;

/** Each captures the key. New with every call: a global pattern remembers where it stopped. */
export const buildEmojiMarkerRegex = () => /\u200b\[EMOJI:([a-f0-9_]+)\]\u200b/g;
export const buildBigEmojiMarkerRegex = () => /\u200b\[BIGEMOJI:([a-f0-9_]+)\]\u200b/g;
/** The key of an emoji comes first, that of a big one second. */
export const buildCombinedMarkerRegex = () =>
  new RegExp(`${buildEmojiMarkerRegex().source}|${buildBigEmojiMarkerRegex().source}`, 'g');

const MARKER = buildCombinedMarkerRegex();

export type RenderSegment =
  { type: 'text'; text: string } | { type: 'emoji' | 'bigemoji'; codepoint: string };

export function parseRenderSegments(text: string): RenderSegment[] {
  const segments: RenderSegment[] = [];
  let end = 0;
  const addText = (until: number) => {
    if (until > end) segments.push({ type: 'text', text: text.slice(end, until) });
  };
  for (const match of text.matchAll(MARKER)) {
    addText(match.index);
    const [, key, bigKey = ''] = match;
    segments.push({ type: key ? 'emoji' : 'bigemoji', codepoint: key ?? bigKey });
    end = match.index + match[0].length;
  }
  addText(text.length);
  return segments;
}

export const stripAllMarkers = (text: string) => text.replace(MARKER, '');

/** The text with every marker replaced by the character that it stands for. */
export const withEmojiCharacters = (text: string) =>
  text.replace(MARKER, (_marker, key: string | undefined, bigKey: string) =>
    emojiCharacter(key ?? bigKey),
  );

/** Empty for a key that names no character. */
export function emojiCharacter(key: string): string {
  const codePoints = key.split('_').map(part => Number.parseInt(part, 16));
  if (!codePoints.every(codePoint => codePoint <= 0x10ffff)) return '';
  return codePoints.map(codePoint => String.fromCodePoint(codePoint)).join('');
}

export const hasEmojiMarker = (text: string) => text.includes(EMOJI_MARKER_PREFIX);
export const hasBigEmojiMarker = (text: string) => text.includes(BIGEMOJI_MARKER_PREFIX);
export const hasAnyEmojiMarker = (text: string) => hasEmojiMarker(text) || hasBigEmojiMarker(text);
