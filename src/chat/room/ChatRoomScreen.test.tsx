/** The chat room on one phone, with its real stores, database and service, and people on others. */
import {
  createNavigationContainerRef,
  NavigationContainer,
  StackActions,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen, userEvent, waitFor } from '@testing-library/react-native';
import { TextInput } from 'react-native';
import type { Service } from '../../../server/service';
import type { TestPhone } from '../../../server/testing/testPhone';
import { startPhone } from '../../../test/phone';
import { insertAssistantReply } from '../../core/messages/assistantReply';
import type { RouteParams } from '../../core/navigation/routes';
import { TypeuEnum } from '../../im/connection/protocol';
import { useCsStore } from '../../im/customerService/csStore';
import { useGroupStore } from '../../im/groups/groupStore';
import { useMessageStore } from '../../im/messages/messageStore';
import { showAlert } from '../../platform/dialogs/alert';
import { coverDialogs } from '../../platform/dialogs/turns';
import { sessionDAO } from '../../storage';
import { OverlayHost } from '../../ui';
import type { MessageListProps } from '../messages/MessageList';

jest.mock('../../platform/system/activity', () => require('../../../test/doubles/activity'));
jest.mock('../../platform/network/reachability', () => ({
  reachability: { subscribe: () => () => {} },
}));
jest.mock('../../im/messages/notificationSounds', () => ({ playSound: jest.fn() }));

jest.mock('../../platform/dialogs/alert', () => ({ showAlert: jest.fn() }));

/** What the list was given, draw by draw. */
const mockDraws: MessageListProps[] = [];
jest.mock('../messages/MessageList', () => {
  const { MessageList } = jest.requireActual('../messages/MessageList');
  return {
    MessageList(props: MessageListProps) {
      mockDraws.push(props);
      return <MessageList {...props} />;
    },
  };
});

const Stack = createNativeStackNavigator<RouteParams>();
let ChatRoomScreen: typeof import('./ChatRoomScreen').ChatRoomScreen;
let phone: Awaited<ReturnType<typeof startPhone>>;
let service: Service;
let own: string;
let friend: string;
let friendsPhone: TestPhone;

beforeAll(async () => {
  for (const level of ['debug', 'warn'] as const) jest.spyOn(console, level).mockImplementation();
  phone = await startPhone();
  ({ service, own, friend, friendsPhone } = phone);
  ({ ChatRoomScreen } = await import('./ChatRoomScreen'));
});
afterAll(() => phone.stop());

/** As many rooms as that, one above the other. */
async function open(params: RouteParams['ChatRoom'], rooms = 1) {
  const container = createNavigationContainerRef<RouteParams>();
  await render(
    <NavigationContainer ref={container}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name="ChatRoom">{() => <ChatRoomScreen {...params} />}</Stack.Screen>
      </Stack.Navigator>
      <OverlayHost />
    </NavigationContainer>,
  );
  for (let above = 1; above < rooms; above += 1) {
    await act(() => container.dispatch(StackActions.push('ChatRoom')));
  }
}

const input = () => screen.getByLabelText('消息输入框');
const write = async (text: string) => {
  await userEvent.type(input(), text);
  await userEvent.press(screen.getByRole('button', { name: '发送' }));
};

const messages = () => mockDraws.at(-1)?.messages ?? [];
const waitForMessage = (content: string) =>
  waitFor(() => expect(messages().at(-1)).toMatchObject({ content, status: 'sent' }));

/** What a long press on the newest message offers. */
const openMenu = () =>
  act(() => {
    const [message] = messages().slice(-1);
    const frame = { x: 20, y: 400, width: 100, height: 44 };
    if (message) mockDraws.at(-1)?.onBubbleLongPress?.(message, frame);
  });
const choose = (name: string) => userEvent.press(screen.getByRole('button', { name }));

/** Meanwhile the room draws what comes in. */
const sayToOwn = (msgContent: string, fp?: string) =>
  act(() =>
    friendsPhone.ask(
      TypeuEnum.SINGLE_CHAT,
      { to: own, groupId: null, msgType: 0, msgContent, ext: null },
      fp,
    ),
  );
const arrived = (typeu: TypeuEnum) => act(async () => (await friendsPhone.push(typeu)).fields);

test('a keystroke draws the input alone; what was written leaves it and arrives', async () => {
  await open({ sessionId: friend, name: '李娜' });
  await waitFor(() => expect(messages()).toHaveLength(20));
  const draws = mockDraws.length;
  await userEvent.type(input(), ' 晚上七点老地方见 ');
  // What comes in meanwhile may draw the list once or twice.
  expect(mockDraws.length - draws).toBeLessThan(3);

  // The second half of a double tap opens nothing. A busy machine would make two taps of it.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now());
  await choose('发送');
  await waitFor(() => expect(input()).toHaveDisplayValue(''));
  await choose('更多功能');
  clock.mockRestore();
  expect(screen.queryByRole('button', { name: '相册' })).toBeNull();
  await waitForMessage('晚上七点老地方见');
  expect((await arrived(TypeuEnum.SINGLE_CHAT)).msgContent).toBe('晚上七点老地方见');
});

test('a word that an iPhone corrects at the tap goes out corrected, and is gone from the field', async () => {
  await open({ sessionId: friend, name: '李娜' });
  await userEvent.type(input(), 'on teh way');
  await fireEvent.press(screen.getByRole('button', { name: '发送' }));
  await fireEvent(input(), 'change', { nativeEvent: { text: 'on the way' } });
  await waitForMessage('on the way');
  expect(input()).toHaveDisplayValue('');
  await arrived(TypeuEnum.SINGLE_CHAT);
});

test('an emoji picked instead of speaking has the text field to go to', async () => {
  await open({ sessionId: friend });
  for (const name of ['切换到语音输入', '表情']) {
    await userEvent.press(screen.getByRole('button', { name }));
  }
  expect(input()).toBeOnTheScreen();
});

test('a quote says what it answers, and goes out with the next text', async () => {
  await open({ sessionId: friend, name: '李娜' });
  await sayToOwn('几点？');
  await waitForMessage('几点？');
  await openMenu();
  await choose('引用');
  expect(screen.getByRole('button', { name: '取消引用' })).toBeOnTheScreen();
  await write('七点');
  await waitForMessage('七点');
  expect(messages().at(-1)?.extra?.quote).toMatchObject({ senderName: '李娜', content: '几点？' });
  expect(screen.queryByRole('button', { name: '取消引用' })).toBeNull();
});

test('what its author takes back is not said again above an answer', async () => {
  await open({ sessionId: friend, name: '李娜' });
  await sayToOwn('他的工资是……', 'regretted');
  await waitForMessage('他的工资是……');
  await openMenu();
  await choose('引用');
  await act(() => friendsPhone.ask(TypeuEnum.MESSAGE_RECALL, { fp: 'regretted' }));
  await waitFor(() => expect(screen.queryByRole('button', { name: '取消引用' })).toBeNull());
});

test('the list holds still under a menu, which goes with its message', async () => {
  await open({ sessionId: friend, name: '李娜' });
  await sayToOwn('发错人了', 'withdrawn');
  await waitForMessage('发错人了');
  await openMenu();
  await act(async () => {
    await sayToOwn('抱歉');
    await friendsPhone.ask(TypeuEnum.MESSAGE_RECALL, { fp: 'withdrawn' });
  });
  await waitForMessage('抱歉');
  expect(screen.queryByRole('button', { name: '转发' })).toBeNull();
});

test('what arrives while the room is open stays read, here and on the server', async () => {
  const counts = async () => [
    (await sessionDAO.getSessionByFriendId(own, friend))?.unread_num,
    service.context.database
      .prepare('SELECT unread FROM im_conversation WHERE user_id = ? AND friend_id = ?')
      .get(own, friend)?.unread,
  ];
  await open({ sessionId: friend, name: '李娜' });
  for (const text of ['在路上', '到了']) {
    await sayToOwn(text);
    await waitForMessage(text);
  }
  await waitFor(async () => expect(await counts()).toEqual([0, 0]));
  await screen.unmount();
  await sayToOwn('人呢？');
  await waitFor(async () => expect(await counts()).toEqual([1, 1]));
});

test('what was not sent is there again, also when it may not be sent', async () => {
  await open({ sessionId: friend, name: '李娜' });
  await write('哪里能买毒品');
  const refusal = ['发送失败', '该消息含违规内容，无法发送'];
  await waitFor(() => expect(showAlert).toHaveBeenCalledWith(...refusal));
  await screen.unmount();
  expect(insertAssistantReply('好的')).toBe(false);
  await open({ sessionId: friend, name: '李娜' });
  expect(input()).toHaveDisplayValue('哪里能买毒品');
  await userEvent.clear(input());
  await act(() => expect(insertAssistantReply('好的')).toBe(true));
  expect(input()).toHaveDisplayValue('好的');
  await userEvent.clear(input());
});

test('a refusal is said in the words of the server', async () => {
  await open({ sessionId: friend, name: '李娜' });
  await act(() => friendsPhone.ask(TypeuEnum.FRIEND_TO_BLACK_LIST, { name: [own] }));
  await write('在吗');
  expect(await screen.findByText('消息已被对方拒收')).toBeOnTheScreen();
  await act(() => friendsPhone.ask(TypeuEnum.FRIEND_REMOVE_BLACK_LIST, { name: [own] }));
});

/** The members of a group can't be had while this is done. */
async function withoutMembers(during: () => Promise<void>) {
  service.faults.onRequest(({ path }) =>
    path.endsWith('/getGroupMember') ? { status: 500, body: {} } : undefined,
  );
  const failure = jest.spyOn(console, 'error').mockImplementation();
  await during();
  await waitFor(() => expect(failure).toHaveBeenCalled(), { timeout: 5000 });
  failure.mockRestore();
  service.faults.clear();
}

const signInAgain = async () => {
  const { getGlobalTCPManager } = await import('../../im/connection/coordinator');
  await act(() => getGlobalTCPManager().forceReconnect());
};

test('members that could not be had when a group opened are asked for at the next login', async () => {
  const [group] = useGroupStore.getState().groups;
  await withoutMembers(() => open({ sessionId: group?.id ?? '', name: '项目组', isGroup: true }));
  await signInAgain();
  expect(await screen.findByText('项目组(4)', {}, { timeout: 5000 })).toBeOnTheScreen();
});

test('in a group "@" offers the members, and the message names who was picked', async () => {
  const { groups, removeMember } = useGroupStore.getState();
  const groupId = groups[0]?.id ?? '';
  await open({ sessionId: groupId, name: '项目组', isGroup: true });
  expect(await screen.findByText('项目组(4)')).toBeOnTheScreen();
  // Somebody comes in, of whom the server says no more than the id.
  await act(() => removeMember(groupId, friend));
  service.context.im.send([own], TypeuEnum.INVITE_TO_GROUP, { groupId, users: [friend] });
  expect(await screen.findByText('项目组(4)')).toBeOnTheScreen();
  await userEvent.type(input(), '请 @');
  await screen.findByRole('button', { name: '李娜' });
  await choose('李娜');
  expect(input()).toHaveDisplayValue('请 @李娜 ');
  await userEvent.type(input(), '看');
  await choose('发送');
  await waitForMessage('请 @李娜 看');
  const { ext } = await arrived(TypeuEnum.GROUP_CHAT);
  expect(JSON.parse(String(ext)).to).toEqual([friend]);
});

test('the state of customer service shows only in the conversation with it', async () => {
  const service = await useCsStore.getState().entry();
  await open({ sessionId: friend, name: '李娜' });
  expect(screen.queryByText('澄语客服为您服务中')).toBeNull();
  await screen.unmount();
  await open({ sessionId: service ?? '', name: '客服' });
  await choose('转人工');
  expect(await screen.findByText('已留言，等待客服接待')).toBeOnTheScreen();
  // The new state is pushed before the request has its answer.
  await waitFor(() => expect(screen.getByRole('button', { name: '结束会话' })).toBeEnabled());
  await choose('结束会话');
  expect(await screen.findByText('会话已结束')).toBeOnTheScreen();
  expect(screen.queryByRole('button', { name: '结束会话' })).toBeNull();
});

test('selected messages are deleted together', async () => {
  await open({ sessionId: friend, name: '李娜' });
  await write('写错了');
  await waitForMessage('写错了');
  await openMenu();
  await choose('多选');
  expect(screen.getByText('已选择 1 条')).toBeOnTheScreen();
  await choose('删除');
  const [, text, buttons] = jest.mocked(showAlert).mock.lastCall ?? [];
  expect(text).toBe('确定要删除选中的 1 条消息吗？');
  await act(() => buttons?.at(-1)?.onPress?.());
  await waitFor(() => expect(messages().map(({ content }) => content)).not.toContain('写错了'));
  expect(await screen.findByLabelText('消息输入框')).toBeOnTheScreen();
});

test('of two rooms of one group, the upper has the reader, the keyboard and the ticks', async () => {
  const groupId = useGroupStore.getState().groups[0]?.id ?? '';
  await open({ sessionId: groupId, name: '项目组', isGroup: true }, 2);
  await waitFor(() => expect(messages()).not.toEqual([]));
  expect(useMessageStore.getState().currentConversationId).toBe(groupId);
  const upper = (found: ReturnType<typeof input>[]) => found.at(-1) ?? screen.container;
  await userEvent.type(upper(screen.getAllByLabelText('消息输入框')), '@');
  await userEvent.press(await screen.findByRole('button', { name: '多选' }));
  const close = { name: '关闭选择提醒的人' };
  // As a call does on an iPhone.
  const uncover = await act(async () => coverDialogs());
  await waitFor(() => expect(screen.queryByRole('button', close)).toBeNull());
  uncover();
  expect(await screen.findByRole('button', { name: '确定(0人)' })).toBeOnTheScreen();
  await userEvent.type(upper(screen.getAllByLabelText('消息输入框')), '李');
  expect(screen.queryByRole('button', { name: '确定(0人)' })).toBeNull();
  await userEvent.press(screen.getByRole('button', close));
  const focus = jest.spyOn(TextInput.prototype, 'focus').mockClear();
  await openMenu();
  await choose('引用');
  expect(focus).toHaveBeenCalledTimes(1);
  await openMenu();
  await choose('多选');
  await userEvent.press(upper(screen.getAllByRole('button', { name: '返回' })));
  expect(await screen.findByLabelText('消息输入框')).toBeOnTheScreen();
});

test('a label that the user gives a group is its name at once, and goes again', async () => {
  const { setGroupTag } = await import('../../im/groups/groupTags');
  const { refreshConversations } = await import('../list/conversations');
  const groupId = useGroupStore.getState().groups[0]?.id ?? '';
  await open({ sessionId: groupId, name: '项目组', isGroup: true });
  for (const [label, heading] of [
    ['大客户', '大客户(4)'],
    ['', '项目组(4)'],
  ] as const) {
    await act(() => setGroupTag(groupId, label).then(refreshConversations));
    expect(await screen.findByText(heading)).toBeOnTheScreen();
  }
});

test('in a group that is no more, a notice takes the place of the input', async () => {
  const { dissolveGroup } = await import('../../im/groups/groupCommands');
  const groupId = useGroupStore.getState().groups[0]?.id ?? '';
  await open({ sessionId: groupId, name: '项目组', isGroup: true });
  expect(input()).toBeOnTheScreen();
  await act(() => dissolveGroup(groupId));
  expect(await screen.findByText('该群聊已解散，或你已不在群聊中')).toBeOnTheScreen();
  await withoutMembers(signInAgain);
  expect(screen.queryByLabelText('消息输入框')).toBeNull();
});
