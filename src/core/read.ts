/**
 * Reading values that servers and other people wrote: what has another type than expected counts as
 * missing. Nothing here throws.
 */

export type Fields = Readonly<Record<string, unknown>>;

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const asFields = (value: unknown): Fields => (isFields(value) ? value : {});

export const asList = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);

/** A text, or a number as its text: ids come as either. Empty counts as missing. */
export function asText(value: unknown): string | undefined {
  if (typeof value === 'number') return String(value);
  return typeof value === 'string' && value !== '' ? value : undefined;
}

/** A number, or a text that reads as one. */
export function asNumber(value: unknown): number | undefined {
  if (typeof value === 'string' && value.trim() !== '') return asNumber(Number(value));
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined;
}

/** A whole number from `least` to `most`. */
export function asInteger(value: unknown, least: number, most: number): number | undefined {
  const number = asNumber(value) ?? Number.NaN;
  return Number.isInteger(number) && number >= least && number <= most ? number : undefined;
}

export const asFlag = (value: unknown): true | undefined => (value === true ? true : undefined);

/** The named fields as texts; a missing one is ''. */
export function asTexts<Name extends string>(value: unknown, ...names: Name[]) {
  const fields = asFields(value);
  const texts = names.map(name => [name, asText(fields[name]) ?? '']);
  return Object.fromEntries(texts) as Record<Name, string>;
}

/** The texts of a list; whatever else is in it is left out. */
export const asTextList = (value: unknown): string[] =>
  asList(value).flatMap(item => asText(item) ?? []);

export const asOneOf = <const Choice>(value: unknown, choices: readonly Choice[]) =>
  choices.find(choice => choice === value);

/** Pushes and addresses carry only text. */
export const saysYes = (value: unknown) => value === true || value === 'true';
