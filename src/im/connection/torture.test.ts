/**
 * Three people write to each other for a minute while everything goes wrong that can. In the end
 * every phone and the service hold the same conversations. `TORTURE_SEED=7 npx jest torture`
 * repeats a run.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Service, startService } from '../../../server/service';
import { openOffice, type TestOffice } from '../../../server/testing/office';
import { TestPhone } from '../../../server/testing/testPhone';
import { startApp, type TestApp } from '../../../test/app';
import { seeded, speedUp } from '../../../test/simulation';
import { asFields, asList } from '../../core/read';
import { CommandType, TypeuEnum } from './protocol';
import type { ChatMessage } from './types';

const SEED = Number(process.env.TORTURE_SEED ?? 1);
const SPEED = 30;
const SECOND = 1000;
const PEOPLE = 3;
/** The phones' clocks are fast with odd seeds, slow with even ones. */
const clock = () => Date.now() + (SEED % 2 ? -20 : 20) * SECOND;

type Place = { friendId: string } | { groupId: string };

interface Person {
  id: string;
  reply: unknown;
  /** What was on the phone's disk: fingerprint and number of each message. */
  written: Map<string, number>;
  /** Undefined while it is not running. */
  app?: TestApp;
}

const folder = mkdtempSync(join(tmpdir(), 'torture-'));
const databaseFile = join(folder, 'service.db');
let office: TestOffice;
let service: Service;
let isServiceDown = false;
let isCalm = false;
let groupId: string;
let people: Person[];
let count = 0;

const wait = (milliseconds: number) => new Promise(resolve => setTimeout(resolve, milliseconds));
const chance = (probability: number) => Math.random() < probability;
const below = (limit: number) => Math.floor(Math.random() * limit);
const oneOf = <Item>(items: readonly Item[]) => items[below(items.length)] as Item;

beforeAll(async () => {
  if (!process.env.TORTURE_LOG) {
    for (const level of ['debug', 'warn', 'error'] as const) {
      jest.spyOn(console, level).mockImplementation();
    }
  }
  jest.spyOn(Math, 'random').mockImplementation(seeded(SEED));
  speedUp(SPEED);
  office = await openOffice({ databaseFile, clock });
  service = office.service;
  people = await Promise.all(
    office.ids.slice(0, PEOPLE).map(async (id, at) => ({
      id,
      reply: await signIn(at + 1),
      written: new Map(),
    })),
  );
  const founder = await office.phone(people[0]?.id ?? '', 3);
  const members = people.map(({ id }) => id);
  await founder.ask(TypeuEnum.CREATE_GROUP, { group: { groupName: '项目组', members } });
  await founder.leave();
  const groups = asList((await office.request(people[0]?.id ?? '', '/group/getMyGroupList')).value);
  groupId = String(asFields(groups[0]).id);
});

afterAll(async () => {
  await Promise.all(people.map(({ app }) => app?.kill()));
  await service.stop();
  rmSync(folder, { recursive: true });
});

test(`seed ${SEED}: nothing is lost, doubled or out of order`, async () => {
  misbehave();
  await Promise.all(people.map(start));
  const lives: Promise<void>[] = [];
  for (let second = 0; second < 60; second += 1) {
    if (second % 25 === 20) await restartService();
    for (const person of people) lives.push(live(person));
    await wait(SECOND);
  }
  isCalm = true;
  service.faults.clear();
  await Promise.all(lives);

  await settled();
  for (const person of people) await agree(person);
});

async function signIn(at: number): Promise<unknown> {
  const reply = await fetch(`${service.httpUrl}/api/auth/login`, {
    method: 'POST',
    body: JSON.stringify({ phone: `1380000000${at}`, password: 'demo1234' }),
  });
  return asFields(await reply.json()).value;
}

async function start(person: Person): Promise<void> {
  person.app = await startApp({
    databaseName: person.id,
    settings: service.settings,
    signIn: { userId: person.id, reply: person.reply },
    network: () => ({
      bytes: isCalm ? Number.POSITIVE_INFINITY : 300 + below(40_000),
      end: chance(0.1) ? 'silence' : 'break',
    }),
  });
}

function misbehave(): void {
  service.faults.split([1, 7, 100, 3, 1000]);
  service.faults.onPacket(({ type }, { direction }) => {
    if (type === CommandType.RECEIVED) return chance(0.1) ? 'drop' : undefined;
    if (type === CommandType.COMMON_DATA && direction === 'out' && chance(0.1)) return 'duplicate';
    return undefined;
  });
}

async function restartService(): Promise<void> {
  const { httpUrl, imPort } = service;
  isServiceDown = true;
  await service.stop();
  await wait(2 * SECOND);
  service = await startService({
    databaseFile,
    clock,
    imPort,
    httpPorts: [Number(new URL(httpUrl).port)],
  });
  isServiceDown = false;
  misbehave();
}

/** What a person does with the phone in one second, and what happens to it. */
async function live(person: Person): Promise<void> {
  const { app } = person;
  if (!app) return;
  const place = oneOf(placesOf(person));
  if (chance(0.8)) await write(person, app, place).catch(unlessKilled(person, app));
  if (chance(0.1)) await read(person, app, place).catch(unlessKilled(person, app));
  if (chance(0.05)) await recallOwn(person, app);
  if (chance(0.03) && !isServiceDown) service.context.im.forgetChanges(person.id);
  if (person.app !== app || !chance(0.1)) return;
  const pause = below(5) * SECOND;
  switch (below(3)) {
    case 0:
      person.app = undefined;
      await app.kill();
      await wait(pause);
      await start(person);
      break;
    case 1:
      app.setActivity('background');
      await wait(pause);
      app.setActivity('active');
      break;
    default:
      app.setReachable(false);
      await wait(pause);
      app.setReachable(true);
  }
}

const unlessKilled = (person: Person, app: TestApp) => (error: unknown) => {
  if (person.app === app) throw error;
};

const placesOf = (person: Person): Place[] => [
  { groupId },
  ...people.filter(({ id }) => id !== person.id).map(({ id }) => ({ friendId: id })),
];

/** As the chat room does it: the outbox first, so that no crash leaves a message that is never sent. */
async function write({ id: own, written }: Person, app: TestApp, place: Place): Promise<void> {
  const { messageDAO, sessionDAO, MessageLocalStatus } = app.storage;
  const isGroup = 'groupId' in place;
  const peer = isGroup ? place.groupId : place.friendId;
  const fp = crypto.randomUUID();
  const now = Date.now();
  count += 1;
  const number = count;
  const content = `${number}`;
  const message: ChatMessage = {
    id: fp,
    fp,
    type: 'text',
    content,
    senderId: own,
    receiverId: peer,
    conversationId: peer,
    timestamp: now,
    status: 'sending',
    isGroup,
  };
  app.coordinator
    .getGlobalTCPManager()
    .sendMessage(message)
    .then(
      () => messageDAO.updateLocalStatus(fp, MessageLocalStatus.COMPLETED),
      () => messageDAO.updateLocalStatus(fp, MessageLocalStatus.FAILED),
    )
    .catch(() => {});
  const combineId = isGroup ? null : messageDAO.generateCombineId(own, peer);
  await Promise.all([
    messageDAO.insert({
      msg_from: own,
      msg_to: peer,
      msg_seq: String(now),
      seq_local: 1,
      msg_type: 0,
      msg_content: content,
      finger_print: fp,
      group_id: isGroup ? peer : null,
      combine_id: combineId,
    }),
    sessionDAO.ensureSession({ userId: own, ...place, content, msgType: 0, msgSeq: String(now) }),
  ]);
  written.set(fp, number);
}

async function read({ id: own }: Person, app: TestApp, place: Place): Promise<void> {
  const { messageDAO, sessionDAO } = app.storage;
  const readMsgSeq = await ('groupId' in place
    ? messageDAO.getMaxSeqByGroupId(place.groupId)
    : messageDAO.getMaxSeqByCombineId(messageDAO.generateCombineId(own, place.friendId)));
  await sessionDAO.clearUnreadByConversation({ userId: own, ...place });
  await app.runtime.syncRuntime.enqueueSessionCommand(TypeuEnum.SESSION_READ_SYNC, {
    ...place,
    readMsgSeq,
  });
}

/** The newest one, when it has arrived. */
async function recallOwn({ written }: Person, app: TestApp): Promise<void> {
  const newest = [...written.keys()].at(-1);
  const manager = app.coordinator.getGlobalTCPManager();
  if (newest) await manager.recallMessage(newest).catch(() => {});
}

/** Everything that was written has left the phones. */
async function settled(): Promise<void> {
  const waiting = await Promise.all(people.map(({ app }) => app?.storage.messageOutboxDAO.count()));
  if (waiting.every(count => count === 0)) return;
  await wait(SECOND);
  await settled();
}

/** Gives a phone time to show what the service knows. */
async function agree(person: Person): Promise<void> {
  const { id, app, written: own } = person;
  if (!app) throw new Error('not running');
  const phone = await TestPhone.logIn(service.imPort, {
    userId: id,
    token: String(asFields(person.reply).accessToken),
    device: 3,
  });
  let [shown, known]: [Conversation[], Conversation[]] = [[], []];
  for (const end = Date.now() + 300 * SECOND; Date.now() < end; await wait(3 * SECOND)) {
    [shown, known] = [await onPhone(person, app), await onService(phone)];
    if (JSON.stringify(shown) === JSON.stringify(known)) break;
  }
  await phone.leave();
  expect(shown.map(summary)).toEqual(known.map(summary));
  expect(shown).toEqual(known);

  const arrived = new Set(known.flatMap(({ messages }) => messages.map(({ fp }) => fp)));
  expect([...own.keys()].filter(fp => !arrived.has(fp))).toEqual([]);
  for (const { messages } of known) {
    const numbers = messages.flatMap(({ fp }) => own.get(fp) ?? []);
    expect(numbers).toEqual([...numbers].sort((a, b) => a - b));
  }
}

interface Message {
  fp: string;
  content: string | null;
  isSent: boolean;
}

const summary = ({ messages, ...conversation }: Conversation) => conversation;

interface Conversation {
  with: string;
  unread: number;
  preview: unknown;
  messages: Message[];
}

async function onPhone({ id }: Person, { storage }: TestApp): Promise<Conversation[]> {
  const { messageDAO, sessionDAO } = storage;
  const conversations: Conversation[] = [];
  for (const session of await sessionDAO.getSessionsByUserId(id)) {
    const combineId = messageDAO.generateCombineId(id, session.friend_id ?? '');
    const rows = session.group_id
      ? await messageDAO.getMessagesByGroupId(session.group_id, 1, 1000)
      : await messageDAO.getMessagesByCombineId(combineId, 1, 1000);
    conversations.push({
      with: session.group_id ?? session.friend_id ?? '',
      unread: session.unread_num,
      preview: session.content,
      messages: rows.reverse().map(row => ({
        fp: row.finger_print,
        content: row.is_recall === 1 ? 'recalled' : row.msg_content,
        isSent: row.local_status === 1,
      })),
    });
  }
  return conversations;
}

async function onService(phone: TestPhone): Promise<Conversation[]> {
  const conversations: Conversation[] = [];
  const question = { pageNo: 1, pageSize: 100, msgSeq: '0' };
  const page = asFields((await phone.fetch(TypeuEnum.SESSION_PAGE, question)).value);
  for (const session of asList(page.data).map(asFields)) {
    const place = session.groupId
      ? { groupId: String(session.groupId) }
      : { friendId: String(session.friendId) };
    const question = { ...place, direction: 'LATEST', limit: 200 };
    const { value } = await phone.fetch(TypeuEnum.SESSION_MESSAGE_PAGE, question);
    conversations.push({
      with: Object.values(place)[0] ?? '',
      unread: Number(session.unreadNum),
      preview: session.content,
      messages: asList(asFields(value).data)
        .map(asFields)
        .map(message => ({
          fp: String(message.fingerPrint),
          content: message.isRecall === 1 ? 'recalled' : String(message.msgContent),
          isSent: true,
        })),
    });
  }
  return conversations;
}
