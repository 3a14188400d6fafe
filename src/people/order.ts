/**
 * Orders names, or how they are read. One collator serves all: for `localeCompare` a phone's engine
 * makes a new one at each comparison.
 */
export const { compare: compareNames } = new Intl.Collator('zh-CN', { numeric: true });
