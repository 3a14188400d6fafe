import { setTimeout as wait } from 'node:timers/promises';
import { TypeuEnum } from '../../../src/im/connection/protocol';
import { openOffice, type TestOffice } from '../../testing/office';
import type { ImSettings } from '..';

const { MODIFY_GROUP, SESSION_READ_SYNC, SINGLE_CHAT } = TypeuEnum;

let office: TestOffice;
let zhang: string, li: string;
async function open(im?: Partial<ImSettings>) {
  office = await openOffice({ im });
  [zhang, li] = office.ids;
}
afterEach(() => office.service.stop());

test('of much that waits for a phone it gets the newest, in order, and nothing twice', async () => {
  await open();
  await (await office.phone(li)).leave();
  const tell = (name: string) => office.service.context.im.send([li], MODIFY_GROUP, { name });
  for (let count = 0; count < 1200; count += 1) tell(`${count}`);
  for (let count = 0; count < 300; count += 1) tell('again');
  const phone = await office.phone(li);
  await phone.next(({ fields }) => fields.name === 'again');
  const names = phone.packets.map(({ fields }) => fields.name);
  expect(names).toEqual(Array.from({ length: 499 }, (_, index) => `${701 + index}`));
});

test('long messages come as the phone confirms them, and it is told to fetch the rest', async () => {
  await open({ repeatAfter: 500 });
  const phone = await office.phone(li);
  phone.acknowledges = false;
  const post = (content: string) =>
    office.service.context.im.post({ from: zhang, to: { friendId: li }, content });
  for (let count = 0; count < 8; count += 1) post('长'.repeat(450_000));
  const received = () => new Set(phone.packets.flatMap(({ fp }) => fp ?? [])).size;
  while (received() < 5) await wait(20);
  await wait(600);
  expect(received()).toBe(5);

  phone.acknowledges = true;
  await phone.push(SESSION_READ_SYNC);
  post('短');
  await phone.next(({ fields }) => fields.msgContent === '短');
});

test('a phone that reads nothing is sent nothing again, and is gone after a while', async () => {
  await open({ repeatAfter: 40, silence: 400 });
  const { context, faults } = office.service;
  const phone = await office.phone(li);
  // biome-ignore lint/complexity/useLiteralKeys: no phone but this one stops reading
  phone['socket'].pause();
  let sent = 0;
  faults.onPacket((_, { direction }) => {
    if (direction === 'out') sent += 1;
    return undefined;
  });
  for (let count = 0; count < 60; count += 1) {
    context.im.post({ from: zhang, to: { friendId: li }, content: '长'.repeat(450_000) });
  }
  while (context.im.isOnline(li)) await wait(20);
  expect(sent).toBeLessThan(10);
});

test('who vanishes with a message unread is gone like anybody else', async () => {
  await open({ repeatAfter: 40, silence: 400 });
  const { im } = office.service.context;
  (await office.phone(li)).acknowledges = false;
  im.post({ from: zhang, to: { friendId: li }, content: '在吗' });
  while (im.isOnline(li)) await wait(20);
});

test('a phone whose old connection dies beside its new one misses nothing', async () => {
  await open();
  const connections = [await office.phone(li), await office.phone(li)];
  for (const connection of connections) connection.acknowledges = false;
  for (const content of ['一', '二']) {
    office.service.context.im.post({ from: zhang, to: { friendId: li }, content });
    for (const connection of connections) await connection.push(SINGLE_CHAT);
    await connections.pop()?.leave();
  }
  const phone = await office.phone(li);
  for (const text of ['一', '二']) {
    expect((await phone.push(SINGLE_CHAT)).fields.msgContent).toBe(text);
  }
});
