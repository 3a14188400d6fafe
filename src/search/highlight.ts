/** The pieces of a text, in which every second one is the keyword, in whatever letter case. */
export function splitAtKeyword(text: string, keyword: string): string[] {
  if (!keyword) return [text];
  return text.split(new RegExp(`(${keyword.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')})`, 'i'));
}

/** Characters. Two lines of a narrow phone hold the first and a keyword. */
const [LEAD, LONGEST] = [12, 200];

/** A long message begins shortly before its keyword, so that the row shows why it was found. */
export function excerpt(text: string, keyword: string): string {
  const line = text.replace(/\s+/g, blanks => (blanks.includes('\n') ? ' ' : blanks));
  const [before = '', ...rest] = splitAtKeyword(line, keyword);
  const lead = [...before];
  const isFar = rest.length > 0 && lead.length > 2 * LEAD;
  const shown = (isFar ? `…${lead.slice(-LEAD).join('')}` : before) + rest.join('');
  return shown.slice(0, LONGEST + keyword.length);
}
