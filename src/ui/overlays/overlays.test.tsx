import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { AccessibilityInfo, Text } from 'react-native';
import { AppModal, AppText, BottomSheet, Input, SaveBar, Toast } from '..';
import { lastingToast, ToastHost } from './showToast';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a sheet asks to be closed by its button and its backdrop, and stays until it is', async () => {
  const user = userEvent.setup();
  const onClose = jest.fn();
  await render(
    <BottomSheet visible title="设置生日" onClose={onClose}>
      <Text>一月</Text>
    </BottomSheet>,
  );
  await user.press(screen.getByText('一月'));
  expect(onClose).not.toHaveBeenCalled();
  await user.press(screen.getByRole('button', { name: '关闭设置生日' }));
  await user.press(screen.getByRole('button', { name: '关闭弹层', includeHiddenElements: true }));
  expect(onClose).toHaveBeenCalledTimes(2);
  expect(screen.getByText('一月')).toBeTruthy();
});

test('a dialog is closed by the back key', async () => {
  const onClose = jest.fn();
  await render(<AppModal visible title="新建" onClose={onClose} />);
  await fireEvent(screen.getByLabelText('新建'), 'requestClose');
  expect(onClose).toHaveBeenCalledTimes(1);
});

test.each([
  ['a toast', <Toast key="" visible message="已满" onHide={() => {}} />],
  ['what is wrong in a field', <Input key="" label="人数" error="已满" />],
  [
    'why a form was not saved',
    <SaveBar key="" title="保存" error="已满" isSaving={false} onSave={() => {}} />,
  ],
  [
    'a line that is marked as news',
    <AppText key="" role="alert">
      {'已'}满
    </AppText>,
  ],
])('an iPhone, which follows no live regions, is told %s', async (_, news) => {
  const say = jest.mocked(AccessibilityInfo.announceForAccessibilityWithOptions).mockClear();
  await render(news);
  await screen.rerender(news);
  expect(say.mock.calls).toEqual([['已满', { queue: true }]]);
});

test('a toast runs its time once, whatever else the page does', async () => {
  const hidden: string[] = [];
  const page = (message: string, visible = true) => (
    <Toast visible={visible} message={message} onHide={() => hidden.push(message)} />
  );
  const pass = (time: number) => act(() => jest.advanceTimersByTime(time));

  await render(page('已复制'));
  await pass(1000);
  await screen.rerender(page('已复制两条'));
  await pass(400);
  expect(hidden).toEqual([]);
  await pass(700);
  expect(hidden).toEqual(['已复制两条']);
  await pass(5000);
  expect(hidden).toHaveLength(1);

  await screen.rerender(page('再见', false));
  expect(screen.queryByText('再见')).toBeNull();
  await screen.rerender(page('再见'));
  await pass(2100);
  expect(hidden).toHaveLength(2);
});

test('what takes long is told after a moment, until it ends', async () => {
  const pass = (time: number) => act(() => jest.advanceTimersByTime(time));
  await render(<ToastHost />);
  const { begin, end } = lastingToast('正在下载…');
  begin();
  await pass(900);
  expect(screen.queryByRole('alert')).toBeNull();
  await pass(60_000);
  expect(screen.getByText('正在下载…')).toBeTruthy();
  await act(end);
  expect(screen.queryByRole('alert')).toBeNull();
});
