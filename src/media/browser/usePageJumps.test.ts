import { renderHook } from '@testing-library/react-native';
import { setNavigationRef } from '../../core/navigation/navigation';
import { usePageJumps } from './usePageJumps';

let mockComeToFront = () => {};
jest.mock('@react-navigation/native', () => ({
  useNavigation: () => ({ isFocused: () => true }),
  useFocusEffect(effect: () => void) {
    mockComeToFront = effect;
  },
}));

test('who comes back to a page has time to leave it before it leads them on again', async () => {
  const navigate = jest.fn();
  const getCurrentRoute = () => undefined;
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute,
    getRootState: getCurrentRoute,
    navigate,
  });
  const clock = jest.spyOn(Date, 'now').mockReturnValue(1_000_000);
  const { result } = await renderHook(usePageJumps);
  const request = { source: 'vey-topic', type: 'navigate', payload: { path: 'Settings' } };
  const ask = () => result.current(JSON.stringify(request));

  mockComeToFront();
  await ask();
  expect(navigate).toHaveBeenCalledTimes(1);
  mockComeToFront();
  await ask();
  expect(navigate).toHaveBeenCalledTimes(1);
  clock.mockReturnValue(1_003_000);
  await ask();
  expect(navigate).toHaveBeenCalledTimes(2);
});
