import { uncaughtErrors } from '../../platform/system/uncaughtErrors';
import { grantPrivacyConsent } from '../device/privacyConsent';
import { logError } from '../log';
import { type ClientErrorReport, installErrorReporter } from './errorReporter';

const writeLine = jest.fn();
let handled: unknown[];
let sent: ClientErrorReport[];
let now: number;
let reporter: ReturnType<typeof installErrorReporter>;

beforeEach(() => {
  console.error = writeLine;
  handled = [];
  uncaughtErrors.setHandler((...error) => handled.push(error));
  sent = [];
  now = 1_000_000;
  reporter = installErrorReporter({
    userId: () => '10001',
    now: () => now,
    send: async report => {
      logError('[sender] fails as well:', report.message);
      sent.push(report);
    },
  });
});

afterEach(() => reporter.uninstall());

async function log(tag: string, error?: unknown): Promise<void> {
  logError(tag, error);
  await reporter.whenIdle();
}

test('nothing leaves the device before its user has agreed', async () => {
  await log('early');
  await grantPrivacyConsent();
  await log('late');
  expect(sent.map(({ message }) => message)).toEqual(['late']);
});

test('an error line is written and reported, masked and with who and where', async () => {
  await log('[chat] send to 13812345678 failed:', new Error('token=abc'));
  expect(writeLine).toHaveBeenCalledWith(
    '[chat] send to 13812345678 failed:',
    expect.objectContaining({ message: 'token=abc' }),
  );
  expect(sent).toEqual([
    expect.objectContaining({
      level: 'error',
      message: '[chat] send to 138****5678 failed: {"name":"Error","message":"token=***"}',
      userId: '10001',
      route: '',
      ts: now,
    }),
  ]);
});

test('the same error once a minute, twenty different ones a minute', async () => {
  for (let i = 0; i < 100; i += 1) await log('same');
  for (let i = 0; i < 25; i += 1) await log(`different ${i}`);
  expect(sent).toHaveLength(20);

  now += 60_000;
  await log('same');
  expect(sent).toHaveLength(21);
});

test('an uncaught error is reported and still reaches the previous handler', async () => {
  const error = new Error('crash');
  uncaughtErrors.getHandler()?.(error, true);
  expect(handled).toEqual([[error, true]]);
  await reporter.whenIdle();
  expect(sent).toEqual([
    expect.objectContaining({ level: 'fatal', message: 'crash', context: 'globalHandler' }),
  ]);
  expect(sent[0]?.stack).toContain('crash');
});

test('of an extra only plain values under known names leave the device, masked', async () => {
  const extra = { reason: 'token=abc', lineno: 0, source: { draft: '你好' }, draft: '你好' };
  await reporter.capture({ message: 'broken', level: 'error', context: '', extra });
  expect(sent.map(({ context, extra }) => [context, extra])).toEqual([
    ['unknown', { reason: 'token=***', lineno: 0 }],
  ]);
});

test('a report that nobody answers is not the last one', async () => {
  reporter.uninstall();
  reporter = installErrorReporter({ userId: () => '' });
  const fetch = jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(
      (_, request) =>
        new Promise((_, reject) => request?.signal?.addEventListener('abort', reject)),
    );
  jest.useFakeTimers();
  logError('one');
  await jest.advanceTimersByTimeAsync(60_000);
  logError('two');
  await jest.advanceTimersByTimeAsync(60_000);
  jest.useRealTimers();
  expect(fetch).toHaveBeenCalledTimes(2);
});
