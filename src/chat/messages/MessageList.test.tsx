import { act, fireEvent, render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { setActivity } from '../../../test/doubles/activity';
import type { MessageExtra } from '../../core/messages/kinds';
import { setNavigationRef } from '../../core/navigation/navigation';
import { useCsStore } from '../../im/customerService/csStore';
import type { DisplayMessage } from '../displayMessage';
import { aMessage } from '../testMessage';
import { MessageList, type MessageListProps } from './MessageList';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/audio/playback', () => ({ playRecording: () => () => {} }));
jest.mock('./linkPreview/LinkPreviewCard', () => ({ LinkPreviewCard: () => null }));

/** Opens the list, 800 high, with rows of 30. Nothing can be seen or tapped before it is laid out. */
async function open(messages: DisplayMessage[], props: Partial<MessageListProps> = {}) {
  await render(<MessageList messages={messages} {...props} />);
  await layOut();
}

async function layOut() {
  const measured = () => screen.container.queryAll(element => element.props.onLayout);
  const layout = (height: number) => ({
    nativeEvent: { layout: { x: 0, y: 0, width: 400, height } },
  });
  const [list] = measured();
  if (list) await fireEvent(list, 'layout', layout(800));
  for (const row of measured().slice(1)) await fireEvent(row, 'layout', layout(30));
  await waitFor(() => expect(screen.getAllByText(/./)[0]).toBeVisible());
}

test('every kind of message says something', async () => {
  await open([
    aMessage({ content: '见 https://a.cn \u200b[EMOJI:1f44d]\u200b \u200b[EMOJI:ffffffff]\u200b' }),
    aMessage({
      type: 'markdown',
      content: '# 标题\n<FONT color="red">**粗**体</FONT>\n\n- 一\n- 二',
    }),
    aMessage({ type: 'action', content: '撤回了一条消息' }),
    aMessage({ type: 'voice', content: 'https://a.cn/a.m4a', extra: { duration: 7 } }),
    aMessage({
      content: '好看',
      extra: { quote: { id: 'x', type: 'video', senderName: '小明', content: '{"url":"u"}' } },
    }),
  ]);
  for (const text of [
    '见 https://a.cn 👍',
    '标题',
    '粗体',
    '二',
    '撤回了一条消息',
    '7"',
    '[视频]',
    '好看',
  ]) {
    expect(screen.getByText(text)).toBeVisible();
  }
});

test('a message that can not be drawn shows its text, and nothing else suffers', async () => {
  const report = jest.spyOn(console, 'error').mockReturnValue();
  // What no check at the edge let through.
  const broken = { quote: { senderName: {} } } as unknown as MessageExtra;
  await open([aMessage(), aMessage({ content: '坏的', extra: broken })]);
  expect(screen.getByText('坏的')).toBeVisible();
  expect(screen.getByText('你好')).toBeVisible();
  report.mockRestore();
});

test('a text of countless links is drawn whole, but not link by link', async () => {
  const content = `${'https://a.cn '.repeat(300)}完`;
  await open([aMessage({ content })]);
  expect(screen.getByText(content)).toBeVisible();
  expect(screen.getAllByRole('link')).toHaveLength(200);
});

test('links open in the app, and select the message while messages are selected', async () => {
  const user = userEvent.setup();
  const navigate = jest.fn();
  setNavigationRef({
    isReady: () => true,
    getCurrentRoute: jest.fn(),
    getRootState: jest.fn(),
    navigate,
  });
  const messages = [
    aMessage({ content: '见 https://a.cn' }),
    aMessage({ type: 'markdown', content: '[文档](https://b.cn) [信](mailto:a@b.cn)' }),
  ];
  await open(messages);
  const opened = () =>
    navigate.mock.calls
      .splice(0)
      .map(([, { url }]) => url)
      .sort();
  for (const link of screen.getAllByRole('link')) await user.press(link);
  expect(opened()).toEqual(['https://a.cn', 'https://b.cn']);
  // An iPhone's screen reader finds no links within a bubble.
  for (const bubble of screen.container.queryAll(({ props }) => props.accessibilityActions)) {
    await fireEvent(bubble, 'accessibilityAction');
  }
  expect(opened()).toEqual(['https://a.cn', 'https://b.cn']);

  const onToggleSelect = jest.fn();
  await screen.rerender(
    <MessageList messages={messages} isMultiSelectMode onToggleSelect={onToggleSelect} />,
  );
  await user.press(screen.getByText('见 https://a.cn'));
  expect(onToggleSelect).toHaveBeenCalledWith(messages[0]?.id);
  expect(opened()).toEqual([]);
  setNavigationRef(null);
});

test('who speaks for customer service is named, also once the chat with it is open', async () => {
  await open([
    aMessage({ senderId: 'kefu', extra: { cs: { role: 'agent', senderName: '王芳' } } }),
  ]);
  expect(screen.queryByText('王芳')).toBeNull();
  await act(() => useCsStore.setState({ botUsername: 'kefu' }));
  expect(screen.getByText('王芳')).toBeVisible();
});

test('an own message says what became of it', async () => {
  const onRetry = jest.fn();
  const failed = aMessage({ isMe: true, status: 'failed' });
  await open([aMessage({ isMe: true }), aMessage({ isMe: true, status: 'sending' }), failed], {
    onRetry,
  });
  expect(screen.queryByText('发送中...')).toBeNull();
  expect(await screen.findByText('发送中...')).toBeVisible();
  await userEvent.press(screen.getByRole('button', { name: '发送失败，重新发送' }));
  expect(onRetry.mock.calls).toEqual([[failed]]);
});

test('a list that leaves free space asks for more, once for as many as it has', async () => {
  const messages = Array.from({ length: 40 }, () => aMessage());
  const onLoadMore = jest.fn();
  const showLast = async (number: number) => {
    await screen.rerender(
      <MessageList messages={messages.slice(-number)} onLoadMore={onLoadMore} />,
    );
    await layOut();
  };
  await open(messages.slice(-3), { onLoadMore });
  await showLast(3);
  await showLast(3);
  expect(onLoadMore).toHaveBeenCalledTimes(1);
  await showLast(20);
  expect(onLoadMore).toHaveBeenCalledTimes(2);
});

test('a voice message is heard to its end, however far one has scrolled away', async () => {
  const voice = aMessage({ type: 'voice', content: 'https://a.cn/a.m4a', extra: { duration: 50 } });
  await open([voice]);
  await userEvent.press(screen.getByRole('button', { name: /^播放语音/ }));
  const later = Array.from({ length: 90 }, () => aMessage());
  await screen.rerender(<MessageList messages={[voice, ...later]} />);
  await layOut();
  const [list] = screen.container.queryAll(({ props }) => props.onScroll);
  const nativeEvent = {
    contentOffset: { x: 0, y: 1500 },
    contentSize: { width: 400, height: 2730 },
    layoutMeasurement: { width: 400, height: 800 },
  };
  if (list) await fireEvent(list, 'scroll', { nativeEvent });
  screen.getByRole('button', { name: /^停止播放/ });
});

test('the end of a flash is told once', async () => {
  const messages = [aMessage()];
  await open(messages);
  const onHighlightComplete = jest.fn();
  const flash = () =>
    screen.rerender(
      <MessageList
        messages={messages}
        highlightedMessageId={messages[0]?.id}
        onHighlightComplete={() => onHighlightComplete()}
      />,
    );
  jest.useFakeTimers();
  await flash();
  await act(() => jest.advanceTimersByTime(2000));
  await flash();
  expect(onHighlightComplete).not.toHaveBeenCalled();
  await act(() => jest.advanceTimersByTime(3000));
  expect(onHighlightComplete).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});

test('in a chat that is left open overnight, the evening becomes that of yesterday', async () => {
  const clock = jest.spyOn(Date, 'now').mockReturnValue(new Date(2025, 2, 5, 23).getTime());
  const messages = [aMessage({ timestamp: new Date(2025, 2, 5, 18, 2).getTime() })];
  const wake = (day: number) => {
    clock.mockReturnValue(new Date(2025, 2, day, 7).getTime());
    return act(() => {
      setActivity('background');
      setActivity('active');
    });
  };
  await open(messages);
  screen.getByText('18:02');
  await wake(6);
  screen.getByText('昨天 18:02');
  // Behind another screen it waits.
  await screen.rerender(<MessageList messages={messages} isCovered />);
  await wake(7);
  screen.getByText('昨天 18:02');
  clock.mockRestore();
});
