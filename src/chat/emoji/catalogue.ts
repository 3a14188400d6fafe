/** The emoji that the picker offers. `scripts/emoji/tables.ts` writes the table. */
import { emojiCharacter } from '../../core/messages/content';
import groups from './groups.json';

export interface EmojiInfo {
  glyph: string;
  group: string;
  /** Its Chinese name, for screen readers. */
  label: string;
}

export interface EmojiEntry {
  codepoint: string;
  info: EmojiInfo;
}

export const STICKER_TAB_KEY = '_sticker';

export const EMOJI_GROUP_TABS = [
  { key: 'Smileys & Emotion', label: '表情' },
  { key: STICKER_TAB_KEY, label: '贴图' },
  { key: 'People & Body', label: '人物' },
  { key: 'Animals & Nature', label: '动物' },
  { key: 'Food & Drink', label: '食物' },
  { key: 'Activities', label: '运动' },
  { key: 'Travel & Places', label: '交通' },
  { key: 'Objects', label: '物体' },
  { key: 'Symbols', label: '符号' },
  { key: 'Flags', label: '旗帜' },
] as const;

/** By key, in the picker's order. Not an object: there a key like "2614" would jump to the front. */
export const emojiMap: ReadonlyMap<string, EmojiInfo> = new Map(
  Object.entries(groups).flatMap(([group, emoji]) =>
    emoji.map(([key = '', label = '']) => [key, { glyph: emojiCharacter(key), group, label }]),
  ),
);

export const getEmojiInfo = (key: string) => emojiMap.get(key);

export const glyphToCodepointMap: ReadonlyMap<string, string> = new Map(
  [...emojiMap].map(([key, { glyph }]) => [glyph, key]),
);

export function getEmojiByGroup(): Map<string, EmojiEntry[]> {
  const byGroup = new Map<string, EmojiEntry[]>();
  for (const [codepoint, info] of emojiMap) {
    const entries = byGroup.get(info.group) ?? [];
    entries.push({ codepoint, info });
    byGroup.set(info.group, entries);
  }
  return byGroup;
}
