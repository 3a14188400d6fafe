/** A browser aligns them. */
export const withWideTabs = (text: string): string => text;
