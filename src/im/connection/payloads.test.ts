import { chatPacket, loginPacket, receivedPacket } from './payloads';
import { CommandType, TypeuEnum } from './protocol';
import type { ChatMessage } from './types';

const message: ChatMessage = {
  id: 'f1',
  type: 'text',
  content: '你好',
  senderId: '1',
  receiverId: '2',
  conversationId: '2',
  timestamp: 0,
  status: 'sending',
  isGroup: false,
};
const at = { fp: 'f1', from: '1-4', now: Date.parse('2026-01-05T20:30:00Z') };

test('a one-to-one message as the server reads it', () => {
  expect(chatPacket(message, at)).toEqual({
    type: CommandType.COMMON_DATA,
    dataContent:
      '{"to":"2","groupId":null,"msgType":0,"msgContent":"你好","sendTime":"2026-01-06 04:30:00","ext":null}',
    from: '1-4',
    to: '0',
    fp: 'f1',
    typeu: TypeuEnum.SINGLE_CHAT,
    QoS: true,
  });
});

test('a group picture names the group twice and carries its address as JSON', () => {
  const extra = { thumbnailUrl: 'https://a/t.png' };
  const picture = { ...message, type: 'image', content: 'https://a/b.png', isGroup: true } as const;
  const packet = chatPacket({ ...picture, receiverId: '77', extra }, at);
  expect(packet.typeu).toBe(TypeuEnum.GROUP_CHAT);
  expect(JSON.parse(packet.dataContent ?? '')).toMatchObject({
    to: '77',
    groupId: '77',
    msgType: 2,
    msgContent: '{"url":"https://a/b.png","thumbnailUrl":"https://a/t.png"}',
    ext: '{"thumbnailUrl":"https://a/t.png"}',
  });
});

test('an acknowledgement goes back to the sender and holds nothing else', () => {
  const push = { type: CommandType.COMMON_DATA, from: '0', to: '1-4', fp: 'f1', QoS: true };
  expect(JSON.parse(JSON.stringify(receivedPacket(push)))).toEqual({
    type: CommandType.RECEIVED,
    dataContent: 'f1',
    from: '1-4',
    to: '0',
  });
});

test('a login holds the token in its payload only', () => {
  expect(loginPacket({ loginUserId: '1-4', token: 'secret', now: 5 })).toEqual({
    type: CommandType.LOGIN,
    dataContent: '{"loginUserId":"1-4","loginToken":"secret","extra":"","firstLoginTime":5}',
  });
});
