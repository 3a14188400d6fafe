/** A page can't end itself, and an empty one would help nobody: it stays as it is. */
export const exitApp = (): void => {};
