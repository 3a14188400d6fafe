/** A phone's system looks after the focus by itself. */
export const rememberFocus = () => () => {};
