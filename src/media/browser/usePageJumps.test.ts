import { renderHook } from '@testing-library/react-native';
import { setNavigationRef } from '../../core/navigation/navigation';
import { usePageJumps } from './usePageJumps';

let mockComeToFront: () => () => void;
jest.mock('@react-navigation/native', () => ({
  useNavigation: () => ({ isFocused: () => true }),
  useFocusEffect(effect: typeof mockComeToFront) {
    mockComeToFront = effect;
  },
}));

afterEach(() => jest.useRealTimers());

test('who comes back to a page has time to leave it before it leads them on again', async () => {
  jest.useFakeTimers();
  const navigate = jest.fn();
  const getCurrentRoute = () => undefined;
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute,
    getRootState: getCurrentRoute,
    navigate,
  });
  const { result } = await renderHook(usePageJumps);
  const ask = async (path: string) => {
    const request = { source: 'vey-topic', type: 'navigate', payload: { path } };
    void result.current(JSON.stringify(request));
    await jest.advanceTimersByTimeAsync(500);
  };
  const opened = () => navigate.mock.calls.map(([name]) => name);

  mockComeToFront()();
  await ask('Settings');
  expect(opened()).toEqual(['Settings']);

  const leave = mockComeToFront();
  await ask('TaskList');
  leave();
  mockComeToFront();
  await ask('Schedule');
  await ask('HelpCenter');
  expect(opened()).toEqual(['Settings']);
  await jest.advanceTimersByTimeAsync(1000);
  expect(opened()).toEqual(['Settings', 'HelpCenter']);
});
