/**
 * JSON with integers that are too long for a double: reading turns them into text, so that ids and
 * sequences of 19 digits keep every digit, and writing sends such numbers as text.
 */

/** Says which integers become text: by their digits (sign included) and the member that holds them. */
export type KeepAsText = (digits: string, member: string | undefined) => boolean;

export const isLong: KeepAsText = digits => digits.length - (digits.startsWith('-') ? 1 : 0) >= 16;

/** Every integer under one of the names, whatever its length. */
export const allUnder =
  (members: ReadonlySet<string>): KeepAsText =>
  (_, member) =>
    member !== undefined && members.has(member);

export function parseJson(text: string, keepAsText: KeepAsText = isLong): unknown {
  return JSON.parse(quoteIntegers(text, keepAsText));
}

/** The same; undefined for a text that is no JSON. */
export function parseOrNothing(text: string): unknown {
  try {
    return parseJson(text);
  } catch {
    return undefined;
  }
}

/** Numbers whose text has 16 or more characters are written as strings. */
export function stringifyJson(value: unknown): string {
  return JSON.stringify(value, (_, item) => {
    if (typeof item !== 'number' || !Number.isInteger(item)) return item;
    const digits = BigInt(item).toString();
    return digits.length >= 16 ? digits : item;
  });
}

const NUMBER = /-?[0-9]+(?:\.[0-9]+)?(?:[eE][-+]?[0-9]+)?/y;
const WHOLE = /^-?[0-9]+$/;

/** One pass over the text. Strings are skipped whole, so digits inside them are never touched. */
function quoteIntegers(text: string, keepAsText: KeepAsText): string {
  let result = '';
  let copied = 0;
  let member: string | undefined;
  /** For each open array or object, the member that holds it: array elements go by that name. */
  const holders: (string | undefined)[] = [];
  for (let at = 0; at < text.length; ) {
    const char = text[at];
    if (char === '"') {
      const end = endOfString(text, at);
      if (nextMark(text, end) === ':') member = text.slice(at + 1, end - 1);
      at = end;
    } else if (char === '-' || (char !== undefined && char >= '0' && char <= '9')) {
      NUMBER.lastIndex = at;
      const number = NUMBER.exec(text)?.[0] ?? char;
      if (WHOLE.test(number) && keepAsText(number, member)) {
        result += `${text.slice(copied, at)}"${number}"`;
        copied = at + number.length;
      }
      at += number.length;
    } else {
      if (char === '[' || char === '{') holders.push(member);
      if (char === ']' || char === '}') member = holders.pop();
      at += 1;
    }
  }
  return copied === 0 ? text : result + text.slice(copied);
}

/** The index behind the closing quote. */
function endOfString(text: string, start: number): number {
  let end = start;
  do {
    end = text.indexOf('"', end + 1);
    if (end < 0) return text.length;
  } while (isEscaped(text, end));
  return end + 1;
}

function isEscaped(text: string, at: number): boolean {
  let slashes = 0;
  while (text[at - 1 - slashes] === '\\') slashes += 1;
  return slashes % 2 === 1;
}

function nextMark(text: string, from: number): string | undefined {
  let at = from;
  while (text[at] === ' ' || text[at] === '\n' || text[at] === '\r' || text[at] === '\t') at += 1;
  return text[at];
}
