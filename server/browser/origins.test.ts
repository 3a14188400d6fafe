import { isWelcome } from './origins';

test.each([
  [true, 'a program', { host: 'localhost:8085' }],
  [true, 'its own page', { host: '127.0.0.1:8085', origin: 'http://127.0.0.1:8085' }],
  [false, 'another site', { host: 'localhost:8085', origin: 'http://elsewhere.example' }],
  [false, 'a name that was made to lead here', { host: 'elsewhere.example:8085' }],
])('welcome: %s for %s', (expected, _, caller) => {
  expect(isWelcome(caller)).toBe(expected);
});
