import type { Clipboard } from './clipboard.types';

export const clipboard: Clipboard = {
  getText: () => navigator.clipboard.readText(),
  setText: text => navigator.clipboard.writeText(text),
};
