import { act, renderHook } from '@testing-library/react-native';
import { authApi } from './authApi';
import { useSmsCode } from './useSmsCode';

afterEach(() => jest.useRealTimers());

test('the countdown goes on while the SMS is read in another app', async () => {
  jest.useFakeTimers();
  jest.spyOn(authApi, 'captcha').mockResolvedValue({ captchaId: '1', image: '' });
  jest.spyOn(authApi, 'sendSmsCode').mockResolvedValue(undefined);
  const { result } = await renderHook(() => useSmsCode({ scene: 'REGISTER' }));
  await act(() => result.current.setCaptchaCode('abcd'));
  await act(() => result.current.sendCode('13800000001'));
  expect(result.current.countdown).toBe(60);

  // No timer of the app's fires meanwhile.
  jest.setSystemTime(Date.now() + 40_000);
  await act(() => jest.advanceTimersByTimeAsync(1000));
  expect(result.current.countdown).toBe(19);
  await act(() => jest.advanceTimersByTimeAsync(19_000));
  expect(result.current.countdownActive).toBe(false);
});
