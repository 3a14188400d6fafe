/** Takes secrets out of texts that leave the device or land in a log. */

const BEARER = /\bbearer\s+[\w.-]+/gi;
/** A name that ends in one of the words, as text, in a query or in JSON, and its value. */
const NAMED_SECRET =
  /((?:token|authorization|password|pwd)\b"?)\s*([=:])\s*(?:"(?:[^"\\]|\\.)*"|[^\s,;"'\]}]+)/gi;
const MOBILE_NUMBER = /(?<!\d)(1[3-9]\d)\d{4}(\d{4})(?!\d)/g;

/** Masks credentials and the middle of mobile numbers. */
export const sanitizeText = (text: string) =>
  text
    .replace(BEARER, 'Bearer ***')
    .replace(NAMED_SECRET, '$1$2***')
    .replace(MOBILE_NUMBER, '$1****$2');
