import { renderHook } from '@testing-library/react-native';
import { useEffect } from 'react';
import { setActivity } from '../../../test/doubles/activity';
import { DAY, MINUTE } from '../time/durations';
import { useRefetchOnFocus } from './useRefetchOnFocus';

jest.mock('@react-navigation/native', () => ({
  useFocusEffect: (effect: () => () => void) => mockUseEffect(effect),
}));
const mockUseEffect = (effect: () => () => void) => useEffect(effect, [effect]);

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));

test('a screen in sight asks again at each return and with each new day, for what may be old', async () => {
  jest.useFakeTimers({ now: new Date('2025-03-03T23:59:30') });
  const [old, fresh] = [jest.fn(), jest.fn()];
  const { unmount } = await renderHook(() =>
    useRefetchOnFocus({ refetch: old }, { isStale: false, refetch: fresh }),
  );
  expect(old).toHaveBeenCalledTimes(1);
  jest.advanceTimersByTime(MINUTE);
  expect(old).toHaveBeenCalledTimes(2);
  jest.advanceTimersByTime(DAY - 2 * MINUTE);
  setActivity('background');
  setActivity('active');
  expect(old).toHaveBeenCalledTimes(3);
  await unmount();
  jest.advanceTimersByTime(DAY);
  expect([old, fresh].map(({ mock }) => mock.calls.length)).toEqual([3, 0]);
  jest.useRealTimers();
});
