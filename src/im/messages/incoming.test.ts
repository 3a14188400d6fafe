import { Emitter } from '../../core/async/emitter';
import { getFriendApplyRestrictionMessage } from '../connection/errors';
import { CommandType, type ProtocolPacket, TypeuEnum } from '../connection/protocol';
import type { ConnectionEvents } from '../connection/types';
import { announcePush } from './incoming';

class Recorder extends Emitter<ConnectionEvents> {
  heard: unknown[][] = [];
  override emit<Name extends keyof ConnectionEvents>(name: Name, ...args: ConnectionEvents[Name]) {
    this.heard.push([name, ...args]);
    return super.emit(name, ...args);
  }
}

function announce(typeu: TypeuEnum | undefined, dataContent: string, events = new Recorder()) {
  const packet: ProtocolPacket = { type: CommandType.COMMON_DATA, typeu, dataContent, fp: 'f' };
  const isHeard = announcePush(packet, { events, ownUserId: '1', uuid: () => 'fresh' });
  return { isHeard, heard: events.heard, packet };
}

const push = (fields: object) =>
  JSON.stringify({ msgFrom: '2-4', msgTo: '1-3', fingerPrint: 'f1', msgType: 0, ...fields });

describe('chat messages', () => {
  const read = (fields: object, typeu = TypeuEnum.SINGLE_CHAT) =>
    announce(typeu, push(fields)).heard.find(([name]) => name === 'message')?.[1];

  test('a message as the app gets it, after the hint to synchronise', () => {
    const sendTime = '2026-01-06 04:30:00';
    const content = `{"id":1234567890123456789,"msgFrom":"2-4","msgTo":"1-3","fingerPrint":"f1","msgType":0,"msgContent":"你好","sendTime":"${sendTime}"}`;
    expect(announce(TypeuEnum.SINGLE_CHAT, content).heard).toEqual([
      ['syncHint'],
      [
        'message',
        {
          id: 'f1',
          type: 'text',
          content: '你好',
          senderId: '2',
          receiverId: '1',
          conversationId: '2',
          timestamp: Date.parse('2026-01-05T20:30:00Z'),
          status: 'sent',
          isGroup: false,
          serverId: '1234567890123456789',
        },
      ],
    ]);
  });

  test.each([
    ['sent by the user elsewhere', { msgFrom: '1-3', msgTo: '2' }, 1, { conversationId: '2' }],
    ['to a group', { groupId: 77, msgTo: 77 }, 0, { conversationId: '77', isGroup: true }],
    ['to a group that is not named', {}, 0, { conversationId: '2', isGroup: false }],
    ['a place', { msgType: 6 }, 1, { type: 'location' }],
    ['a card', { msgType: 6, ext: '{"customType":5}' }, 1, { type: 'custom' }],
    [
      'with its extra behind the content',
      { msgContent: 'hi__MSG_EXT__{"isAi":true}', ext: 'broken' },
      1,
      { content: 'hi', extra: { isAi: true } },
    ],
    ['with its sequence', { msgSeq: 12 }, 1, { msgSeq: '12' }],
    ['without fingerprint', { fingerPrint: undefined, id: 12 }, 1, { id: 'srv:12' }],
  ])('%s', (_, fields, typeu, expected) => {
    expect(read(fields, typeu)).toMatchObject(expected);
  });
});

test.each([
  [
    TypeuEnum.FRIEND_APPLY,
    '今日添加好友次数已达上限',
    'friendEvent',
    { data: '今日添加好友次数已达上限' },
  ],
  [TypeuEnum.MODIFY_GROUP, '{"group":{"id":7}}', 'groupEvent', { data: { group: { id: 7 } } }],
  [
    TypeuEnum.SESSION_MESSAGE_PAGE,
    '{"data":[{"msgType":6,"ext":{"taskId":1234567890123456789}}]}',
    'messageSync',
    { data: [{ msgType: 6, ext: { taskId: '1234567890123456789' } }] },
  ],
  [TypeuEnum.CALL_HANGUP, 'null', 'callSignal', { type: 'hangup', data: {} }],
  [TypeuEnum.SESSION_PAGE, '{"value":null}', 'sessionSync', { value: null }],
  [TypeuEnum.SYNC_COMMAND_ACK, '{"operationId":"o1"}', 'syncCommandAck', 'o1'],
  [TypeuEnum.JOIN_GROUP, '{"groupId":7}', 'groupEvent', { data: { groupId: 7 } }],
  [TypeuEnum.SHARE_MESSAGE, '{"groupId":7}', 'message', { groupId: 7 }],
])('a push of type %s is announced', (typeu, content, name, argument) => {
  const { heard, isHeard } = announce(typeu, content);
  expect(isHeard).toBe(true);
  expect(heard).toEqual([
    [name, typeof argument === 'string' ? argument : expect.objectContaining(argument)],
  ]);
});

test('what only changes stored conversations is a hint; call activity is nothing', () => {
  expect(announce(TypeuEnum.SESSION_READ_SYNC, '{}').heard).toEqual([['syncHint']]);
  expect(announce(TypeuEnum.CALL_ACTIVITY, '{}').heard).toEqual([]);
});

test('a page of changes keeps its sequence and the request that it answers', () => {
  const page = '{"value":{"events":[],"nextSyncSeq":12345678901234567890,"hasMore":false}}';
  expect(announce(TypeuEnum.SYNC_DELTA_PAGE, page).heard).toEqual([
    ['syncDelta', expect.objectContaining({ nextSyncSeq: '12345678901234567890' }), 'f'],
  ]);
  expect(announce(TypeuEnum.SYNC_DELTA_PAGE, '{"code":"000500"}').heard).toEqual([
    ['syncDeltaError', new Error('sync failed: 000500'), 'f'],
  ]);
});

test('what could not be read or taken is not acknowledged', () => {
  const logged = jest.spyOn(console, 'error').mockImplementation();
  const events = new Recorder();
  events.on('groupEvent', () => {
    throw new Error('no room');
  });
  expect(announce(TypeuEnum.QUIT_GROUP, '{}', events).isHeard).toBe(false);
  expect(announce(TypeuEnum.SYNC_DELTA_PAGE, 'no JSON').isHeard).toBe(false);
  logged.mockRestore();
});

test('refusals of friend requests are told by their exact text', () => {
  const refusal = '今日添加好友次数已达上限，请明天再试';
  expect(getFriendApplyRestrictionMessage(` ${refusal}\n`)).toBe(refusal);
  expect(getFriendApplyRestrictionMessage('你好')).toBeNull();
});
