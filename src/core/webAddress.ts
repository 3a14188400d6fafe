/** Whether a text is an address on the web. Schemes are compared without regard to letter case. */
export const isHttpUrl = (text: string) => /^https?:\/\//i.test(text);

/**
 * As far as the characters of an address go: Chinese may follow without a blank. Brackets belong to it
 * in pairs, and the mark that ends a sentence does not.
 */
const WEB_ADDRESS = /(https?:\/\/(?:[!#-'*-;=?-Z_a-z~]|\([!#-'*-;=?-Z_a-z~]*\))+(?<![.,;:!?']))/gi;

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
