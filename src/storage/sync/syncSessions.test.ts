import type { SessionRow } from '../database/schema';
import { readSyncEvent } from './syncEvents';
import { applySessionChanges } from './syncSessions';

const stored: SessionRow = {
  id: '7',
  user_id: 'me',
  friend_id: '2',
  group_id: null,
  type: 0,
  content: 'old',
  msg_type: 0,
  msg_seq: '10',
  updated_at: '2024-05-01T10:00:00.000Z',
  unread_num: 3,
  read_msg_seq: '10',
  is_top: 1,
  mute: 0,
  pref_version: '10',
  status: 1,
  remark: 'Boss',
  nickname: 'Ann',
  avatar: '',
  sorts: 4,
  pending: 0,
  tip: 0,
  draft: 'dra',
  extra: null,
  marked_unread: 0,
};

const conversation = { id: '7', userId: 'me', friendId: '2' };
const earlier = '2024-05-01 17:59:59';
const later = '2024-05-01 18:00:01';

test.each<[string, string, object, Partial<SessionRow>]>([
  [
    'a newer message shows, reading and preferences of the same version are taken again',
    'SESSION_UPSERT',
    {
      updatedAt: later,
      content: 'new',
      msgSeq: '11',
      readMsgSeq: '10',
      prefVersion: '10',
      mute: 1,
    },
    {
      content: 'new',
      msg_seq: '11',
      updated_at: '2024-05-01T10:00:01.000Z',
      unread_num: 0,
      is_top: 0,
      mute: 1,
    },
  ],
  [
    'a preview never shows an extra',
    'SESSION_UPSERT',
    { updatedAt: later, msgType: 3, content: 'https://x/a.m4a__MSG_EXT__{"duration":5}' },
    { updated_at: '2024-05-01T10:00:01.000Z', msg_type: 3, msg_seq: '0', content: '[语音]5s' },
  ],
  [
    'an old state changes only whether the conversation shows',
    'SESSION_UPSERT',
    {
      updatedAt: earlier,
      content: 'x',
      unreadNum: 9,
      readMsgSeq: '9',
      prefVersion: '9',
      status: 0,
    },
    { status: 0 },
  ],
  [
    'a later read position',
    'SESSION_READ',
    { readMsgSeq: '11', unreadNum: 1 },
    { read_msg_seq: '11', unread_num: 1 },
  ],
  [
    'an earlier read position still brings the count',
    'SESSION_READ',
    { readMsgSeq: '9', unreadNum: 5 },
    { unread_num: 5 },
  ],
  ['a preference', 'SESSION_PREF', { prefVersion: '10', mute: 1 }, { is_top: 0, mute: 1 }],
  ['an outdated preference', 'SESSION_PREF', { prefVersion: '9', mute: 1 }, {}],
])('%s', (_, eventType, payload, changed) => {
  const change = readSyncEvent({
    eventType,
    entityKey: '',
    payload: { ...conversation, ...payload },
  });
  const [row = stored] = applySessionChanges([stored], [change]);
  expect(row).toEqual({ ...stored, ...changed });
});

test.each([
  ['single:2-me', ['7']],
  ['single:me-2', ['7']],
  ['group:2', ['8', '9']],
  ['single:me-3', []],
])('deleting %s hides the conversation', (entityKey, hidden) => {
  const inGroup = { ...stored, friend_id: null, group_id: '2', type: 1 };
  const rows = applySessionChanges(
    [stored, { ...inGroup, id: '8' }, { ...inGroup, id: '9', user_id: 'you' }],
    [readSyncEvent({ eventType: 'SESSION_DELETE', entityKey, payload: null })],
  );
  expect(rows.map(row => [row.id, row.status])).toEqual(hidden.map(id => [id, 0]));
});

test('changes of one page build on each other', () => {
  const changes = [
    { eventType: 'SESSION_UPSERT', payload: { ...conversation, userId: 'you', unreadNum: 4 } },
    { eventType: 'SESSION_READ', payload: { ...conversation, userId: 'you', readMsgSeq: '1' } },
  ].map(event => readSyncEvent({ entityKey: '', ...event }));
  expect(applySessionChanges([stored], changes)).toMatchObject([
    { id: '7', user_id: 'you', unread_num: 0, read_msg_seq: '1' },
  ]);
});

test('a time that can’t be read holds up nothing that comes later', () => {
  const changes = ['待定', '2090-01-01 00:00:00'].map(updatedAt =>
    readSyncEvent({
      eventType: 'SESSION_UPSERT',
      entityKey: '',
      payload: { ...conversation, updatedAt, content: updatedAt },
    }),
  );
  expect(applySessionChanges([stored], changes)[0]?.content).toBe('2090-01-01 00:00:00');
});
