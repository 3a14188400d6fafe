/** One of the two phones of the migration's figures. Runs in a page. */
import { MigrationCoordinator } from '../src/migration/coordinator';
import type { MigrationResult } from '../src/migration/reports';
import { connectTcp } from '../src/platform/network/tcp';
import { listenTcp } from '../src/platform/network/tcpServer';
import { files } from '../src/platform/storage/files';
import {
  DownloadStatus,
  FileCacheType,
  fileCacheDAO,
  messageDAO,
  sessionDAO,
  sqliteService,
} from '../src/storage';
import { timeOf } from './measure';
import { FRIEND, insertPlainly, OWN, textsFrom } from './messages';

const FILE = { url: 'https://files.example/film', path: `${files.documentDirectory}/film` };
const SLICE = 1_000_000;

/**
 * Read when `identify` is called, not when it is handed over, so `signIn` has to come before
 * `offer` and `offerRaw`.
 */
let identity = { userId: '', token: '' };
const identify = async () => identity;

export function signIn(userId: string, token: string): void {
  identity = { userId, token };
}

export async function empty(): Promise<void> {
  await sqliteService.init();
  await sqliteService.deleteDatabase();
  await sqliteService.init();
}

/**
 * Starts from an empty database, so that holding something twice does not add up.
 */
async function addChat(): Promise<void> {
  await empty();
  await sessionDAO.batchInsertOrUpdate([{ id: '1', user_id: OWN, friend_id: FRIEND }]);
}

export async function holdFile(size: number): Promise<void> {
  await addChat();
  // The values wrap at 256, so the file is not all zeros: byte 9 is 279 and is stored as 23.
  await files.writeBytes(
    FILE.path,
    new Uint8Array(size).map((_, at) => at * 31),
  );
  await fileCacheDAO.insert({
    url: FILE.url,
    local_path: FILE.path,
    file_type: FileCacheType.FILE,
    download_status: DownloadStatus.COMPLETED,
  });
  // The message carries the same url and path as the cache entry above, which ties the file to the
  // chat.
  await messageDAO.batchInsert(
    textsFrom(FRIEND, OWN, 1).map(text => ({
      ...text,
      msg_type: 7,
      msg_content: JSON.stringify(FILE),
    })),
  );
}

/** Resolves to the milliseconds of the bulk insert. */
export async function holdMessages(count: number): Promise<number> {
  await addChat();
  // Built before the clock starts, so that only the insert is timed.
  const messages = textsFrom(FRIEND, OWN, count);
  return timeOf(() => insertPlainly(messages));
}

export async function offer(): Promise<string> {
  const ignore = () => {};
  // Errors are ignored on this side; `receive` rejects when the target reports one. The callback
  // may name `source`, as it runs after the constructor has returned.
  const source = new MigrationCoordinator(OWN, {
    onProgress: ignore,
    onHandshakeReceived: ignore,
    onError: ignore,
    onComplete: () => source.cancel(),
  });
  // Resolves as soon as there is a code to hand over. The transfer itself happens later, while the
  // target runs `receive`.
  return (await source.startAsSource(identify)).qrContent;
}

/** Timed from the confirmation on. */
export const receive = (code: string) =>
  new Promise<MigrationResult & { time: number }>((resolve, reject) => {
    let start = 0;
    const target = new MigrationCoordinator(OWN, {
      onProgress: () => {},
      onHandshakeReceived() {
        // Set before the confirmation, so that the handshake is left out and everything the
        // confirmation sets off is counted.
        start = performance.now();
        target.confirmImport(true);
      },
      onError: (_, message) => reject(new Error(message)),
      onComplete: result => resolve({ ...result, time: performance.now() - start }),
    });
    target.startAsTarget(code);
  });

/** Resolves to the port. */
export async function offerRaw(size: number): Promise<number> {
  const listener = await listenTcp(0, {
    identify,
    onError: () => {},
    onConnection(socket) {
      void (async () => {
        // Waiting after each slice keeps the whole file from piling up in the socket's buffer.
        // Whole slices are sent, so a size of 1,500,000 would become 2,000,000 bytes.
        for (let sent = 0; sent < size; sent += SLICE) {
          socket.write(new Uint8Array(SLICE));
          await socket.drained();
        }
        socket.end();
        // The listener serves one connection, so every round needs a new `offerRaw`.
        listener.close();
      })();
      return { onData() {}, onError() {}, onClose() {} };
    },
  });
  return listener.port;
}

export const receiveRaw = (port: number) =>
  timeOf(
    () =>
      new Promise<void>((onClose, onError) => {
        // The promise's own functions serve as handlers: it resolves when the connection closes,
        // which the sender brings about after its last slice. The bytes are dropped.
        const options = { host: '127.0.0.1', port, tls: false, tlsCheckValidity: false };
        connectTcp(options, { onConnect() {}, onData() {}, onError, onClose });
      }),
  );

let longestTask = 0;
let lastTick = performance.now();
// A busy page runs its timers late, so the gap between two ticks shows how long it was held. A
// task of 200 ms leaves a gap of at least 200, while an idle page still shows the few milliseconds
// of the interval.
setInterval(() => {
  longestTask = Math.max(longestTask, performance.now() - lastTick);
  lastTick = performance.now();
}, 4);

/** The longest time, since it was last asked, for which the page could do nothing else. */
export function longestHold(): number {
  const longest = longestTask;
  // `lastTick` is reset too, or the next gap would include time from before the question.
  [longestTask, lastTick] = [0, performance.now()];
  return longest;
}
