import { act, renderHook } from '@testing-library/react-native';
import { useEffect } from 'react';
import { closeDialogs } from '../../platform/dialogs/turns';
import { WEBVIEW_HISTORY_SOURCE } from './history';
import { useWebViewBack } from './useWebViewBack';

const mockLeave = jest.fn();
jest.mock('@react-navigation/native', () => ({
  useNavigation: () => ({ goBack: mockLeave, setOptions() {} }),
  useFocusEffect: (effect: () => () => void) => mockEffect(effect),
}));
const mockEffect = (effect: () => () => void) => useEffect(effect, [effect]);

beforeEach(() => mockLeave.mockClear());

test('a video on the whole screen is left before the page, unless it always claims to be there', async () => {
  const leaveFullScreen = jest.fn(() => true);
  const view = { current: { goBack() {}, leaveFullScreen, reload() {} } };
  const { result } = await renderHook(() => useWebViewBack(view));
  for (let press = 1; press <= 5; press += 1) {
    expect(mockLeave).not.toHaveBeenCalled();
    await act(() => result.current.goBack());
  }
  expect(leaveFullScreen).toHaveBeenCalledTimes(4);
  expect(mockLeave).toHaveBeenCalledTimes(1);
});

test("a video on the whole screen makes room for a tapped notification's screen, and for a call", async () => {
  const leaveFullScreen = jest.fn(() => true);
  const view = { current: { goBack() {}, leaveFullScreen, reload() {} } };
  const { unmount } = await renderHook(() => useWebViewBack(view));
  await closeDialogs();
  expect(leaveFullScreen).toHaveBeenCalledTimes(1);
  await unmount();
  expect(leaveFullScreen).toHaveBeenCalledTimes(2);
});

test('a page that always has a step more is left by who goes on pressing', async () => {
  const step = jest.fn();
  const view = { current: { goBack: step, leaveFullScreen: () => false, reload() {} } };
  const { result } = await renderHook(() => useWebViewBack(view));
  const isBack = () => mockLeave.mock.calls.length > 0;
  while (!isBack() && step.mock.calls.length < 10) {
    const report = JSON.stringify({ source: WEBVIEW_HISTORY_SOURCE, depth: 1 });
    await act(() => void result.current.onMessage(report));
    await act(() => result.current.goBack());
  }
  expect(step).toHaveBeenCalledTimes(4);
  expect(isBack()).toBe(true);
});
