import { act, render, screen } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { useGroupStore } from '../../im/groups/groupStore';
import { useMessageBannerStore } from '../../im/messages/banner';
import { sounds } from '../../platform/audio/sounds';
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

test('a message is not read aloud into a recording', async () => {
  const say = jest.mocked(AccessibilityInfo.announceForAccessibilityWithOptions).mockClear();
  const areUnwanted = jest.spyOn(sounds, 'areUnwanted');
  await render(<ForegroundMessageBanner />);
  for (const isRecording of [true, false]) {
    areUnwanted.mockReturnValue(isRecording);
    const banner = { conversationId: '2', title: '李娜', content: '在吗？', isGroup: false };
    await act(() => useMessageBannerStore.getState().showBanner(banner));
    expect(say).toHaveBeenCalledTimes(isRecording ? 0 : 1);
  }
});

test('the first message of a new group is announced by its name, not by its number', async () => {
  const banner = {
    conversationId: '7',
    title: '7',
    content: '李娜邀请你加入了群聊',
    isGroup: true,
  };
  await act(() => useMessageBannerStore.getState().showBanner(banner));
  await render(<ForegroundMessageBanner />);
  await act(() =>
    useGroupStore.getState().setGroups([{ id: '7', groupName: '读书会', owner: '2' }]),
  );
  expect(screen.getByLabelText('读书会：李娜邀请你加入了群聊')).toBeOnTheScreen();
});
