import type { SystemColors } from './systemColors.types';

/** A phone draws its dialogs and keyboard in its own colours. */
export const showSystemColors = (_colors: SystemColors): void => {};
