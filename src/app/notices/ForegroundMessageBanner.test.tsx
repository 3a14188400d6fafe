import { act, render, screen } from '@testing-library/react-native';
import { useMessageBannerStore } from '../../im/messages/banner';
import { ForegroundMessageBanner } from './ForegroundMessageBanner';

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a banner goes by itself, and a second message has its own time', async () => {
  const { showBanner } = useMessageBannerStore.getState();
  const arrive = (content: string) =>
    act(() => showBanner({ conversationId: '2', title: '李娜', content, isGroup: false }));
  const pass = (time: number) => act(() => jest.advanceTimersByTime(time));
  await render(<ForegroundMessageBanner />);

  await arrive('在吗？');
  await pass(3000);
  await arrive('开会了');
  await pass(3999);
  expect(screen.getByLabelText('李娜：开会了')).toBeOnTheScreen();
  await pass(1);
  expect(screen.queryByLabelText(/李娜/)).toBeNull();
});
