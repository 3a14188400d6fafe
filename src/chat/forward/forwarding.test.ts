import { RefusedError } from '../../core/errors';
import { parseMergeForward } from '../../core/messages/cards';
import { buildMsgContent, parseFileContent } from '../../core/messages/content';
import { queryClient } from '../../core/query/queryClient';
import type { OutgoingMessage } from '../../im/messages/outgoingMessage';
import type { Peer } from '../../im/messages/peer';
import { profileQuery } from '../../im/people/friendApi';
import type { DisplayMessage } from '../displayMessage';
import { aMessage } from '../testMessage';
import { createForward } from './forwarding';
import { mergeItemOf } from './mergeRecord';

let mockSent: (OutgoingMessage & { to: string })[];
let mockRefusals: Record<string, Error>;
jest.mock('../../im/messages/sendMessage', () => ({
  sendMessage({ id }: Peer, message: OutgoingMessage) {
    mockSent.push({ ...message, to: id });
    return { accepted: mockRefusals[id] ? Promise.reject(mockRefusals[id]) : Promise.resolve() };
  },
}));
jest.mock('../../storage/fileCache/fileCacheManager', () => ({
  fileCacheManager: { getLocalPath: async () => null },
}));
jest.mock('../../core/log');

beforeEach(() => {
  mockSent = [];
  mockRefusals = {};
});

const FRIENDS = [
  { userId: 'li', name: '李娜' },
  { userId: 'wang', name: '王芳' },
];
const oneByOne = (messages: DisplayMessage[]) => createForward({ mode: 'individual', messages });
const merged = (messages: DisplayMessage[]) => {
  const mergeData = [
    null,
    ...messages.map(message => mergeItemOf(message, { user: null, members: [] })),
  ];
  return createForward({ mode: 'merge', messages: [aMessage({ extra: { mergeData } })] });
};
const sent = () => mockSent.map(({ to, content }) => `${to} ${content}`);

const uploading = aMessage({ type: 'image', content: 'file:///data/a.jpg' });
const expired = aMessage({ type: 'file', content: 'https://a.cn/a.pdf', timestamp: 1 });

test('who refuses is named, the others get everything, and a second try sends only what is missing', async () => {
  const forward = oneByOne([aMessage({ content: '一' }), aMessage({ content: '二' })]);
  mockRefusals = { li: new RefusedError('对方拒收') };
  await expect(forward(FRIENDS)).rejects.toThrow('李娜：对方拒收\n已转发给其余 1 个会话');
  mockRefusals = {};
  await forward(FRIENDS);
  expect(sent()).toEqual(['li 一', 'wang 一', 'wang 二', 'li 一', 'li 二']);
  expect(mockSent[3]?.fingerprint).toBe(mockSent[0]?.fingerprint);
});

test.each([
  ['a picture that is not uploaded', () => oneByOne([aMessage(), uploading]), '尚未发送完成'],
  ['a record with one', () => merged([aMessage(), uploading]), '尚未发送完成'],
  ['an expired file', () => oneByOne([aMessage(), expired]), '文件已过期'],
  ['a record without items', () => merged([]), '合并数据为空'],
])('%s stops the forward before anything is sent', async (_, forward, reason) => {
  await expect(forward()(FRIENDS)).rejects.toThrow(reason);
  expect(mockSent).toEqual([]);
});

test('a record keeps an expired file, a card and another record, and says in a line what it cannot hold', async () => {
  const record = JSON.stringify({ messages: [{ senderName: '李娜', content: '周五发版' }] });
  const card = JSON.stringify({ body: { elements: [] } });
  await merged([
    expired,
    aMessage({ type: 'merge_forward', content: record, timestamp: 2 }),
    aMessage({ type: 'card', content: card, timestamp: 3 }),
    aMessage({ type: 'merge_forward', content: '{"messages":[]}', timestamp: 4 }),
  ])(FRIENDS);
  expect(parseMergeForward(mockSent[0]?.content ?? '').messages).toMatchObject([
    { msgType: 7, content: '[文件]', msgContent: 'https://a.cn/a.pdf' },
    { msgType: 0, content: record, msgContent: null },
    { msgType: 0, content: card, msgContent: null },
    { msgType: 0, content: '[聊天记录]', msgContent: null },
  ]);
});

test('whoever has left the group keeps name and picture in a record', () => {
  const profile = { userId: 'ann', nickname: '安然', avatar: 'https://a.cn/ann.png' };
  queryClient.setQueryData(profileQuery('ann').queryKey, profile);
  expect(mergeItemOf(aMessage({ senderId: 'ann' }), { user: null, members: [] })).toMatchObject({
    senderName: profile.nickname,
    senderAvatar: profile.avatar,
  });
});

test('a picture can be forwarded on and on', async () => {
  let content = JSON.stringify({ url: 'https://a.cn/a.jpg', thumbnailUrl: 'https://a.cn/t.jpg' });
  for (let hops = 0; hops < 3; hops += 1) {
    await oneByOne([aMessage({ type: 'image', content })])(FRIENDS);
    content = mockSent.map(buildMsgContent).at(-1) ?? '';
  }
  expect(parseFileContent(content)).toMatchObject({
    url: 'https://a.cn/a.jpg',
    thumbnailUrl: 'https://a.cn/t.jpg',
  });
});

test('an emoji that another client sends as a sticker can be forwarded', async () => {
  await oneByOne([aMessage({ type: 'sticker', content: '1f44d' })])(FRIENDS);
  expect(sent()).toEqual(['li 1f44d', 'wang 1f44d']);
});

test.each([
  ['a recording that is being turned into text', { voiceTextLoading: true, voiceTextError: false }],
  ["an answer about a task that is the user's own", { assistantTask: { taskId: '7' } }],
])('%s arrives as a plain message', async (_, own) => {
  const extra = { duration: 3, ...own };
  await oneByOne([aMessage({ type: 'voice', content: 'https://a.cn/a.m4a', extra })])(FRIENDS);
  expect(mockSent[0]?.extra).toEqual({ duration: 3 });
});
