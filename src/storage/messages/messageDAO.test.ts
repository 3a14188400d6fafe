import { emojiMarker } from '../../core/messages/content';
import type { MessageRow } from '../database/schema';
import { sqliteService } from '../database/sqliteService';
import { groupDAO } from '../people/groupDAO';
import { sessionDAO } from '../sessions/sessionDAO';
import { messageDAO } from './messageDAO';
import { MessageLocalStatus } from './messageRows';
import type { DocumentType } from './searchedText';
import type { NewMessage } from './storeMessages';

const ME = '10';
const CHAT = messageDAO.generateCombineId(ME, '9');
const GROUP = '1234567890123456789';

let count = 0;
const aMessage = (over: Partial<NewMessage> = {}): NewMessage => {
  count += 1;
  return {
    finger_print: `fp-${count}`,
    msg_from: ME,
    msg_to: over.group_id ?? '9',
    combine_id: over.group_id ? null : CHAT,
    msg_seq: String(count),
    msg_type: 0,
    msg_content: 'hello',
    ...over,
  };
};

const names = (rows: readonly MessageRow[]) => rows.map(row => row.finger_print);
const stored = (fingerprint: string) => messageDAO.getMessageByFingerprint(fingerprint);

beforeEach(() => sqliteService.init());
afterEach(() => sqliteService.deleteDatabase());

test('a message is stored once, and never again after it was deleted here', async () => {
  const message = aMessage({ finger_print: 'a', local_status: MessageLocalStatus.COMPLETED });
  expect(await messageDAO.insert(message)).toBe(1);
  expect(await messageDAO.insert({ ...message, msg_content: 'again' })).toBe(0);
  expect((await stored('a'))?.msg_content).toBe('hello');

  await messageDAO.deleteLocally(['a', 'never stored']);
  expect(await messageDAO.insert(message)).toBe(0);
  await messageDAO.batchInsert([message, aMessage({ finger_print: 'never stored' })]);
  expect(await messageDAO.getMessagesByCombineId(CHAT)).toEqual([]);
});

test('a page of the server replaces rows, but keeps recalls and transcripts', async () => {
  const voice = { finger_print: 'voice', msg_type: 3 };
  await messageDAO.insert(aMessage({ ...voice, seq_local: 1, ext: '{"duration":5}' }));
  await messageDAO.updateExt('voice', { voiceText: 'see you', voiceTextError: false });
  await messageDAO.insert(aMessage({ finger_print: 'recalled' }));
  await messageDAO.markRecalled('recalled');

  await messageDAO.batchInsert([
    aMessage({
      ...voice,
      msg_seq: '9007199254740993',
      ext: '{"duration":6}',
      local_status: MessageLocalStatus.COMPLETED,
    }),
    aMessage({ finger_print: 'recalled' }),
  ]);
  // It was sent once more, though the server had it.
  await messageDAO.batchInsert([aMessage({ ...voice, msg_seq: '1714528984000', seq_local: 1 })]);

  const row = await stored('voice');
  expect(row).toMatchObject({ msg_seq: '9007199254740993', seq_local: 0, local_status: 1 });
  expect(JSON.parse(row?.ext ?? '')).toEqual({
    duration: 6,
    voiceText: 'see you',
    voiceTextError: false,
  });
  expect(await stored('recalled')).toMatchObject({ is_recall: 1 });
});

test.each([
  ['encoded twice', { ext: JSON.stringify('{"duration":5}') }],
  ['behind the content', { msg_content: 'url__MSG_EXT__{"duration":5}' }],
])('a transcript leaves the length that is stored %s', async (_, form) => {
  const voice = aMessage({ msg_type: 3, ...form });
  await messageDAO.insert(voice);
  await messageDAO.updateExt(voice.finger_print, { voiceText: 'see you' });
  await messageDAO.batchInsert([{ ...voice, ext: null }]);
  const { ext } = (await stored(voice.finger_print)) ?? {};
  expect(JSON.parse(ext ?? '')).toEqual({ duration: 5, voiceText: 'see you' });
});

test('pages and windows are in order of time, then of storing; ids keep 19 digits', async () => {
  const times = ['10:00:00', '10:00:01', '10:00:01', '10:00:01', '10:00:02', '10:00:03'];
  for (const group_id of [null, GROUP]) {
    await messageDAO.batchInsert(
      times.map((time, index) =>
        aMessage({
          group_id,
          finger_print: `${group_id}:${index}`,
          send_time: `2024-05-01 ${time}`,
        }),
      ),
    );
  }
  const places = (rows: readonly MessageRow[]) =>
    names(rows)
      .map(name => name.split(':')[1])
      .join('');

  expect(places(await messageDAO.getMessagesByCombineId(CHAT, 1, 4))).toBe('5432');
  expect(places(await messageDAO.getMessagesByCombineId(CHAT, 2, 4))).toBe('10');
  expect(places(await messageDAO.getMessagesAroundFingerprint(CHAT, 'null:2', 2))).toBe('3210');
  expect(places(await messageDAO.getMessagesAroundFingerprint(CHAT, 'unknown', 2))).toBe('54');

  const group = await messageDAO.getMessagesAroundFingerprintByGroupId(GROUP, `${GROUP}:4`, 1);
  expect(places(group)).toBe('43');
  expect(group[0]?.group_id).toBe(GROUP);
  expect(
    names(await messageDAO.getMessagesByFingerprints(['null:3', 'unknown', 'null:1'])),
  ).toEqual(['null:3', 'null:1']);
});

test('the sequences of a conversation are the server’s, compared as numbers', async () => {
  expect(await messageDAO.getMaxSeqByCombineId(CHAT)).toBe('0');
  const ofServer = ['99', '100', '9223372036854775807'].map(msg_seq => aMessage({ msg_seq }));
  await messageDAO.batchInsert(ofServer);
  const failed = aMessage({ msg_seq: '1714528984000', seq_local: 1 });
  await messageDAO.insert(failed);
  await messageDAO.insert(aMessage({ msg_seq: '5', seq_local: 1 }));
  expect(await messageDAO.getMaxSeqByCombineId(CHAT)).toBe('9223372036854775807');
  expect(await messageDAO.getMinSeqByCombineId(CHAT)).toBe('99');

  await messageDAO.updateMessageSeq(failed.finger_print, '98');
  expect(await messageDAO.getMinSeqByCombineId(CHAT)).toBe('98');
});

describe('search', () => {
  const search = async (keyword: string, options = {}) =>
    names(await messageDAO.searchMessagesGlobal(keyword, { userId: ME, ...options })).join(' ');
  const at = (send_time: string) => `2024-05-${send_time}`;

  test('finds what the keyword says, newest first, and no recalled message', async () => {
    await messageDAO.batchInsert([
      aMessage({ finger_print: 'percent', msg_content: '50% of it', send_time: at('01 08:00:00') }),
      aMessage({ finger_print: 'people', msg_content: '500 People', send_time: at('02 08:00:00') }),
      aMessage({ finger_print: 'path', msg_content: 'c:\\a_b', send_time: at('03 08:00:00') }),
      aMessage({ finger_print: 'recalled', msg_content: '50% people', is_recall: 1 }),
    ]);
    const cases = { '50%': 'percent', PEOPLE: 'people', a_b: 'path', '\\': 'path', 'a-b': '' };
    for (const [keyword, found] of Object.entries(cases)) {
      expect({ keyword, found: await search(keyword) }).toEqual({ keyword, found });
      expect(names(await messageDAO.searchByKeyword(CHAT, keyword)).join(' ')).toBe(found);
    }
    expect(await search('')).toBe('path people percent');
    expect(await search('', { sort: 'time_asc', dateEnd: at('02') })).toBe('percent');
    expect(await search('', { dateStart: at('02') })).toBe('path people');
    expect(names(await messageDAO.searchByDateRange(CHAT, '2024-05'))).toEqual([
      'percent',
      'people',
      'path',
    ]);
    expect(await messageDAO.searchByDateRange(CHAT, '2024-05-1')).toEqual([]);
  });

  test('shows nobody what another account of this device wrote', async () => {
    await messageDAO.batchInsert([
      aMessage({ finger_print: 'mine' }),
      aMessage({ finger_print: 'theirs', combine_id: '9-110' }),
      aMessage({ finger_print: 'my group', group_id: GROUP }),
      aMessage({ finger_print: 'their group', group_id: '5' }),
    ]);
    const message = { content: '', msgType: 0, msgSeq: '1' };
    await sessionDAO.ensureSession({ userId: ME, groupId: GROUP, ...message });
    await sessionDAO.ensureSession({ userId: '110', groupId: '5', ...message });

    expect(await search('hello')).toBe('my group mine');
    // Of a group that was taken off the list before, a new phone has no conversation.
    await messageDAO.insert(aMessage({ finger_print: 'quiet group', group_id: '6' }));
    await groupDAO.upsertGroup({ id: '6' });
    expect(await search('hello', { scopeGroupId: '6' })).toBe('quiet group');
    expect(await search('hello', { sessionType: 'friend' })).toBe('mine');
    expect(await search('hello', { scopeGroupId: GROUP, scopeCombineId: CHAT })).toBe('my group');
    expect(await search('hello', { scopeGroupId: null, scopeCombineId: CHAT })).toBe('');
    expect(await search('hello', { scopeGroupId: '5' })).toBe('');
  });

  test('finds files by the name in content or extra, and orders them by size', async () => {
    const file = (finger_print: string, msg_content: string, ext: string | null = null) =>
      aMessage({ finger_print, msg_content, ext, msg_type: 7 });
    await messageDAO.batchInsert([
      file('small', '{"name":"plan.pdf","size":20}__MSG_EXT__{}'),
      file('bare', 'https://files.test/plan.pdf'),
      file('large', 'https://files.test/1', '{"fileName":"plan.doc","fileSize":100}'),
      file('other', '{"name":"notes.txt","size":5}'),
      file('nested', JSON.stringify({ url: '{"url":"u","name":"plan.md","size":9}' })),
      file('twice', '{"url":"u","name":""}', JSON.stringify('{"fileName":"plan.md","size":8}')),
      aMessage({ msg_content: 'the plan' }),
    ]);
    const found = await messageDAO.searchFilesGlobal('plan', { userId: ME, sort: 'size_desc' });
    expect(names(found)).toEqual(['large', 'small', 'nested', 'twice', 'bare']);
    expect(await messageDAO.searchFilesGlobal(' ', { userId: ME })).toHaveLength(6);
    expect(names(await messageDAO.searchByType(CHAT, [0]))).toHaveLength(1);

    const ofTypes = async (...docTypes: DocumentType[]) =>
      names(await messageDAO.searchFilesGlobal('', { userId: ME, docTypes }));
    expect(await ofTypes('pdf')).toEqual(['bare', 'small']);
    expect(await ofTypes('word', 'other')).toEqual(['twice', 'nested', 'other', 'large']);
  });

  test('finds what people read, and nothing of the form in which it is stored', async () => {
    const card = {
      header: { title: { i18n: { zh: '团建' } }, text_tag_list: ['报名中'], template: 'orange' },
      body: {
        elements: [{ label: '哪天', options: [{ text: '周六' }] }, { rows: [{ a: '班车' }] }],
      },
    };
    const inner = '{"messages":[{"senderName":"李娜","sendTime":1735,"content":"聚餐"}]}';
    const said = (finger_print: string, msg_content: string, msg_type = 0) =>
      aMessage({ finger_print, msg_content, msg_type });
    await messageDAO.batchInsert([
      said('picture', '{"url":"https://files.test/a_b.png"}', 2),
      said('file', '{"url":"https://files.test/1","name":"预算(1).xlsx"}', 7),
      said('record', '{"title":"聊天记录","messages":[{"content":"周五发版"}]}', 9),
      said('merged', JSON.stringify({ messages: [{ content: inner }] }), 9),
      said('card', JSON.stringify(card), 12),
      // As Python writes it.
      said('robot', '{"header":{"title":{"content":"\\u53d1\\u5e03"}}}', 12),
      said('paged card', '{"header":{"title":"年会"}}__MSG_EXT__{"cardId":"1"}', 12),
      said(
        'paged',
        `收到${emojiMarker('1f44c')}__MSG_EXT__{"quote":{"content":"预算44"},"thumbnailUrl":"https://a.cn"}`,
      ),
      said('picked', `他说\\${emojiMarker('2764_fe0f')}好 a_b`),
      said('heart', emojiMarker('2764_fe0f', true)),
      said('typed', '"引号" ❤️'),
      said('link', '见 HTTPS://a.cn/x'),
      said('product', '{"type":"product","name":"龙井","image":"url"}'),
      said('long', '长'.repeat(1000)),
    ]);
    const cases = {
      '"': 'typed',
      _: 'picked',
      '(': 'file',
      '❤️': 'typed heart picked',
      '❤️好': 'picked',
      emoji: '',
      url: '',
      发版: 'record',
      聚餐: 'merged',
      1735: '',
      团建: 'card',
      报名中: 'card',
      哪天: 'card',
      周六: 'card',
      班车: 'card',
      发布: 'robot',
      年会: 'paged card',
      预算: 'file',
      orange: '',
      龙井: 'product',
      收到: 'paged',
      44: '',
      ['长'.repeat(1000)]: 'long',
    };
    for (const [keyword, found] of Object.entries(cases)) {
      expect({ keyword, found: await search(keyword) }).toEqual({ keyword, found });
    }
    expect(await search('', { links: true })).toBe('link');
    expect(await search('', { links: true, msgTypes: [2] })).toBe('link picture');
  });
});

test('recalled messages are found among others, and rows are deleted by their ids', async () => {
  await messageDAO.batchInsert([
    aMessage({ finger_print: 'a', is_recall: 1 }),
    aMessage({ finger_print: 'b' }),
  ]);
  expect(await messageDAO.getRecalledFingerprints(['a', 'b', 'c'])).toEqual(new Set(['a']));
  await messageDAO.deleteByIds([(await stored('a'))?.id ?? '']);
  expect(names(await messageDAO.getMessagesByCombineId(CHAT))).toEqual(['b']);
});
