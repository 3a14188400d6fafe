import { isWelcome } from './origins';

test.each([
  [true, 'a program', { host: 'localhost:8085' }],
  [true, 'its own page', { host: '127.0.0.1:8085', origin: 'http://127.0.0.1:8085' }],
  [true, 'a page named at the start', { host: 'localhost:8085', origin: 'http://localhost:8081' }],
  [false, 'another site', { host: 'localhost:8085', origin: 'http://elsewhere.example' }],
  [false, 'a name that was made to lead here', { host: 'elsewhere.example:8085' }],
])('welcome: %s for %s', (expected, _, caller) => {
  expect(isWelcome(caller, ['http://localhost:8081'])).toBe(expected);
});
