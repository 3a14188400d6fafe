import type { PhoneContact } from '../../platform/privacy/addressBook.types';

/** The contacts of a ".vcf" file, as phones and mail programs export it. */
export function readVCards(text: string): PhoneContact[] {
  return text
    .split(/^BEGIN:VCARD/im)
    .slice(1)
    .map(card => {
      const lines = unfold(card);
      // "N" holds the family name first, then the given one.
      const name = property(lines, 'FN') || property(lines, 'N').replaceAll(';', '');
      return { name, phone: property(lines, 'TEL').replace(/^tel:/i, '') };
    });
}

const isQuoted = (line: string) => /^[^:]*QUOTED-PRINTABLE/i.test(line);

/** A long line goes on behind a blank or, where it is quoted, after a "=" at its end. */
function unfold(card: string): string[] {
  const lines: string[] = [];
  for (const line of card.replace(/\r?\n[ \t]/g, '').split(/\r?\n/)) {
    const last = lines.at(-1) ?? '';
    if (last.endsWith('=') && isQuoted(last)) lines.splice(-1, 1, last.slice(0, -1) + line);
    else lines.push(line);
  }
  return lines;
}

/** The first of its name, which may stand in a group: "item1.TEL;type=CELL:138…". */
function property(lines: readonly string[], name: string): string {
  const start = new RegExp(`^([\\w-]+\\.)?${name}[;:]`, 'i');
  const line = lines.find(candidate => start.test(candidate)) ?? '';
  const value = line.slice(line.indexOf(':') + 1);
  return (isQuoted(line) ? unquote(value) : value).replace(/\\([,;\\])/g, '$1').trim();
}

function unquote(value: string): string {
  try {
    return decodeURIComponent(value.replaceAll('%', '%25').replaceAll('=', '%'));
  } catch {
    return ''; // not UTF-8
  }
}
