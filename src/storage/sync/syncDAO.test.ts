import { messageDAO, sessionDAO, sqliteService, syncDAO } from '..';
import { historyGapDAO } from '../messages/historyGapDAO';
import type { SyncEvent } from './syncEnvelope';

const ME = '1234567890123456789';

beforeEach(() => sqliteService.init());
afterEach(() => sqliteService.deleteDatabase());

const event = (eventType: string, payload: unknown, entityKey = ''): SyncEvent => ({
  eventType,
  entityKey,
  payload,
});
const aMessage = (fingerPrint: string, rest: object = {}) =>
  event('MESSAGE_UPSERT', {
    id: '9007199254740993',
    msgFrom: `${ME}-4`,
    msgTo: '2',
    msgSeq: '100',
    msgContent: 'hello',
    sendTime: 1714528984000,
    fingerPrint,
    ...rest,
  });
const aSession = (rest: object = {}) =>
  event('SESSION_UPSERT', {
    id: '7',
    userId: ME,
    friendId: '2',
    updatedAt: 1714528984000,
    ...rest,
  });

const aRow = { msg_from: ME, msg_to: '2', msg_seq: '1714528984000', msg_type: 0, seq_local: 1 };
const message = (fingerprint: string) => messageDAO.getMessageByFingerprint(fingerprint);

describe('messages', () => {
  test('arrive whole, and find their conversation also without its key', async () => {
    await syncDAO.applyPage([aMessage('a', { groupId: 0, isRecall: 'true' })], '5');
    expect(await message('a')).toMatchObject({
      combine_id: `2-${ME}`,
      group_id: null,
      is_recall: 1,
      server_id: '9007199254740993',
      send_time: '2024-05-01 10:03:04',
      local_status: 1,
    });
    expect(await syncDAO.getCursor()).toBe('5');
  });

  test('go by their number where they have no fingerprint, and hold up nothing', async () => {
    await syncDAO.applyPage([aMessage(''), aMessage('next', { id: '5' })], '5');
    expect(await message('srv:9007199254740993')).toMatchObject({ msg_content: 'hello' });
    expect(await message('next')).not.toBeNull();
  });

  test('of any age get a time of the one form', async () => {
    await syncDAO.applyPage([aMessage('old', { sendTime: '2019-12-30T20:00:00Z' })], '5');
    expect(await message('old')).toMatchObject({ send_time: '2019-12-31 04:00:00' });
  });

  test('complete what this device sent, and leave its transcripts, deletions and recalls', async () => {
    const ext = JSON.stringify({ duration: 3, voiceText: '你好' });
    await messageDAO.insert({ ...aRow, finger_print: 'sent', ext });
    await messageDAO.insert({ ...aRow, finger_print: 'recalled', is_recall: 1 });
    await messageDAO.deleteLocally(['deleted']);

    await syncDAO.applyPage(
      [
        aMessage('sent', { ext: '{"duration":4}' }),
        aMessage('recalled', { isRecall: 0 }),
        aMessage('deleted'),
        event('MESSAGE_RECALL', '{}', 'new'),
        aMessage('new'),
      ],
      '5',
    );
    const sent = await message('sent');
    expect(sent).toMatchObject({ local_status: 1, msg_seq: '100', seq_local: 0 });
    expect(JSON.parse(sent?.ext ?? '')).toEqual({ duration: 4, voiceText: '你好' });
    expect(await message('deleted')).toBeNull();
    expect(await message('recalled')).toMatchObject({ is_recall: 1 });
    expect(await message('new')).toMatchObject({ is_recall: 1 });
  });

  test('of the server are replaced by a snapshot, unsent ones stay', async () => {
    await syncDAO.applyPage([aMessage('old')], '5');
    await messageDAO.insert({ ...aRow, finger_print: 'pending' });
    await syncDAO.applyPage([aMessage('void'), event('FULL_RESET', ''), aMessage('new')], '9');
    const stored = await messageDAO.getMessagesByCombineId(`2-${ME}`);
    expect(stored.map(row => row.finger_print)).toEqual(['new']);
    expect(await message('pending')).not.toBeNull();
  });
});

describe('a long record in pieces', () => {
  const text = JSON.stringify({ fingerPrint: 'long', msgSeq: 1, msgContent: '长'.repeat(50) });
  const piece = (chunkIndex: number, rest: object = {}) =>
    event('SNAPSHOT_CHUNK', {
      entityType: 'MESSAGE',
      entityKey: 'long',
      chunkIndex,
      chunkCount: 3,
      data: text.slice(chunkIndex * 30, chunkIndex === 2 ? undefined : (chunkIndex + 1) * 30),
      ...rest,
    });

  test.each([
    ['in order, over pages', [[piece(0)], [piece(1)], [piece(2)]], true],
    ['in one page, the last one first after the beginning', [[piece(0), piece(2), piece(1)]], true],
    ['a new beginning makes older pieces void', [[piece(1)], [piece(0), piece(2)]], false],
    ['and they may come again', [[piece(1), piece(0), piece(2)], [piece(1)]], true],
  ])('%s', async (_, pages, isWhole) => {
    for (const page of pages) await syncDAO.applyPage(page, '5');
    expect((await message('long'))?.msg_content).toBe(isWhole ? '长'.repeat(50) : undefined);
  });

  test('goes on where an older version stored the first pieces', async () => {
    await syncDAO.applyPage([piece(0), piece(1)], '5');
    await sqliteService
      .getDatabase()
      .run("UPDATE sync_snapshot_chunk SET data = data ->> '$' WHERE json_valid(data)");
    await syncDAO.applyPage([piece(2)], '6');
    expect((await message('long'))?.msg_content).toBe('长'.repeat(50));
  });

  test('keeps an emoji that is cut in two', async () => {
    const whole = JSON.stringify({ fingerPrint: 'long', msgContent: '好🎉' });
    const cut = whole.indexOf('🎉') + 1;
    for (const [at, data] of [whole.slice(0, cut), whole.slice(cut)].entries()) {
      await syncDAO.applyPage([piece(at, { chunkCount: 2, data })], '5');
    }
    expect((await message('long'))?.msg_content).toBe('好🎉');
  });

  test.each([{ chunkIndex: 3 }, { chunkIndex: 0.5 }, { entityType: 'GROUP' }, { entityKey: '' }])(
    'is refused with %j',
    async wrong => {
      await expect(syncDAO.applyPage([piece(0, wrong)], '5')).rejects.toThrow(
        'Invalid snapshot chunk',
      );
    },
  );
});

test.each([
  ['an unknown event', event('GROUP_UPSERT', {}), 'Unsupported sync event: GROUP_UPSERT'],
  ['a payload that is no JSON', event('SESSION_READ', '{'), /JSON/],
  [
    'a record that is none once it is whole',
    event('SNAPSHOT_CHUNK', {
      entityType: 'MESSAGE',
      entityKey: 'x',
      chunkIndex: 0,
      chunkCount: 1,
      data: '{',
    }),
    /JSON/,
  ],
])('%s keeps the whole page out, and the cursor where it was', async (_, bad, reason) => {
  await syncDAO.resetCursor('3');
  await expect(syncDAO.applyPage([aMessage('a'), aSession(), bad], '5')).rejects.toThrow(reason);
  expect(await syncDAO.getCursor()).toBe('3');
  expect(await message('a')).toBeNull();
  expect(await sessionDAO.getSessionsByUserId(ME)).toEqual([]);
});

test('the conversation of the server takes the place of the one that this device began, but for its mark', async () => {
  await sessionDAO.ensureSession({
    userId: ME,
    friendId: '2',
    content: 'hi',
    msgType: 0,
    msgSeq: '1',
  });
  const [begun] = await sessionDAO.getSessionsByUserId(ME);
  await sessionDAO.markUnread(begun?.id ?? '');
  await syncDAO.applyPage([aSession({ id: '1234567890123456788', content: 'hello' })], '5');
  const updated_at = '2024-05-01T02:03:04.000Z';
  expect(await sessionDAO.getSessionsByUserId(ME)).toMatchObject([
    { id: '1234567890123456788', content: 'hello', updated_at, unread_num: 1 },
  ]);
});

test('a conversation follows the server again after a message that a fast clock dated too late', async () => {
  const fast = { time: 1714529084000, content: 'own', msgType: 0, msgSeq: '1714529084000' };
  const server = { id: '7', user_id: ME, friend_id: '2', updated_at: '2024-05-01T02:00:00.000Z' };
  await sessionDAO.batchInsertOrUpdate([server]);
  await sessionDAO.ensureSession({ userId: ME, friendId: '2', ...fast });
  const session = () => sessionDAO.getSessionByFriendId(ME, '2');

  await syncDAO.applyPage([aSession({ content: 'before', msgSeq: '99' })], '5');
  expect(await session()).toMatchObject({ content: 'own' });
  await syncDAO.applyPage([aMessage('a'), aSession({ content: 'hello', msgSeq: '100' })], '6');
  expect(await session()).toMatchObject({
    content: 'hello',
    updated_at: '2024-05-01T02:03:04.000Z',
  });
});

test('what one account deleted, or never sent, is nothing to the next one on this device', async () => {
  const shown = async () =>
    (await messageDAO.getMessagesByCombineId(`2-${ME}`)).map(row => row.finger_print);
  await syncDAO.ensureCursorOwner('2');
  await syncDAO.applyPage([aMessage('a')], '5');
  await messageDAO.deleteLocally(['a']);
  await messageDAO.insert({
    ...aRow,
    msg_from: '2',
    combine_id: `2-${ME}`,
    finger_print: 'unsent',
  });
  expect(await shown()).toEqual(['unsent']);

  await syncDAO.ensureCursorOwner(ME);
  await syncDAO.applyPage([aMessage('a')], '5');
  expect(await shown()).toEqual(['a']);

  await syncDAO.ensureCursorOwner('2');
  await syncDAO.applyPage([aMessage('a')], '5');
  expect(await shown()).toEqual(['unsent']);
});

test('what is said in a group is read by the accounts that were given it', async () => {
  const inGroup = (fingerPrint: string, msgSeq: string) =>
    aMessage(fingerPrint, { groupId: '7', msgFrom: '3', msgSeq });
  const pushed = { ...aRow, msg_from: '3', group_id: '7', finger_print: 'pushed', local_status: 1 };
  const shown = async () => ({
    page: (await messageDAO.getMessagesByGroupId('7')).map(row => row.finger_print),
    oldest: await messageDAO.getMinSeqByGroupId('7'),
  });
  await syncDAO.ensureCursorOwner('2');
  await syncDAO.applyPage([inGroup('before', '99'), inGroup('both', '100')], '5');
  await messageDAO.insert(pushed);
  const all = { page: ['pushed', 'both', 'before'], oldest: '99' };
  expect(await shown()).toEqual(all);

  await syncDAO.ensureCursorOwner(ME);
  expect(await shown()).toEqual({ page: [], oldest: '0' });
  await syncDAO.applyPage([inGroup('both', '100')], '5');
  // It is new to this account, which has to be told of it, once.
  expect([await messageDAO.insert(pushed), await messageDAO.insert(pushed)]).toEqual([1, 0]);
  expect(await shown()).toEqual({ page: ['pushed', 'both'], oldest: '100' });
  expect(await message('before')).toBeNull();

  await syncDAO.ensureCursorOwner('2');
  expect(await shown()).toEqual(all);
});

test('a snapshot that replaces everything leaves other accounts what they read', async () => {
  const inGroup = (fingerPrint: string) => aMessage(fingerPrint, { groupId: '7', msgFrom: '3' });
  const shown = async () => [
    ...(await messageDAO.getMessagesByCombineId('2-3')),
    ...(await messageDAO.getMessagesByGroupId('7')),
  ];
  await syncDAO.ensureCursorOwner('2');
  const chat = aMessage('chat', { msgFrom: '3' });
  await syncDAO.applyPage([chat, inGroup('before'), inGroup('both')], '5');
  const held = await shown();
  expect(held).toHaveLength(3);

  await syncDAO.ensureCursorOwner(ME);
  await syncDAO.applyPage([aMessage('own'), inGroup('both'), inGroup('later')], '5');
  await historyGapDAO.close({ groupId: '7' });
  await syncDAO.applyPage([event('FULL_RESET', '')], '9');
  for (const fingerprint of ['own', 'both', 'later']) expect(await message(fingerprint)).toBeNull();
  expect(await historyGapDAO.get({ groupId: '7' })).toEqual({ below: null });

  await syncDAO.ensureCursorOwner('2');
  expect(await shown()).toEqual(held);
});

test('no list of the server shows a message again that was deleted here', async () => {
  const inSecond = (content: string, msgSeq: string) => ({ content, msgSeq });
  const content = async () => (await sessionDAO.getSessionByFriendId(ME, '2'))?.content;
  const listed = { id: '7', user_id: ME, friend_id: '2', updated_at: '2024-05-01T02:03:04.000Z' };
  const last = { content: 'embarrassing', msg_seq: '100' };
  await syncDAO.ensureCursorOwner(ME);
  await syncDAO.applyPage([aMessage('a'), aSession(inSecond('embarrassing', '100'))], '5');
  await messageDAO.deleteLocally(['a']);
  await sessionDAO.updateLastMessage('7', {
    ...{ content: 'before', msgType: 0, msgSeq: '99' },
    time: 1714528984000,
  });

  await syncDAO.applyPage([aSession(inSecond('embarrassing', '100'))], '6');
  expect(await content()).toBe('before');
  await sessionDAO.batchInsertOrUpdate([{ ...listed, ...last }]);
  expect(await content()).toBe('before');
  await sessionDAO.hardDeleteSession('7');
  await sessionDAO.batchInsertOrUpdate([{ ...listed, ...last }]);
  expect(await content()).toBe('');

  await syncDAO.applyPage([aSession(inSecond('of the same second', '101'))], '7');
  expect(await content()).toBe('of the same second');

  await messageDAO.insert({ ...aRow, finger_print: 'not numbered yet', seq_local: 1 });
  await messageDAO.deleteLocally(['not numbered yet']);
  const numbered = aMessage('not numbered yet', { msgSeq: '102' });
  await syncDAO.applyPage([numbered, aSession(inSecond('embarrassing', '102'))], '8');
  expect(await content()).toBe('of the same second');

  await messageDAO.deleteLocally(['never numbered']);
  const unnumbered = aMessage('never numbered', { msgSeq: null });
  await syncDAO.applyPage([unnumbered, aSession({ content: 'without a number' })], '9');
  expect(await content()).toBe('without a number');
});

test('a cursor belongs to one user: the next one starts at the beginning', async () => {
  await syncDAO.resetCursor('5');
  for (const [userId, cursor] of [
    ['first ever', '5'],
    ['first ever', '5'],
    ['another', '0'],
  ] as const) {
    await syncDAO.ensureCursorOwner(userId);
    expect(await syncDAO.getCursor()).toBe(cursor);
  }
});

test.each([
  ['a friend', { friendId: '2' }],
  ['a group', { groupId: '1234567890123456780' }],
])(
  'the chat with %s stays pinned when the server answers that it was muted just before',
  async (_, peer) => {
    await syncDAO.ensureCursorOwner(ME);
    const here = { friendId: undefined, ...peer };
    await syncDAO.applyPage([aSession(here), aSession({ id: '8', friendId: '3' })], '5');
    await sessionDAO.updateTop('7', 1);
    await syncDAO.enqueueOutbox('pin', 36, { ...peer, top: 1 });
    const muted = { userId: ME, ...peer, prefVersion: '1', top: 0, mute: 1 };
    await syncDAO.applyPage([event('SESSION_PREF', muted)], '6');
    expect(await sessionDAO.getSessionsByUserId(ME)).toMatchObject([
      { id: '7', is_top: 1, mute: 1 },
      { friend_id: '3', is_top: 0, mute: 0 },
    ]);
  },
);

test('a deletion is withdrawn where somebody has written since, by the numbers of that conversation', async () => {
  const from = (msgFrom: string, msgSeq: string, rest: object = {}) =>
    aMessage(`${msgFrom} ${msgSeq}`, { msgFrom, msgTo: ME, msgSeq, ...rest });
  await syncDAO.ensureCursorOwner(ME);
  const latest = from('4', '100', { groupId: '7', sendTime: 1714528999000 });
  await syncDAO.applyPage([from('2', '12'), from('3', '500'), latest], '5');
  const unnumbered = { ...aRow, msg_from: '3', combine_id: `3-${ME}`, finger_print: 'unnumbered' };
  await messageDAO.insert(unnumbered);

  await syncDAO.enqueueOutbox('withdrawn', 37, { friendId: '2' });
  await syncDAO.enqueueOutbox('kept', 37, { friendId: '3' });
  await syncDAO.applyPage([from('2', '13')], '6');
  await syncDAO.withdrawDeletions();
  expect(await syncDAO.listOutbox()).toMatchObject([{ id: 'kept' }]);
});
