import { oneAtATime } from '../../core/async/oneAtATime';
import type { TcpHandlers } from '../../platform/network/tcp.types';
import { TCPConnectionManager } from './connection';
import { type Outbox, systemClock } from './dependencies';
import { MessageRejectedError } from './errors';
import { CommandType, type ProtocolPacket, ServerCommandType, TypeuEnum } from './protocol';
import type { ChatMessage } from './types';
import { encodePacket, packetDecoder } from './wire';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());
beforeEach(() => {
  for (const level of ['debug', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
});
afterEach(() => jest.restoreAllMocks());

/** The server's end of one connection. */
class Line {
  readonly received: ProtocolPacket[] = [];
  isDestroyed = false;
  private readonly decoder = packetDecoder(packet => this.received.push(packet));

  constructor(readonly handlers: TcpHandlers) {}

  write(bytes: Uint8Array) {
    this.decoder.feed(bytes);
  }
  destroy() {
    this.isDestroyed = true;
  }
  push(packet: ProtocolPacket) {
    this.handlers.onData(encodePacket(packet));
  }
  acknowledge(fp: string | undefined, from = '0') {
    this.push({ type: CommandType.RECEIVED, fp, from });
  }
  /** The data packets so far, by fingerprint. */
  sent() {
    return this.received.filter(({ type }) => type === CommandType.COMMON_DATA).map(({ fp }) => fp);
  }
}

class MemoryOutbox implements Outbox {
  readonly rows = new Map<string, ProtocolPacket>();

  async enqueue(protocol: ProtocolPacket) {
    this.rows.set(protocol.fp ?? '', protocol);
  }
  async listOrdered() {
    return [...this.rows].map(([fingerPrint, protocol]) => ({ fingerPrint, protocol }));
  }
  async markAttempt() {}
  async delete(fingerPrint: string) {
    this.rows.delete(fingerPrint);
  }
}

/** Each turn at the disk takes a second. */
function slowDown(outbox: MemoryOutbox): void {
  const inOrder = oneAtATime();
  const slowly = <Result>(work: () => Promise<Result>) =>
    inOrder(() => new Promise(resolve => setTimeout(resolve, 1000)).then(work));
  const { enqueue, listOrdered } = MemoryOutbox.prototype;
  outbox.enqueue = packet => slowly(() => enqueue.call(outbox, packet));
  outbox.listOrdered = () => slowly(() => listOrdered.call(outbox));
}

function start() {
  const outbox = new MemoryOutbox();
  const lines: Line[] = [];
  let ids = 0;
  const manager = new TCPConnectionManager(
    { host: 'im.example', port: 8901 },
    {
      connectTcp: (_, handlers) => {
        const line = new Line(handlers);
        lines.push(line);
        return line;
      },
      clock: systemClock,
      random: () => 0.5,
      uuid: () => `id-${++ids}`,
      outbox,
      os: 'android',
      ownIds: () => ['1'],
    },
  );
  const line = () => lines.at(-1) as Line;
  const states: string[] = [];
  manager.on('stateChange', state => states.push(state));

  async function connect() {
    const connected = manager.connect();
    line().handlers.onConnect();
    await connected;
  }
  /** On the current connection, or on a new one. */
  async function logIn(code = 0) {
    if (!manager.isConnected()) await connect();
    const loggedIn = manager.login('1', 'token');
    line().push({ type: ServerCommandType.LOGIN_ACK, dataContent: JSON.stringify({ code }) });
    await loggedIn;
    await settled();
  }
  return { manager, lines, line, states, outbox, connect, logIn };
}

const settled = () => jest.advanceTimersByTimeAsync(0);
const pass = (milliseconds: number) => jest.advanceTimersByTimeAsync(milliseconds);

/** What a promise came to, without waiting for it. */
function outcome(promise: Promise<void>) {
  const result: { is: unknown } = { is: 'pending' };
  promise.then(
    () => {
      result.is = 'done';
    },
    error => {
      result.is = error instanceof Error ? error.message : error;
    },
  );
  return result;
}

const aMessage = (over: Partial<ChatMessage> = {}): ChatMessage => ({
  id: 'm1',
  fp: 'm1',
  type: 'text',
  content: 'hi',
  senderId: '1',
  receiverId: '2',
  conversationId: '2',
  timestamp: 0,
  status: 'sending',
  isGroup: false,
  ...over,
});

describe('connecting', () => {
  test('callers share one socket', async () => {
    const { manager, lines, line, states } = start();
    const both = Promise.all([manager.connect(), manager.connect()]);
    line().handlers.onConnect();
    await both;
    await manager.connect();
    expect(lines).toHaveLength(1);
    expect(states).toEqual(['connecting', 'connected']);
  });

  test('a network that swallows packets does not end reconnection', async () => {
    const { manager, lines, states } = start();
    const first = outcome(manager.connect());
    await pass(10_000);
    expect(first.is).toBe('Connection timeout');
    expect(lines[0]?.isDestroyed).toBe(true);
    await pass(500);
    expect(lines).toHaveLength(2);
    lines[0]?.handlers.onConnect();
    expect(states.at(-1)).toBe('connecting');
  });

  test('attempts back off, and end', async () => {
    const { manager, lines, line } = start();
    let failed = 0;
    manager.on('reconnectFailed', () => {
      failed += 1;
    });
    manager.connect().catch(() => {});
    const delays: number[] = [];
    while (failed === 0) {
      const since = Date.now();
      const count = lines.length;
      // Phones report an error without a close.
      line().handlers.onError(new Error('ECONNREFUSED'));
      while (failed === 0 && lines.length === count) await pass(500);
      if (failed === 0) delays.push(Date.now() - since);
    }
    expect(delays).toEqual([500, 1000, 2000, 4000, 8000, 16000, 30000, 30000, 30000, 30000]);
    expect(manager.getState()).toBe('disconnected');
  });

  test('a socket that was replaced can no longer act', async () => {
    const { manager, lines, line, logIn } = start();
    await logIn();
    const [old] = lines;
    manager.forceReconnect();
    await pass(500);
    await logIn();
    old?.handlers.onError(new Error('late'));
    old?.handlers.onClose();
    old?.push({ type: ServerCommandType.KICKOUT });
    expect(manager.isLoggedIn).toBe(true);
    expect(line().isDestroyed).toBe(false);
  });

  test('half a packet of an ended connection leaves nothing behind', async () => {
    const { manager, lines, connect, logIn } = start();
    await connect();
    lines[0]?.handlers.onData(encodePacket({ type: ServerCommandType.KICKOUT }).slice(0, 9));
    lines[0]?.handlers.onClose();
    await pass(500);
    await logIn();
    expect(manager.isLoggedIn).toBe(true);
  });

  test('a kick-out is told, and nothing reconnects', async () => {
    const { manager, lines, line, logIn } = start();
    await logIn();
    const reasons: string[] = [];
    manager.on('kickedOut', reason => reasons.push(reason));
    line().push({ type: ServerCommandType.KICKOUT, dataContent: '在别处登录' });
    await pass(100_000);
    expect(reasons).toEqual(['在别处登录']);
    expect(manager.getState()).toBe('disconnected');
    expect(lines).toHaveLength(1);
  });
});

describe('login', () => {
  test('a refused login leaves the connection open and silent', async () => {
    const { manager, line, logIn } = start();
    manager.syncSessions();
    await expect(logIn(1)).rejects.toThrow('Login failed with code: 1');
    await pass(60_000);
    expect(manager.isConnected()).toBe(true);
    expect(line().received).toHaveLength(1);
  });

  test('a server that does not answer is tried on a new connection', async () => {
    const { manager, lines, connect } = start();
    await connect();
    const login = outcome(manager.login('1', 'token'));
    await pass(10_500);
    expect(login.is).toBe('Login timeout');
    expect(lines).toHaveLength(2);
  });

  test('commands wait for it', async () => {
    const { manager, line, connect, logIn } = start();
    await expect(manager.quitGroup(7)).rejects.toThrow('TCP not connected: cannot send command');
    await connect();
    const waiting = outcome(manager.waitUntilLoggedIn());
    line().handlers.onClose();
    await settled();
    expect(waiting.is).toBe('TCP connection lost: cannot send command');
    await connect();
    const late = outcome(manager.waitUntilLoggedIn());
    await logIn();
    expect(late.is).toBe('done');
  });

  test('a silent connection is dropped at the third missed heartbeat', async () => {
    const { manager, line, logIn } = start();
    await logIn();
    await pass(60_000);
    line().push({ type: ServerCommandType.HEARTBEAT_ACK });
    await pass(74_999);
    expect(manager.isLoggedIn).toBe(true);
    await pass(1);
    expect(manager.isLoggedIn).toBe(false);
    expect(line().received.at(-1)).toEqual({ type: CommandType.HEARTBEAT });
  });

  test('a long packet on a slow line holds the connection up only while it moves', async () => {
    const { manager, line, logIn } = start();
    await logIn();
    const packet = encodePacket({ type: CommandType.COMMON_DATA, dataContent: 'long' });
    for (let at = 0; at < 20; at += 1) {
      line().handlers.onData(packet.subarray(at, at + 1));
      await pass(10_000);
    }
    expect([manager.isLoggedIn, manager.isReceiving]).toEqual([true, true]);
    await pass(45_000);
    expect([manager.isLoggedIn, manager.isReceiving]).toEqual([false, false]);
  });
});

describe('chat messages', () => {
  test('a group message needs the server, a one-to-one message its sequence', async () => {
    const { manager, line, outbox, logIn } = start();
    await logIn();
    const accepted: unknown[] = [];
    manager.on('messageAck', ack => accepted.push(ack));
    const group = outcome(manager.sendMessage(aMessage({ fp: 'g', isGroup: true })));
    const single = outcome(manager.sendMessage(aMessage({ fp: 's' })));
    await settled();
    line().acknowledge('g');
    line().acknowledge('s');
    await settled();
    expect([group.is, single.is]).toEqual(['done', 'pending']);
    line().acknowledge('s', '9007199254740993001');
    await settled();
    expect(single.is).toBe('done');
    expect(accepted).toEqual([{ fp: 's', msgSeq: '9007199254740993001' }]);
    expect(outbox.rows.size).toBe(0);
  });

  test('without an answer it is repeated, fails, and goes out again after the next login', async () => {
    const { manager, line, outbox, logIn } = start();
    await logIn();
    const heartbeats = setInterval(() => line().push({ type: ServerCommandType.HEARTBEAT_ACK }), 9);
    const send = outcome(manager.sendMessage(aMessage()));
    const times: number[] = [];
    for (let second = 0; second < 70; second += 1) {
      await pass(second === 0 ? 0 : 1000);
      if (line().sent().length > times.length) times.push(second);
    }
    expect(times).toEqual([0, 10, 20, 40]);
    expect(send.is).toBe('pending');
    await pass(1000);
    clearInterval(heartbeats);
    expect(send.is).toBe('Message send timeout after max retries');
    expect(outbox.rows.size).toBe(1);
    expect(manager.isUnwritten('m1')).toBe(false);
    manager.forceReconnect();
    await logIn();
    expect(line().sent()).toEqual(['m1']);
  });

  test('what was written offline goes out in order, also when written in the same millisecond', async () => {
    const { manager, line, logIn } = start();
    const order = ['z', 'a', 'k', 'b'];
    const sends = order.map(fp => outcome(manager.sendMessage(aMessage({ fp }))));
    await pass(100_000);
    expect(sends.map(({ is }) => is)).toEqual(Array(4).fill('pending'));
    await logIn();
    expect(line().sent()).toEqual(order);
  });

  test('a lost connection keeps it pending', async () => {
    const { manager, line, logIn } = start();
    await logIn();
    const send = outcome(manager.sendMessage(aMessage()));
    await settled();
    line().handlers.onClose();
    await pass(60_000);
    await logIn();
    expect(line().sent()).toEqual(['m1']);
    line().acknowledge('m1', '5');
    await settled();
    expect(send.is).toBe('done');
  });

  test.each([
    ['in words', { errorMsg: '对方拒收', fp: 'm1' }, '对方拒收'],
    ['without words for a person', { errorMsg: '{"fp":"m1","typeu":1}' }, ''],
  ])('a refusal %s is final', async (_, answer, reason) => {
    const { manager, line, outbox, logIn } = start();
    await logIn();
    const send = manager.sendMessage(aMessage());
    const refused = expect(send).rejects.toEqual(new MessageRejectedError(reason));
    await settled();
    const refusal = { errorCode: 7, ...answer };
    line().push({ type: ServerCommandType.ERROR, dataContent: JSON.stringify(refusal) });
    await refused;
    expect(outbox.rows.size).toBe(0);
  });

  test('a group may still refuse what its server has received', async () => {
    const { manager, line, logIn } = start();
    await logIn();
    const failed: string[] = [];
    manager.on('messageFailed', fp => failed.push(fp));
    // It would be reported as a fault of the app.
    manager.on('error', ({ message }) => failed.push(message));
    const received = manager.sendMessage(aMessage({ isGroup: true }));
    await settled();
    line().acknowledge('m1');
    await received;
    const refusal = { errorCode: 403, errorMsg: '你已被禁言', fp: 'm1' };
    line().push({ type: ServerCommandType.ERROR, dataContent: JSON.stringify(refusal) });
    expect(failed).toEqual(['m1']);
  });

  test('one that is too large for a packet does not hold up the others', async () => {
    const { manager, line, logIn } = start();
    const content = 'x'.repeat(17 * 1024 * 1024);
    const large = outcome(manager.sendMessage(aMessage({ fp: 'large', content })));
    const small = outcome(manager.sendMessage(aMessage({ fp: 'small' })));
    await logIn();
    expect([large.is, small.is]).toEqual(['消息内容过长', 'pending']);
    expect(line().sent()).toEqual(['small']);
  });

  test('a discarded message never leaves, whether it is stored yet or not', async () => {
    const { manager, line, outbox, logIn } = start();
    const stored = outcome(manager.sendMessage(aMessage({ fp: 'stored' })));
    await settled();
    const storing = outcome(manager.sendMessage(aMessage({ fp: 'storing' })));
    await Promise.all([manager.discardOutgoing('stored'), manager.discardOutgoing('storing')]);
    await logIn();
    expect([stored.is, storing.is]).toEqual(['Message discarded', 'Message discarded']);
    expect(line().sent()).toEqual([]);
    expect(outbox.rows.size).toBe(0);
  });

  test('what another account left behind is dropped', async () => {
    const { line, outbox, logIn } = start();
    await outbox.enqueue({ type: CommandType.COMMON_DATA, fp: 'theirs', from: '2-4' });
    await outbox.enqueue({ type: CommandType.COMMON_DATA, fp: 'own', from: '1' });
    await outbox.enqueue({ type: CommandType.COMMON_DATA, fp: 'unsigned' });
    await logIn();
    expect(line().sent()).toEqual(['own', 'unsigned']);
    expect(line().received.at(-1)?.from).toBe('1-4');
    expect([...outbox.rows.keys()]).toEqual(['own', 'unsigned']);
  });
});

describe('commands and requests', () => {
  test('a command survives a short loss of the connection, not a long one', async () => {
    const { manager, line, logIn } = start();
    await logIn();
    const short = outcome(manager.setAdmin(7, '2'));
    await settled();
    line().handlers.onClose();
    await logIn();
    await pass(10_000);
    const [fp] = line().sent();
    line().acknowledge(fp);
    await settled();
    expect(short.is).toBe('done');

    const long = outcome(manager.setAdmin(7, '2'));
    await settled();
    manager.disconnect();
    await pass(10_000);
    expect(long.is).toBe('TCP connection lost');
    await logIn();
    expect(line().sent()).toEqual([]);

    const refused = outcome(manager.setAdmin(7, '2'));
    await settled();
    for (let second = 0; second <= 10; second += 1) {
      line().handlers.onClose();
      await pass(1000);
    }
    expect(refused.is).toBe('TCP connection lost');
  });

  test('what was carried out on a line that fell silent is answered on the next', async () => {
    const { manager, lines, line, logIn } = start();
    await logIn();
    const founded = outcome(manager.createGroup({ groupName: '项目组' }));
    await settled();
    while (lines.length === 1) await pass(1000);
    expect(founded.is).toBe('pending');
    await logIn();
    const [fp] = lines[0]?.sent() ?? [];
    expect(line().sent()).toEqual([fp]);
    line().acknowledge(fp);
    await settled();
    expect(founded.is).toBe('done');
  });

  test('a call that has ended rings nobody on the next line', async () => {
    const { manager, line, logIn } = start();
    await logIn();
    const calls = ['ended', 'waiting'].map(callId =>
      outcome(manager.sendCallInvite('2', { callId })),
    );
    await settled();
    await manager.sendCallCancel('2', { callId: 'ended' });
    manager.forceReconnect();
    await logIn();
    await pass(10_000);
    const invitations = line().received.filter(({ typeu }) => typeu === TypeuEnum.CALL_INVITE);
    const rung = new Set(invitations.map(({ dataContent }) => dataContent));
    expect([...rung]).toEqual(['{"callId":"waiting"}']);
    expect(calls.map(({ is }) => is)).toEqual(['TCP connection lost', 'pending']);
  });

  test.each([
    ['long after the login', true],
    ['while the outbox is read at the login', false],
  ])('on a slow disk nothing overtakes, %s', async (_, isFlushed) => {
    const { manager, line, outbox, logIn } = start();
    slowDown(outbox);
    await logIn();
    if (isFlushed) await pass(1000);

    outcome(manager.sendMessage(aMessage()));
    outcome(manager.sendCallInvite('2', {}));
    await settled();
    outcome(manager.sendCallCancel('2', {}));
    const written = () => line().received.flatMap(({ typeu }) => typeu ?? []);
    // One turn at the disk is all that a message waits for.
    await pass(isFlushed ? 1000 : 2000);
    expect(written()).toEqual([TypeuEnum.SINGLE_CHAT, TypeuEnum.CALL_INVITE]);
    await pass(1000);
    expect(written().slice(2)).toEqual([TypeuEnum.CALL_CANCEL]);
  });

  test.each([
    ['before the login', false],
    ['on a connection that is replaced meanwhile', true],
  ])('what is said %s keeps its order', async (_, isReplaced) => {
    const { manager, line, outbox, connect, logIn } = start();
    slowDown(outbox);
    await (isReplaced ? logIn() : connect());
    await pass(1000);
    outcome(manager.sendMessage(aMessage()));
    await pass(isReplaced ? 0 : 1000);
    outcome(manager.sendCallInvite('2', {}));
    outcome(manager.sendCallCancel('2', {}));
    await settled();

    // The second loss comes while the outbox is being read.
    for (const moment of isReplaced ? [0, 1500] : []) {
      await pass(moment);
      manager.disconnect();
      await logIn();
    }
    await logIn();
    await pass(5000);
    expect(line().received.flatMap(({ typeu }) => typeu ?? [])).toEqual([
      TypeuEnum.SINGLE_CHAT,
      TypeuEnum.CALL_INVITE,
      TypeuEnum.CALL_CANCEL,
    ]);
  });

  test('requests wait for the login; stored commands of others do not', async () => {
    const { manager, line, logIn } = start();
    manager.syncMessages('BEFORE', '', 30, '77', 1);
    manager.sendSyncOutbox(TypeuEnum.SESSION_READ_SYNC, {}, 'operation');
    await logIn();
    expect(line().received.slice(1)).toEqual([
      expect.objectContaining({
        typeu: TypeuEnum.SESSION_MESSAGE_PAGE,
        from: '1-4',
        dataContent: '{"direction":"BEFORE","limit":30,"groupId":"77"}',
      }),
    ]);
  });

  test('conversations are asked for once in 30 seconds; forced, at once and then once a second', async () => {
    const { manager, line, logIn } = start();
    await logIn();
    manager.syncSessions();
    await pass(10_000);
    manager.syncSessions();
    expect(line().sent()).toHaveLength(1);
    for (let count = 0; count < 9; count += 1) manager.syncSessions(0, true);
    expect(line().sent()).toHaveLength(2);
    await pass(31_000);
    expect(line().sent()).toHaveLength(3);
    manager.syncSessions();
    expect(line().sent()).toHaveLength(4);
  });

  test('signing out forgets everything', async () => {
    const { manager, line, logIn } = start();
    const send = outcome(manager.sendMessage(aMessage()));
    manager.syncSessions();
    manager.disconnect();
    manager.purgePendingState();
    await settled();
    expect(send.is).toBe('TCP connection lost');
    manager.syncSessions();
    await logIn();
    expect(
      line()
        .sent()
        .filter(fp => fp !== 'm1'),
    ).toHaveLength(1);
  });

  test('an error about nothing pending is told, except the one without meaning', async () => {
    const { manager, line, logIn } = start();
    await logIn();
    const errors: string[] = [];
    manager.on('error', error => errors.push(error.message));
    for (const errorCode of [301, 500]) {
      const dataContent = JSON.stringify({ errorCode, errorMsg: '忙' });
      line().push({ type: ServerCommandType.ERROR, dataContent });
    }
    expect(errors).toEqual(['Server error 500: 忙']);
  });
});
