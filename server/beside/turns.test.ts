import { randomBytes } from 'node:crypto';
import sharp from 'sharp';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { documentsOf } from '../cloud/documents';
import { objectsOf } from '../objects/objects';
import { openOffice, type TestOffice } from '../testing/office';
import { textTo } from '../testing/testPhone';
import { workFor } from './turns';

let office: TestOffice;
beforeAll(async () => {
  office = await openOffice();
});
afterAll(() => office.service.stop());

async function writeDocument(userId: string): Promise<string> {
  const named = { name: '长文', nodeType: 'DOCUMENT' };
  const { value } = await office.request(userId, '/cloud-doc/nodes/folder', named);
  const path = `/cloud-doc/nodes/${(value as { id: string }).id}/content`;
  const paragraph = { type: 'paragraph', content: [{ type: 'text', text: '明天上午十点开会。' }] };
  const contentJson = JSON.stringify({ type: 'doc', content: Array(5000).fill(paragraph) });
  await office.request(userId, path, { expectedRevision: '0', contentJson });
  return path;
}

/** What people ask for again and again, and what makes each costly. */
const WISHES: Record<string, (userId: string) => Promise<() => Promise<unknown>>> = {
  async 'a large document'(userId) {
    const path = await writeDocument(userId);
    return () => office.request(userId, path);
  },
  async 'a page of long messages'(userId) {
    const [first, second] = office.ids;
    const friendId = userId === first ? second : first;
    const phone = await office.phone(userId);
    for (let count = 0; count < 3; count += 1) {
      await phone.ask(TypeuEnum.SINGLE_CHAT, textTo({ friendId }, '字'.repeat(300_000)));
    }
    return async () => {
      // One phone's answers come in order anyhow.
      const another = await office.phone(userId);
      await another.fetch(TypeuEnum.SESSION_MESSAGE_PAGE, { friendId });
      await another.leave();
    };
  },
  async 'a text read aloud'(userId) {
    return async () =>
      fetch(`${office.service.httpUrl}/api/persona/any/voice/tts`, {
        method: 'POST',
        headers: { Authorization: `Bearer ${await office.token(userId)}` },
        body: '明天上午十点开会，请带上报告。',
      });
  },
  async 'a picture made smaller'(userId) {
    const raw = { width: 3000, height: 2000, channels: 3 } as const;
    const picture = await sharp(randomBytes(3000 * 2000 * 3), { raw })
      .jpeg()
      .toBuffer();
    const url = await workFor(userId, () =>
      objectsOf(office.service.context).put(picture, 'a.jpg'),
    );
    let width = 100;
    return () => fetch(`${url}?x-oss-process=image/resize,w_${width++}`);
  },
};

test.each(Object.entries(WISHES))(
  'who wants %s once need not wait for who wants it often',
  async (_, wish) => {
    const [eager, modest] = office.ids;
    const [often, once] = [await wish(eager), await wish(modest)];
    const many = (length: number) => Array.from({ length }, often);
    // All that has to be started or connected first is.
    await Promise.all([...many(10), once()]);

    let answered = 0;
    const all = many(20).map(answer =>
      answer.then(() => {
        answered += 1;
      }),
    );
    await Promise.race(all);
    await once();
    expect(answered).toBeLessThan(10);
    await Promise.all(all);
  },
);

test('what nobody waits for any more is not worked out', async () => {
  const [userId] = office.ids;
  const url = `${office.service.httpUrl}/api${await writeDocument(userId)}`;
  const headers = { Authorization: `Bearer ${await office.token(userId)}` };
  const read = jest.spyOn(documentsOf(office.service.context), 'textOf');
  const leaving = new AbortController();
  const { signal } = leaving;
  const all = Array.from({ length: 10 }, () => fetch(url, { headers, signal }));
  await Promise.race(all);
  leaving.abort();
  await Promise.allSettled(all);
  await fetch(url, { headers });
  expect(read.mock.calls.length).toBeLessThan(6);
});

test('whoever searches long documents goes on with all else meanwhile', async () => {
  const [userId] = office.ids;
  for (let count = 0; count < 20; count += 1) await writeDocument(userId);
  let isSearching = true;
  const search = office.request(userId, '/cloud-doc/search', { keyword: '预算' }).then(() => {
    isSearching = false;
  });
  let answered = 0;
  for (; isSearching; answered += 1) await office.request(userId, '/user/getUserDetail');
  expect(answered).toBeGreaterThan(5);
  await search;
});

test('whoever has shared a long document goes on while everybody opens it', async () => {
  const [userId] = office.ids;
  const [, nodeId] = /nodes\/(\d+)/.exec(await writeDocument(userId)) ?? [];
  const share = await office.request(userId, `/cloud-doc/nodes/${nodeId}/share`, { expireDays: 1 });
  const link = `${office.service.httpUrl}/share/${(share.value as { token: string }).token}`;
  // Each of them has a connection already.
  const many = (url: string) => Promise.all(Array.from({ length: 20 }, () => fetch(url)));
  await many(`${office.service.httpUrl}/settings.json`);
  let isOpening = true;
  const opened = many(link).then(pages => {
    isOpening = false;
    return pages;
  });
  let answered = 0;
  for (; isOpening; answered += 1) await office.request(userId, '/user/getUserDetail');
  expect(answered).toBeGreaterThan(5);
  expect((await opened).map(({ status }) => status)).toEqual(Array(20).fill(200));
});

test.each<[string, (place: number) => Promise<unknown>]>([
  ['phones', place => office.phone(office.ids[place % 4] ?? '')],
  [
    'requests of people who have not signed in',
    () => fetch(`${office.service.httpUrl}/api/auth/logout`, { method: 'POST', body: '{}' }),
  ],
])(
  'of many %s that come at once, none waits for those that came long after it',
  async (_, come) => {
    await Promise.all(office.ids.map(office.token));
    const answered: number[] = [];
    const all = Array.from({ length: 60 }, async (_, place) => {
      await come(place);
      answered.push(place);
    });
    await Promise.all(all);
    expect(Math.min(...answered.slice(-10))).toBeGreaterThan(30);
  },
);
