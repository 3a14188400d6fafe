/** What keyboards, address books and browsers put into a text, and people don't mean. */

/**
 * A phone number as it is typed, or as address books and systems fill it in: "+86 138-0013-8000", or
 * "8613800138000". The field has no limit of its own, which would cut such a one.
 */
export const asTypedPhone = (text: string) =>
  text
    .replace(/[^\d+]/g, '')
    .replace(/^(?:\+|00)?86(?=1)/, '')
    .slice(0, 11);

/**
 * An iPhone's Chinese keyboard parts letters into syllables until a word is chosen: whoever types "ok" and
 * taps a button at once has written "o k", with a narrow blank that no key gives.
 */
export const withoutSyllableGaps = (text: string) => text.replaceAll('\u2006', '');
