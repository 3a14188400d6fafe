/** The figures of the phone's database. Runs wherever the app does: in Node and in a page. */
import { findHits } from '../src/search/findHits';
import { messageDAO, sessionDAO, sqliteService, syncDAO } from '../src/storage';
import { SyncEngine } from '../src/storage/sync/syncEngine';
import type { SyncEvent, SyncPage } from '../src/storage/sync/syncEnvelope';
import { inTurn, type Measure, median, timeOf } from './measure';
import { FRIEND, insertPlainly, OWN, type StoredMessage, textsFrom } from './messages';

const HISTORY_PAGE = 30;
const SYNCHRONISED = 10_000;
const CONVERSATIONS = 500;
const [FEW, MANY] = [1000, 100_000];
const OTHER_FRIEND = '1000000000000000003';

/**
 * Starts and ends with a deleted database, so neither an earlier run nor this one leaves rows that
 * shift the figures. The measurements run one after another in the order of the list.
 */
export async function measureDatabase(): Promise<Measure[]> {
  await sqliteService.init();
  await sqliteService.deleteDatabase();
  await sqliteService.init();
  const measures = [
    await insertion('pages of history', 50, HISTORY_PAGE, messageDAO.batchInsert),
    await insertion('delta sync', 11, SYNCHRONISED, synchronise),
    ...(await reads()),
  ];
  await sqliteService.deleteDatabase();
  return measures;
}

/** What ten years of use leave: a search ends with its page, however many messages have the word. */
export async function measureLongHistory(): Promise<Measure> {
  const [year, decade] = [10_000, 1_000_000];
  await sqliteService.init();
  // Writes in portions of 10,000, so a million messages are never held in memory at once.
  const fill = async (messages: number) => {
    for (let filled = 0; filled < messages; filled += SYNCHRONISED) {
      await insertPlainly(textsFrom(FRIEND, OWN, SYNCHRONISED));
    }
  };
  const search = async () => {
    const times: number[] = [];
    while (times.length < 20) {
      times.push(await timeOf(() => messageDAO.searchMessagesGlobal('会议', { userId: OWN })));
    }
    return median(times);
  };
  await fill(year);
  const limit = await search();
  // Adds the missing 990,000 to the 10,000 already there. The small figure has to be taken first,
  // as both use the same database, so these two cannot take turns.
  await fill(decade - year);
  const value = await search();
  await sqliteService.deleteDatabase();
  return {
    what: 'first results of a common word among 1,000,000 messages, against 10,000',
    value,
    limit,
    unit: 'ms',
    atMost: 3,
  };
}

/** Against one plain insert of as many rows. */
async function insertion(
  what: string,
  rounds: number,
  rows: number,
  store: (messages: readonly StoredMessage[]) => Promise<void>,
): Promise<Measure> {
  // The messages are made before the clock starts. 10,000 rows in 500 ms are 20,000 per second.
  const perSecond = async (write: typeof store) => {
    const messages = textsFrom(FRIEND, OWN, rows);
    return (rows * 1000) / (await timeOf(() => write(messages)));
  };
  const rates = await inTurn(rounds, {
    value: () => perSecond(store),
    limit: () => perSecond(insertPlainly),
  });
  // Clears what all the rounds have stored, so that the next measurement starts without messages.
  await messageDAO.deleteAllMessages();
  return { what, ...rates, unit: 'rows per second', atLeast: 0.5 };
}

/** From a server that answers at once. A cursor is the number of events before it. */
function synchronise(messages: readonly StoredMessage[]): Promise<void> {
  const events = messages.map(eventOf);
  const requestPage = async (after: string, limit: number): Promise<SyncPage> => {
    // The last page may reach past the end: with 10,000 events, 9,900 before it and a limit of
    // 300, `next` is 10,200. `slice` then gives the 100 that are left and `hasMore` is false.
    const next = Number(after) + limit;
    return {
      events: events.slice(Number(after), next),
      nextSyncSeq: String(next),
      serverSyncSeq: String(events.length),
      hasMore: next < events.length,
      fullResyncRequired: false,
    };
  };
  // Handed over without its object, so it must not depend on `this`. The same goes for
  // `batchInsert` above.
  const { applyPage } = syncDAO;
  // The cursor is '0' for every run, so each batch is fetched from its first event.
  return new SyncEngine({ getCursor: async () => '0', requestPage, applyPage }).run();
}

/**
 * `id` stands after the spread so that the server's id replaces the one the message brings.
 */
const eventOf = (message: StoredMessage): SyncEvent => ({
  eventType: 'MESSAGE_UPSERT',
  entityKey: message.finger_print,
  payload: { ...message, id: message.server_id },
});

/** Nothing but a search may take longer the more messages there are. */
async function reads(): Promise<Measure[]> {
  // The friends' ids are counted up as BigInt because a plain number is exact only up to 2^53, too
  // little for ids of 19 digits such as `OTHER_FRIEND`.
  await sessionDAO.batchInsertOrUpdate(
    Array.from({ length: CONVERSATIONS }, (_, at) => ({
      id: String(at + 1),
      user_id: OWN,
      friend_id: String(BigInt(FRIEND) + BigInt(at)),
      content: '好的',
    })),
  );
  const startToList = async () => {
    const times: number[] = [];
    while (times.length < 20) {
      // Closing is left out of the time. Opening the database and reading the list are what a
      // start consists of here.
      await sqliteService.close();
      times.push(
        await timeOf(async () => {
          await sqliteService.init();
          await sessionDAO.getSessionsByUserId(OWN);
        }),
      );
    }
    return median(times);
  };
  const readChat = (friendId: string) => {
    // Worked out before the clock starts, so only the query is timed.
    const combineId = messageDAO.generateCombineId(OWN, friendId);
    return timeOf(() => messageDAO.getNewestMessages({ combineId }, 20));
  };

  // The start with few messages must be timed before the large chat is written. Afterwards both
  // chats lie in one database, so that reading them differs only in the length of the chat.
  await insertPlainly(textsFrom(OTHER_FRIEND, OWN, FEW));
  const startWithFew = await startToList();
  for (let filled = 0; filled < MANY; filled += SYNCHRONISED) {
    await insertPlainly(textsFrom(FRIEND, OWN, SYNCHRONISED));
  }
  const startWithMany = await startToList();
  const chat = await inTurn(200, {
    value: () => readChat(FRIEND),
    limit: () => readChat(OTHER_FRIEND),
  });
  const search = await inTurn(9, {
    value: () => timeOf(() => findHits({ keyword: '没有写过', category: 'all', filters: {} })),
    // A pattern that begins with % cannot use an ordinary index, so this query goes through the
    // rows until one matches. It shows what the database alone needs.
    limit: () =>
      timeOf(() =>
        sqliteService
          .getDatabase()
          .first("SELECT 1 FROM im_message_send WHERE msg_content LIKE '%没有写过%'"),
      ),
  });
  return [
    {
      what: 'start to the conversation list with 100,000 messages, against 1,000',
      value: startWithMany,
      limit: startWithFew,
      unit: 'ms',
      atMost: 1.5,
    },
    {
      what: 'first page of a chat of 100,000 messages, against 1,000',
      ...chat,
      unit: 'ms',
      atMost: 1.5,
    },
    {
      what: 'first results of a search of everything over 100,000 messages, against the bare query',
      ...search,
      unit: 'ms',
      atMost: 2,
    },
  ];
}
