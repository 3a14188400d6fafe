import type { Clipboard } from './clipboard.types';

export const clipboard: Clipboard = {
  getText: () => navigator.clipboard.readText(),
  async setText(text) {
    if (typeof text === 'string') return navigator.clipboard.writeText(text);
    const type = 'text/plain';
    const content = text.then(known => new Blob([known], { type }));
    const writing = navigator.clipboard.write([new ClipboardItem({ [type]: content })]);
    // That the text has failed says more than that nothing could be copied.
    await Promise.all([content, writing]);
  },
};
