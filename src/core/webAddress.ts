/** Whether a text is an address on the web. Schemes are compared without regard to letter case. */
export const isHttpUrl = (text: string) => /^https?:\/\//i.test(text);

const ASCII = "[!#-'*-;=?-Z_a-z~]";
const LETTER = String.raw`(?![\0-\x7f])[\p{L}\p{M}\p{N}]`;
/** One that begins a part of the address, as in "/北京", or behind which it goes on: "/2024年报告.pdf", "?城市=". */
const OWN_LETTER = String.raw`(?<=[/=_.#-]|[^\0-\x7f])${LETTER}|${LETTER}(?=(?:${LETTER})*(?:=|/[!-~]|#/|_\([\p{L}\p{N}]|[_.&?#%-][\w%]))`;
const BRACKETS = String.raw`(?<=_)\((?:${ASCII}|${LETTER})*\)|\((?:${ASCII})*\)`;

/**
 * The sentence may go on without a blank. Brackets belong to the address in pairs. The mark that ends
 * a sentence does not, nor do the stars around what is bold.
 */
const WEB_ADDRESS = new RegExp(
  `(https?://(?:${ASCII}|${OWN_LETTER}|${BRACKETS})+(?<![.,;:!?'*]))`,
  'giu',
);

/** The text in pieces, each web address one of its own. Joined again they give the text. */
export const extractUrlFragments = (text: string): { text: string; isUrl: boolean }[] =>
  text
    .split(WEB_ADDRESS)
    // What the pattern captured stands at the odd places.
    .map((piece, index) => ({ text: piece, isUrl: index % 2 === 1 }))
    .filter(piece => piece.text !== '');

export const extractFirstUrl = (text: string): string | null =>
  text.match(WEB_ADDRESS)?.[0] ?? null;

export const isWebAddress = (text: string) => /^https?:\/\/.+$/i.test(text.trim());

/** Without the query, which may hold names, numbers, codes and signatures. */
export const loggableUrl = (url: string) => url.replace(/[?#].*/s, '');
