import { act, renderHook } from '@testing-library/react-native';
import { MINUTE } from '../../core/time/durations';
import { keyValue } from '../../platform/storage/keyValue';
import type { DisplayMessage } from '../displayMessage';
import { aMessage } from '../testMessage';
import { resolveRiskWarning } from './riskWarning';
import { useAntiFraudBanner } from './useAntiFraudBanner';
import { matchAntiFraud, matchHardBlock } from './words';

const FRAUD = '该消息可能涉及诈骗，请勿转账或泄露个人信息';
const VIOLATION = '该消息可能包含违规内容，请注意甄别';

test.each([
  ['加v聊', true],
  ['USDt', true],
  ['银 行-卡', true],
  ['a method', true],
  ['你好', false],
  ['。 ！', false],
])('"%s" has a word of fraud: %s', (text, expected) => expect(matchAntiFraud(text)).toBe(expected));

test('a blocked word is found across blanks', () => {
  expect(matchHardBlock('毒 品')).toBe(true);
  expect(matchHardBlock('转账')).toBe(false);
});

test.each<[Partial<DisplayMessage>, string | null]>([
  [{ content: '发验证码给我' }, FRAUD],
  [{ type: 'markdown', content: '**转账**' }, FRAUD],
  [{ type: 'image', content: '转账' }, null],
  [{ extra: { riskLevel: 1, riskType: 'PORN' } }, VIOLATION],
  [{ type: 'image', extra: { riskLevel: 1, riskType: 'toString' } }, FRAUD],
  [{ extra: { riskLevel: 0, riskType: 'PORN' } }, null],
])('the warning below %j', (over, warning) => {
  expect(resolveRiskWarning(aMessage(over))).toBe(warning);
});

test('a text is looked at once, however often its warning is asked for', () => {
  const read = jest.fn(() => '你好');
  const message = Object.defineProperty(aMessage(), 'content', { get: read });
  expect([resolveRiskWarning(message), resolveRiskWarning(message)]).toEqual([null, null]);
  expect(read).toHaveBeenCalledTimes(1);
});

describe('the banner', () => {
  beforeEach(async () => {
    jest.useFakeTimers();
    await keyValue.clear();
  });
  afterEach(() => jest.useRealTimers());

  const risky = (minutesAgo: number) => [
    aMessage({ content: '转账', timestamp: Date.now() - minutesAgo * MINUTE }),
    aMessage(),
  ];
  const show = async (messages: DisplayMessage[]) => {
    const hook = await renderHook(() => useAntiFraudBanner('2', messages));
    await act(() => jest.advanceTimersByTimeAsync(0));
    return hook;
  };

  test('starts with a recent warning, lasts twelve hours and never comes back', async () => {
    expect((await show(risky(61))).result.current).toBe(false);
    const first = await show(risky(59));
    expect(first.result.current).toBe(true);
    await act(() => jest.advanceTimersByTimeAsync(11 * 60 * MINUTE));
    expect((await show([])).result.current).toBe(true);
    await act(() => jest.advanceTimersByTimeAsync(60 * MINUTE));
    expect(first.result.current).toBe(false);
    expect((await show(risky(0))).result.current).toBe(false);
  });

  test.each(['0', 'abc'])('a stored "%s" is no hit', async stored => {
    await keyValue.setItem('antiFraudBanner:firstHit:2', stored);
    expect((await show([])).result.current).toBe(false);
    expect((await show(risky(0))).result.current).toBe(true);
  });
});
