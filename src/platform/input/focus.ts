/** A phone's system looks after the focus and its keyboard's unfinished words by itself. */
export const rememberFocus = () => () => {};
export const wasKeyForInputMethod = () => false;
