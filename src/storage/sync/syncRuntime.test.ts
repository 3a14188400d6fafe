import { Emitter } from '../../core/async/emitter';
import { syncEmitter } from '../../core/events';
import { messageDAO, sqliteService, syncDAO } from '..';
import type { SnapshotContinuation, SyncPage } from './syncEnvelope';
import { type SyncConnection, SyncRuntime } from './syncRuntime';

interface Request {
  after: string;
  continuation?: SnapshotContinuation;
  fp: string;
}

/** Answers each request with the next of its answers; without one it stays silent. */
class Connection
  extends Emitter<{
    syncDelta: [page: SyncPage, fp: string | undefined];
    syncDeltaError: [error: Error, fp: string | undefined];
    syncCommandAck: [operationId: string];
    stateChange: [state: string];
  }>
  implements SyncConnection
{
  readonly requests: Request[] = [];
  readonly commands: { typeu: number; payload: object; id: string }[] = [];
  readonly answers: (SyncPage | Error)[] = [];
  isReceiving = false;

  requestSyncDelta(
    after: string,
    _limit: number,
    continuation: SnapshotContinuation | undefined,
    fp: string,
  ): void {
    this.requests.push({ after, continuation, fp });
    const answer = this.answers.shift();
    if (answer instanceof Error) this.emit('syncDeltaError', answer, fp);
    else if (answer) this.emit('syncDelta', answer, fp);
  }

  sendSyncOutbox(typeu: number, payload: object, id: string): void {
    this.commands.push({ typeu, payload, id });
  }
}

const page = (nextSyncSeq: string, rest: Partial<SyncPage> = {}): SyncPage => ({
  events: [
    { eventType: 'MESSAGE_UPSERT', entityKey: `message ${nextSyncSeq}`, payload: { msgTo: '2' } },
  ],
  nextSyncSeq,
  serverSyncSeq: nextSyncSeq,
  hasMore: false,
  fullResyncRequired: false,
  ...rest,
});
const snapshotPart = (phase: string): Partial<SyncPage> => ({
  hasMore: true,
  fullResyncRequired: true,
  snapshotSyncSeq: '90',
  snapshotPhase: phase,
  snapshotAfterId: '0',
});

let connection: Connection;
let runtime: SyncRuntime;

beforeEach(async () => {
  await sqliteService.init();
  await syncDAO.resetCursor('10');
  connection = new Connection();
  runtime = new SyncRuntime();
  runtime.start(connection);
});
afterEach(async () => {
  jest.useRealTimers();
  runtime.stop();
  syncEmitter.clear();
  await sqliteService.deleteDatabase();
});

const isStored = async (sequence: string) =>
  (await messageDAO.getMessageByFingerprint(`message ${sequence}`)) !== null;
const asked = () => connection.requests.map(request => request.after);
const untilAsked = async (times = 1) => {
  while (connection.requests.length < times) await new Promise(setImmediate);
};

test('pages are asked for until the account has caught up, then screens read again', async () => {
  const changed = jest.fn();
  syncEmitter.on('messagesChanged', changed);
  connection.answers.push(
    page('20', { hasMore: true }),
    page('30', { serverSyncSeq: '40' }),
    page('0040', { serverSyncSeq: '40' }),
  );
  await runtime.run();
  expect(asked()).toEqual(['10', '20', '30']);
  expect(await syncDAO.getCursor()).toBe('0040');
  expect(await isStored('20')).toBe(true);
  expect(changed).toHaveBeenCalled();
});

test('a server that does not move on is not asked again', async () => {
  connection.answers.push(page('10', { hasMore: true }));
  await runtime.run();
  expect(asked()).toEqual(['10']);
});

test('a snapshot moves the cursor only when it is complete; the changes since follow', async () => {
  connection.answers.push(
    page('1', snapshotPart('SESSION')),
    page('2', snapshotPart('MESSAGE')),
    new Error('server restarts'),
  );
  await expect(runtime.run()).rejects.toThrow('server restarts');
  expect(await syncDAO.getCursor()).toBe('10');
  expect(await isStored('2')).toBe(true);
  expect(connection.requests).toMatchObject([
    { after: '10', continuation: undefined },
    { after: '10', continuation: { snapshotPhase: 'SESSION', snapshotChunkIndex: 0 } },
    { after: '10', continuation: { snapshotPhase: 'MESSAGE', snapshotSyncSeq: '90' } },
  ]);

  connection.answers.push(page('90', { fullResyncRequired: true }), page('91'));
  await runtime.run();
  expect(connection.requests.slice(3)).toMatchObject([
    { after: '10', continuation: undefined },
    { after: '90', continuation: undefined },
  ]);
  expect(await syncDAO.getCursor()).toBe('91');
});

test('a page that can not be stored stops the run, and those before it stay', async () => {
  const bad = { eventType: 'NEW', entityKey: '', payload: null };
  connection.answers.push(page('20', { hasMore: true }), page('30', { events: [bad] }));
  await expect(runtime.run()).rejects.toThrow('Unsupported sync event: NEW');
  expect(await syncDAO.getCursor()).toBe('20');
  expect(await isStored('20')).toBe(true);
});

test('calls during a run lead to one more pass', async () => {
  const first = runtime.run();
  await untilAsked();
  const others = [runtime.run(), runtime.run(), runtime.run()];
  await syncDAO.listOutbox(); // Each of them reads it first, and the database answers in order.
  connection.answers.push(page('21'), page('22'));
  connection.emit('syncDelta', page('20'), connection.requests[0]?.fp);
  await Promise.all([first, ...others]);
  expect(asked()).toEqual(['10', '20']);
});

test('only its own answer ends a request; a lost connection and silence do, too', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate'] });
  const silent = expect(runtime.run()).rejects.toThrow('sync page request timed out');
  await untilAsked();
  connection.emit('syncDelta', page('66'), 'another');
  connection.emit('syncDelta', page('67'), undefined);
  jest.advanceTimersByTime(15_000);
  await silent;
  connection.emit('syncDelta', page('68'), connection.requests[0]?.fp);

  const lost = expect(runtime.run()).rejects.toThrow('sync aborted: connection lost');
  await untilAsked(2);
  connection.emit('stateChange', 'reconnecting');
  await lost;
  expect(asked()).toEqual(['10', '10']);

  runtime.stop();
  await expect(runtime.run()).rejects.toThrow('sync runtime not started');
});

test('a page that is still coming in on a slow line is waited for', async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate'] });
  const run = runtime.run();
  await untilAsked();
  connection.isReceiving = true;
  jest.advanceTimersByTime(40_000);
  connection.emit('syncDelta', page('20'), connection.requests[0]?.fp);
  await run;
  expect(await isStored('20')).toBe(true);
});

test('a command is sent at every run until the server confirms it', async () => {
  await runtime.enqueueSessionCommand(35, { friendId: '2', readMsgSeq: '9007199254740993' });
  connection.answers.push(page('11'));
  await runtime.run();
  const [first, again] = connection.commands;
  expect(first).toMatchObject({ typeu: 35, payload: { readMsgSeq: '9007199254740993' } });
  expect(again).toEqual(first);

  // What became of it is asked for at once: an older page may have come meanwhile.
  connection.answers.push(page('13'), page('14'));
  connection.emit('syncCommandAck', first?.id ?? '');
  await untilAsked(2);
  await runtime.run();
  expect(connection.commands).toHaveLength(2);
});
