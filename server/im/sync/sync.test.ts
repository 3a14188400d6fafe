import { asFields, asList, asNumber, asText, type Fields } from '../../../src/core/read';
import { TypeuEnum } from '../../../src/im/connection/protocol';
import { openOffice, type TestOffice } from '../../testing/office';
import { type TestPhone, textTo } from '../../testing/testPhone';

const { SINGLE_CHAT, MESSAGE_RECALL, SYNC_DELTA_REQUEST, SYNC_DELTA_PAGE } = TypeuEnum;
const { SESSION_READ_SYNC, SESSION_PREF_SYNC, SESSION_DELETE_SYNC } = TypeuEnum;

/** What a phone holds, built from nothing but the events. */
class Replica {
  cursor = '0';
  pages = 0;
  messages = new Map<string, Fields>();
  conversations = new Map<string, Fields>();
  readonly seen = new Set<string>();
  private chunks: string[] = [];

  async catchUp(phone: TestPhone): Promise<void> {
    for (let continuation = {}, more = true; more; ) {
      const request = { afterSyncSeq: this.cursor, limit: 200, ...continuation };
      const { code, value } = await phone.fetch(SYNC_DELTA_REQUEST, request, SYNC_DELTA_PAGE);
      const { events, nextSyncSeq, hasMore, fullResyncRequired, ...rest } = asFields(value);
      expect(code).toBe(fullResyncRequired ? '000091' : '000000');
      for (const event of asList(events)) this.apply(asFields(event));
      this.pages += 1;
      more = hasMore === true;
      continuation = more && fullResyncRequired ? rest : {};
      if (!more || !fullResyncRequired) this.cursor = String(nextSyncSeq);
    }
  }

  private apply({ eventType, entityKey, payload }: Fields): void {
    const [name, key, record] = [String(eventType), String(entityKey), asFields(payload)];
    this.seen.add(name);
    if (name === 'FULL_RESET') this.messages.clear();
    else if (name === 'SNAPSHOT_CHUNK') this.addChunk(record);
    else if (name === 'MESSAGE_UPSERT') this.messages.set(key, record);
    else if (name === 'MESSAGE_RECALL')
      this.messages.set(key, { ...this.messages.get(key), isRecall: 1 });
    else if (name === 'SESSION_DELETE') this.conversations.set(key, { ...record, status: 0 });
    else this.conversations.set(key, record);
  }

  private addChunk({ entityType, entityKey, chunkIndex, chunkCount, data }: Fields): void {
    if (chunkIndex === 0) this.chunks = [];
    expect(chunkIndex).toBe(this.chunks.length);
    this.chunks.push(String(data));
    if (this.chunks.length < (asNumber(chunkCount) ?? 0)) return;
    const payload = JSON.parse(this.chunks.join('').replace(/:(\d{16,})/g, ':"$1"'));
    this.apply({ eventType: `${asText(entityType)}_UPSERT`, entityKey, payload });
  }

  /** A text that was taken back stays on the phone as a line; what it said does not matter. */
  get shown() {
    const messages = [...this.messages.values()].map(({ fingerPrint, msgContent, isRecall }) =>
      isRecall ? `${fingerPrint} recalled` : `${fingerPrint} ${msgContent}`,
    );
    const conversations = [...this.conversations.values()].map(conversation => {
      const { friendId, content, unreadNum, readMsgSeq, top, mute, status } = conversation;
      return { friendId, content, unreadNum, readMsgSeq, top, mute, status };
    });
    return { messages: messages.sort(), conversations };
  }
}

let office: TestOffice;
afterEach(() => office.service.stop());

test('phones that follow, join late or stayed away too long end up with the same', async () => {
  office = await openOffice({ im: { pageSize: 3, chunkSize: 300 } });
  const [zhang, li, wang] = office.ids;
  const [phone, friend] = [await office.phone(li), await office.phone(zhang)];
  const say = (text: string, fp?: string) =>
    friend.ask(SINGLE_CHAT, textTo({ friendId: li }, text), fp);

  const [following, away, late] = [new Replica(), new Replica(), new Replica()];
  await say('你好', 'first');
  await following.catchUp(phone);
  await away.catchUp(phone);
  await say(`很长的${'😀消息"\\'.repeat(300)}`, 'long');
  await say('说错了', 'wrong');
  await following.catchUp(phone);
  await friend.ask(MESSAGE_RECALL, { fp: 'wrong' });
  await say('最后一句');
  const readMsgSeq = String(following.messages.get('first')?.msgSeq);
  await phone.ask(SESSION_READ_SYNC, { friendId: zhang, readMsgSeq });
  await phone.ask(SESSION_PREF_SYNC, { friendId: zhang, top: 1 });
  await phone.ask(SINGLE_CHAT, textTo({ friendId: wang }, '在吗'));
  await phone.ask(SESSION_DELETE_SYNC, { friendId: wang });

  await following.catchUp(phone);
  const { pages } = following;
  await following.catchUp(phone);
  expect(following.pages).toBe(pages + 1);
  office.service.context.im.forgetChanges(li);
  await away.catchUp(phone);
  await late.catchUp(phone);

  expect(following.shown.messages).toHaveLength(5);
  expect(following.shown.conversations).toEqual([
    expect.objectContaining({ friendId: zhang, unreadNum: 3, readMsgSeq, top: 1, status: 1 }),
    expect.objectContaining({ friendId: wang, content: '在吗', status: 0 }),
  ]);
  expect(away.shown).toEqual(following.shown);
  expect(late.shown).toEqual(following.shown);
  expect([...following.seen, ...away.seen].sort()).toEqual(
    expect.arrayContaining(['FULL_RESET', 'MESSAGE_RECALL', 'SESSION_DELETE', 'SNAPSHOT_CHUNK']),
  );
  // Only who holds outdated messages is told to forget them.
  expect([following, away, late].map(({ seen }) => seen.has('FULL_RESET'))).toEqual([
    false,
    true,
    false,
  ]);
});
