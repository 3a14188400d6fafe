import { emojiMarker } from '../../core/messages/content';
import { EMOJI_KEYS } from '../../media/emoji/pictures';
import { emojiMap } from './catalogue';
import { IN_PICTURE_FONT, IN_SYSTEM_EMOJI, toFieldText } from './fieldText';

test('the picker offers every emoji that has a picture', () => {
  expect([...emojiMap.keys()].sort()).toEqual(EMOJI_KEYS);
});

test.each([
  ['the picture font', IN_PICTURE_FONT],
  ['the system’s emoji', IN_SYSTEM_EMOJI],
])('every emoji comes back out of %s as it went in, small and big', (_, spelling) => {
  const all = EMOJI_KEYS.map(key => `${emojiMarker(key)}${emojiMarker(key, true)}1字`);
  const changed = all.filter(text => spelling.toMarkers(toFieldText(text, spelling)) !== text);
  expect(changed).toEqual([]);
  expect(toFieldText(all.join(''), spelling)).not.toContain('EMOJI');
});

test('what has no picture stays as it was typed, also when a part of it has one', () => {
  const typed = `👨‍💻🤝🏻🇨🇳©${emojiMarker('ffff')}`;
  expect(IN_SYSTEM_EMOJI.toMarkers(toFieldText(typed, IN_SYSTEM_EMOJI))).toBe(typed);
});
