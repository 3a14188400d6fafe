/** Short ways to write the elements of an example's card. */

export const words = (content: string) => ({ content });
export const plain = (content: string) => ({ tag: 'plain_text', content });
export const md = (content: string) => ({ tag: 'markdown', content });
export const note = (content: string) => ({ tag: 'note', content });
/**
 * One object shared by many cards, so it must not be changed in place.
 */
export const hr = { tag: 'hr' };

/**
 * Returns the whole `body` key, ready to be spread beside `header` or `config`; without arguments
 * `elements` is an empty array.
 */
export const body = (...elements: object[]) => ({ body: { elements } });
export const tags = (...names: string[]) => names.map(name => ({ text: words(name) }));
export const linkButton = (label: string, url: string) => ({
  tag: 'button',
  text: words(label),
  url,
});

export const columns = (...texts: string[]) => ({
  tag: 'column_set',
  columns: texts.map(text => ({ tag: 'column', elements: [plain(text)] })),
});
