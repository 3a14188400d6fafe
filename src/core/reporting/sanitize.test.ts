import { sanitizeText } from './sanitize';

test.each([
  ['Authorization: Bearer abc.def-1', 'Authorization:*** ***'],
  ['sent with bearer abc.def and more', 'sent with Bearer *** and more'],
  ['PassWord = 12345, next', 'PassWord=***, next'],
  ['/login?token=a1&next=/home "rest"', '/login?token=*** "rest"'],
  ['{"accessToken":"a b\\"c","id":1}', '{"accessToken":***,"id":1}'],
  ['call 13812345678 or 138123456789', 'call 138****5678 or 138123456789'],
  ['nothing to hide: 42', 'nothing to hide: 42'],
])('%s', (text, expected) => {
  expect(sanitizeText(text)).toBe(expected);
});
