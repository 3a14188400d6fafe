import { parseMergeForward, parseProduct, readApprovalCard, readKeptText } from './cards';
import {
  buildMsgContent,
  decodeMsgContent,
  isVideoFile,
  parseFileContent,
  parseRenderSegments,
  readReceivedMessage,
  readStoredMessage,
  stripAllMarkers,
  withEmojiCharacters,
} from './content';
import { readMessageExtra } from './extra';
import { mapMsgTypeToType, mapTypeToMsgType } from './kinds';
import { formatSessionPreview, sanitizeServerSessionPreview } from './preview';
import { retellMessage, summarizeMessage } from './summary';

const json = JSON.stringify;

describe('kinds and numbers', () => {
  test('every kind survives the way through its number; the unknown is text', () => {
    for (const kind of 'text image voice video action location file merge_forward sticker markdown card'.split(
      ' ',
    )) {
      expect(mapMsgTypeToType(mapTypeToMsgType(kind))).toBe(kind);
    }
    expect([1, 8, 99, null, '2'].map(code => mapMsgTypeToType(code))).toEqual([
      'text',
      'text',
      'text',
      'text',
      'image',
    ]);
    expect(mapTypeToMsgType('constructor')).toBe(0);
  });

  test('number 6 is a card when the extra names one, also the one with number 0', () => {
    expect(mapMsgTypeToType(6, { customType: 0 })).toBe('custom');
    expect(mapMsgTypeToType(6, { latitude: 1, longitude: 2 })).toBe('location');
  });
});

describe('reading a message', () => {
  const behind = 'https://x/a.m4a__MSG_EXT__{"duration":5}';

  test('the ext wins over an extra behind the content', () => {
    const voice = { type: 'voice', content: 'https://x/a.m4a' };
    expect(readReceivedMessage({ msgType: 3, msgContent: behind })).toEqual({
      ...voice,
      extra: { duration: 5 },
    });
    expect(readReceivedMessage({ msgType: 3, msgContent: behind, ext: { duration: 7 } })).toEqual({
      ...voice,
      extra: { duration: 7 },
    });
    expect(readStoredMessage({ msg_type: 3, msg_content: behind, ext: 'null' })).toEqual({
      ...voice,
      extra: { duration: 5 },
    });
  });

  test('an ext that was encoded twice reads from a row, but is refused from the connection', () => {
    const ext = json(json({ customType: 7 }));
    expect(readStoredMessage({ msg_type: 6, msg_content: 'hi', ext }).type).toBe('custom');
    expect(readReceivedMessage({ msgType: 6, msgContent: 'hi', ext })).toBeNull();
    expect(readReceivedMessage({ msgType: 0, msgContent: { no: 'text' } })).toBeNull();
  });

  test('a recalled row is a notice', () => {
    expect(readStoredMessage({ msg_type: 2, msg_content: 'secret', is_recall: 1 })).toEqual({
      type: 'action',
      content: '撤回了一条消息',
    });
  });

  test('fields of a wrong type count as missing, long ids keep their digits', () => {
    const extra = readMessageExtra(
      '{"quote":7,"duration":"5","address":{},"isAi":1,"orgId":1234567890123456789,' +
        '"mentions":["a",{"userId":"a"},{"userId":7,"nickname":"七"},"",null]}',
    );
    expect(extra).toEqual({
      duration: 5,
      orgId: '1234567890123456789',
      mentions: [
        { userId: 'a', nickname: '' },
        { userId: '7', nickname: '七' },
      ],
    });
    expect(['[]', '"text"', 'no json', null, 7].map(readMessageExtra)).toEqual(
      Array(5).fill(undefined),
    );
  });

  test('only the first separator counts', () => {
    expect(decodeMsgContent('a__MSG_EXT__{}__MSG_EXT__{}')).toEqual({ content: 'a' });
  });
});

describe('media content', () => {
  const none = { name: '未知文件', size: 0 };

  test.each([
    ['', undefined, { url: '', ...none }],
    ['https://x/a', undefined, { url: 'https://x/a', ...none }],
    [
      'https://x/a__MSG_EXT__{"fileName":"a.txt","fileSize":"9"}',
      undefined,
      { url: 'https://x/a', name: 'a.txt', size: 9 },
    ],
    [
      json({ url: json({ url: 'https://x//b//c', name: 'in', size: 3 }), name: 'out' }),
      undefined,
      { url: 'https://x/b/c', name: 'out', size: 3 },
    ],
    [
      json({ url: 'https://x/v', name: '', size: 1 }),
      json({ fileName: 'v.mp4', size: 5, duration: 8, coverUrl: 'c' }),
      { url: 'https://x/v', name: 'v.mp4', size: 1, duration: 8, thumbnailUrl: 'c' },
    ],
    ['file:///data/a.jpg', undefined, { url: 'file:///data/a.jpg', ...none }],
    [json({ url: 'file:///data/a.jpg' }), undefined, { url: 'file:///data/a.jpg', ...none }],
    ['{"name":"x"}', undefined, { url: '{"name":"x"}', name: 'x', size: 0 }],
  ])('%s', (content, extra, expected) => {
    expect(parseFileContent(content, extra)).toEqual(expected);
  });

  test('what is written carries only the data that is known', () => {
    const extra = { fileName: 'v.mp4', fileSize: 9, duration: 0, mimeType: 'video/mp4' };
    const sent = (type: 'image' | 'video' | 'file' | 'voice') =>
      buildMsgContent({ type, content: 'u', extra });
    expect(sent('image')).toBe('{"url":"u"}');
    expect(sent('video')).toBe('{"url":"u","name":"v.mp4","size":9,"mimeType":"video/mp4"}');
    expect(sent('file')).toBe(sent('video'));
    expect(sent('voice')).toBe('u');
  });

  test('videos are known by type, else by name', () => {
    expect(isVideoFile('application/octet-stream', 'a.MOV')).toBe(true);
    expect(isVideoFile('image/png', 'a.png')).toBe(false);
  });
});

test('emoji markers', () => {
  const [smile, big] = ['\u200b[EMOJI:1f600]\u200b', '\u200b[BIGEMOJI:1f1e8_1f1f3]\u200b'];
  const odd = '\u200b[EMOJI:1F600]\u200b';
  expect(parseRenderSegments(`a${smile}${big}${odd}`)).toEqual([
    { type: 'text', text: 'a' },
    { type: 'emoji', codepoint: '1f600' },
    { type: 'bigemoji', codepoint: '1f1e8_1f1f3' },
    { type: 'text', text: odd },
  ]);
  expect(stripAllMarkers(smile + big)).toBe('');
  expect(withEmojiCharacters(`a${smile}${big}\u200b[EMOJI:ffffffff]\u200b`)).toBe('a😀🇨🇳');
});

test('a quoted message is summed up, unless its text says it', () => {
  const product = { type: 'text', content: '{"type":"product","name":"茶"}' } as const;
  expect(summarizeMessage(product)).toBe('[卡片消息]');
  expect(summarizeMessage({ type: 'merge_forward', content: '{}' })).toBe('[聊天记录]');
  expect(summarizeMessage({ type: 'markdown', content: '**好**' })).toBe('**好**');
  expect(retellMessage({ type: 'custom', content: '周会' })).toBe('周会');
});

test.each([
  ['周五发版', 'text'],
  [json({ messages: [{ role: 'user' }] }), 'text'],
  [json({ title: '聊天记录', messages: [{ senderName: '李娜', content: '好' }] }), 'merge_forward'],
  [json({ schema: '2.0', body: { elements: [] } }), 'card'],
])('%s, in a merged record as text, is of the kind %s', (content, type) => {
  expect(readKeptText(content)).toEqual({ type, content });
});

describe('preview', () => {
  const call = (result: string) => ({ customType: 5, callType: 'audio', result, duration: 65 });

  test.each([
    [0, json({ type: 'product', name: '茶具' }), undefined, '[卡片消息]'],
    [1, 'x', undefined, '[表情]'],
    [3, 'u', { duration: 4.9 }, '[语音]4s'],
    [3, 'u', { duration: -1 }, '[语音]'],
    [4, 'u', { duration: 3599 }, '[视频]59:59'],
    [4, 'u', { duration: 3600 }, '[视频]01:00:00'],
    [7, 'u', { fileName: 'a.txt' }, '[文件]a.txt'],
    [6, '北京路1号', { latitude: 1 }, '北京路1号'],
    [6, 'c', { customType: '5' }, 'c'],
    [6, 'c', json(call('completed')), '通话时长 01:05'],
    [6, 'c', call('cancelled'), '对方已取消'],
    [6, '', call('melted'), '[语音通话]'],
    [6, 'c', { customType: 7, companyName: {} }, '[客户邀请]'],
    [6, '小明', { customType: 11 }, '[个人名片]小明'],
    [12, json({ config: { summary: { content: '请假' } } }), undefined, '请假'],
    [12, json({ config: { summary: { content: ' ' } } }), undefined, '[卡片消息]'],
    [12, 'no json', undefined, '[卡片消息]'],
    [11, '**9:00** ~ **18:00** 箱子600*400 * 2', undefined, '9:00 ~ 18:00 箱子600*400 * 2'],
    [11, '`138****1234` 的 user_name', undefined, '138****1234 的 user_name'],
    [
      11,
      '# 标题\n> <font color="red">**重要**</font> [链接](https://x) ![图](u)\n\n\n\n- 一\n---\n1. 二',
      undefined,
      '标题\n重要 链接 图\n\n一\n\n二',
    ],
  ])('of number %i: %s', (msgType, content, extra, expected) => {
    expect(formatSessionPreview({ msgType, content, extra })).toBe(expected);
  });

  test('speaks to who called, and names the sender', () => {
    const cancelled = { msgType: 6, content: '', extra: call('cancelled'), isMine: true };
    expect(formatSessionPreview({ ...cancelled, senderDisplayName: '小明' })).toBe('小明: 已取消');
  });

  test('a hostile text takes no noticeable time', () => {
    const started = performance.now();
    for (const part of ['[', '![a', '[a](', '<font ', '</font ']) {
      formatSessionPreview({ msgType: 11, content: part.repeat(50_000) });
    }
    expect(performance.now() - started).toBeLessThan(1000);
  });

  test.each([
    [2, '{"url":"u"}__MSG_EXT__{}', '[图片]'],
    [9, '{"title":"聊天记录","messages":[', '[聊天消息]'],
    [10, 'https://x/sticker.png', '[贴图]'],
    [12, 'https://x/7 构建失败', 'https://x/7 构建失败'],
    [0, 'https://x/a_b', 'https://x/a_b'],
    [2, '已经好了', '已经好了'],
  ])('of number %i, when the server gives %s', (msgType, given, expected) => {
    expect(sanitizeServerSessionPreview(given, msgType)).toBe(expected);
  });
});

test('cards read completely from whatever the extra holds', () => {
  expect(readApprovalCard({ title: 5, status: '1', urls: [null], tenantId: 7 })).toEqual({
    title: '5',
    applicant: '',
    applyTime: '',
    approvalId: '',
    url: '',
    companyName: '',
    tenantId: '7',
    status: 1,
    urls: [{ terminal: '', url: '' }],
  });
  expect(parseProduct(' {"type":"product","name":"茶","price":"93.90"}')).toEqual({
    name: '茶',
    image: '',
    relateId: '',
    price: 93.9,
  });
  expect(parseProduct('{"type":"item"}')).toBeNull();
  expect(parseMergeForward('[1]')).toEqual({ title: '聊天记录', messages: [] });
});

test.each([
  ['newest first', [9, 7, 7], ['三', '二', '一']],
  ['without times', [], ['一', '二', '三']],
])('a record that was stored %s reads as it was said', (_, times, said) => {
  const messages = said.map((content, place) => ({ content, sendTime: times[place] }));
  const read = parseMergeForward(JSON.stringify({ messages })).messages;
  expect(read.map(({ content }) => content)).toEqual(['一', '二', '三']);
});
