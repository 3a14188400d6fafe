import { act, renderHook } from '@testing-library/react-native';
import type { GestureResponderEvent } from 'react-native';
import { usePageGestures } from './usePageGestures';

const touchAt = (locationX: number, locationY: number) =>
  ({
    nativeEvent: { locationX, locationY, touches: [] },
    touchHistory: { touchBank: [], numberActiveTouches: 0 },
  }) as unknown as GestureResponderEvent;

test('a video’s button gets its taps, any other closes; its time line keeps every touch', async () => {
  jest.useFakeTimers();
  const requests = { swipe() {}, endSwipe() {}, openActions() {}, close: jest.fn() };
  const answersTap = jest.fn(({ x }: { x: number }) => x === 200);
  const page = { width: 400, height: 600, canZoom: false, requests, reach: 480, answersTap };
  const { result } = await renderHook(() => usePageGestures(page));
  const { handlers } = result.current;
  // A phone asks at the start only.
  const isTakenAt = (y: number) => handlers.onStartShouldSetResponder?.(touchAt(0, y));
  expect([479, 480].map(isTakenAt)).toEqual([true, false]);

  const closedAfterTapAt = async (x: number) => {
    handlers.onResponderGrant?.(touchAt(x, 300));
    handlers.onResponderRelease?.(touchAt(x, 300));
    await act(() => jest.runAllTimers());
    return requests.close.mock.calls.length;
  };
  expect([await closedAfterTapAt(200), await closedAfterTapAt(100)]).toEqual([0, 1]);
});
