/** The many shapes in which a card gives its texts, addresses and distances. */
import { asFields, asNumber, type Fields, isFields } from '../../../../core/read';
import { isHttpUrl } from '../../../../core/webAddress';
import type { Box } from './model';

/** A text, a number, or an object that holds one, however deep. */
export function nestedText(value: unknown): string {
  let inner = value;
  while (isFields(inner)) {
    if (typeof inner.content === 'string') return inner.content;
    inner = isScalar(inner.value) ? inner.value : inner.text;
  }
  return isScalar(inner) ? String(inner) : '';
}

/** Of the first value that gives one. */
export const firstText = (...values: unknown[]) => values.map(nestedText).find(Boolean) ?? '';

/** The plain text, or else one of its translations. */
export function localizedText(value: unknown, locales: readonly unknown[] = []): string {
  const fields = asFields(value);
  const given = fields.i18n ?? fields.i18n_content;
  const translations = isFields(given) ? given : 'content' in fields ? {} : fields;
  const preferred = locales.map(locale => (isString(locale) ? translations[locale] : undefined));
  return nestedText(value) || ([...preferred, ...Object.values(translations)].find(isString) ?? '');
}

export const linkOf = (value: unknown) => (isString(value) && isHttpUrl(value) ? value : undefined);

export const pictureOf = (...candidates: unknown[]) =>
  candidates.filter(isString).find(text => isHttpUrl(text) || /^data:image\//i.test(text));

export const imageUrl = ({ img_url, url, img_key, src }: Fields) =>
  pictureOf(img_url, url, img_key, src);

/** One to four numbers, which name the sides as in CSS. */
export function parseBox(value: unknown): Box | undefined {
  if (!isString(value)) return undefined;
  const numbers = value.split(/\s+/).flatMap(piece => asNumber(Number(piece)) ?? []);
  const [top] = numbers;
  if (top === undefined || numbers.some(number => Math.abs(number) > 99)) return undefined;
  const [, right = top, bottom = top, left = right] = numbers;
  return [top, right, bottom, left];
}

export const isString = (value: unknown): value is string => typeof value === 'string';

const isScalar = (value: unknown) => isString(value) || typeof value === 'number';
