/** Messages on their way through the app: how many a second, and how long one takes. */
import './appInNode';
import { createServer, type Socket } from 'node:net';
import { openOffice } from '../server/testing/office';
import type { TCPConnectionManager } from '../src/im/connection/connection';
import {
  CommandType,
  type ProtocolPacket,
  ServerCommandType,
  TypeuEnum,
} from '../src/im/connection/protocol';
import type { ChatMessage } from '../src/im/connection/types';
import { encodePacket, packetDecoder } from '../src/im/connection/wire';
import { type Measure, median } from './measure';
import { connectTcp, listen } from './nodeTcp';

const MESSAGES = 5000;
const CONVERSATIONS = 10;
const ROUNDS = 300;
const OWN = '1000000000000000001';

export async function run(): Promise<Measure[]> {
  // Silences debug output before the storage and message modules are loaded, so that printing does
  // not count as time spent on messages.
  console.debug = () => {};
  const { sqliteService } = await import('../src/storage');
  await sqliteService.init();
  // The two run one after the other, because both set the session in the one auth store and use
  // the one database.
  return [await arrivals(), await delivery()];
}

/** A burst from the socket to the store and the database, against the same rows in one insert. */
async function arrivals(): Promise<Measure> {
  const { messageDAO, sqliteService } = await import('../src/storage');
  const { createMessageHandler } = await import('../src/im/handlers/messages');
  const { useAuthStore } = await import('../src/auth/authStore');
  useAuthStore.getState().setSession({ id: OWN, username: OWN }, {});

  let phone: Socket | undefined;
  const server = createServer(socket => {
    // The server's end of the connection is kept in `phone`, so that the burst can be written to
    // it later. Whatever arrives first is taken for the login and acknowledged. After that no
    // listener is left, and `resume()` lets further bytes flow away unread.
    phone = socket.setNoDelay(true).once('data', () => {
      const dataContent = '{"code":0}';
      socket.write(encodePacket({ type: ServerCommandType.LOGIN_ACK, dataContent }));
      socket.resume();
    });
  });
  const port = await listen(server);
  const manager = await logIn(port, OWN, 'token');

  const handler = createMessageHandler(manager);
  // Encoded into one buffer before the clock starts, so that building the packets is not measured.
  const packets = Buffer.concat(
    Array.from({ length: MESSAGES }, (_, at) => encodePacket(push(at))),
  );
  const start = performance.now();
  // The listener has to be in place before the burst is written, or the count would not reach zero
  // and the promise would stay open. `phone` is set by then, since `logIn` waits for the
  // acknowledgement that is sent after it is assigned.
  await new Promise<void>(resolve => {
    let left = MESSAGES;
    manager.on('message', message => {
      handler.receive(message);
      left -= 1;
      if (left === 0) resolve();
    });
    phone?.write(packets);
  });
  // Counting the messages only shows that they were handed over. The clock runs on until the
  // handler has settled, and stops before the connection is taken down.
  await handler.settled();
  const value = perSecond(start);
  manager.disconnect();
  server.close();

  const database = sqliteService.getDatabase();
  const rows = await database.all<Parameters<typeof messageDAO.batchInsert>[0][number]>(
    'SELECT * FROM im_message_send',
  );
  // `perSecond` reckons with MESSAGES whatever has really arrived, so both figures would be wrong
  // with another number of rows.
  if (rows.length !== MESSAGES) throw new Error(`${rows.length} messages arrived`);
  // The rows now live in memory. The table is emptied so that the same ones can be inserted again
  // for the limit.
  await messageDAO.deleteAllMessages();
  const insertStart = performance.now();
  await messageDAO.batchInsert(rows);
  const limit = perSecond(insertStart);
  const what = 'messages from the socket to the database';
  // With a limit of 100,000 per second, 0.07 stands for 7,000 per second.
  return { what, value, limit, unit: 'per second', atLeast: 0.07 };
}

/**
 * Takes the time up to the call, so it must be called right after the work: 5,000 messages in 250
 * ms make 20,000 per second.
 */
const perSecond = (start: number) => (MESSAGES * 1000) / (performance.now() - start);

function push(at: number): ProtocolPacket {
  // Adding 10000 keeps the last part of the id at five digits, so ids are equally long and rise
  // with `at`: 0 gives …10000 and 4999 gives …14999. The sender needs a BigInt, as its number is
  // beyond what a double holds exactly. Message 13 comes from the sender ending in 3, and each of
  // the ten senders gets 500 messages.
  const payload = {
    id: `17000000000000${10000 + at}`,
    msgFrom: `${2_000_000_000_000_000_000n + BigInt(at % CONVERSATIONS)}-4`,
    msgTo: `${OWN}-4`,
    msgType: 0,
    msgContent: `明天上午十点开会，请带上报告和样品。${at}`,
    fingerPrint: crypto.randomUUID(),
    sendTime: Date.now() + at,
  };
  return {
    type: CommandType.COMMON_DATA,
    typeu: TypeuEnum.SINGLE_CHAT,
    dataContent: JSON.stringify(payload),
    fp: String(at),
    QoS: true,
  };
}

/** From "send" on one phone to the store of the other, against a packet there and back. */
async function delivery(): Promise<Measure> {
  const { useMessageStore } = await import('../src/im/messages/messageStore');
  const { createMessageHandler } = await import('../src/im/handlers/messages');
  const { useAuthStore } = await import('../src/auth/authStore');
  const { service, ids, token } = await openOffice();
  const [sender, receiver] = ids;
  const from = await logIn(service.imPort, sender, await token(sender));
  const to = await logIn(service.imPort, receiver, await token(receiver));
  // Replaces the session that `arrivals` has set. Both phones share this process and its stores,
  // so the session is the receiver's, and only the receiver's connection gets a handler.
  useAuthStore.getState().setSession({ id: receiver, username: receiver }, {});
  to.on('message', createMessageHandler(to).receive);

  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const message = aMessage(sender, receiver);
    const start = performance.now();
    // Subscribed before the message is sent, so that a quick arrival is not missed. The store is
    // searched for the id of this round at the head of the sender's list, which keeps earlier
    // rounds from counting. The time is taken there, not when `sendMessage` resolves.
    const arrived = new Promise<void>(resolve => {
      const stop = useMessageStore.subscribe(({ messages }) => {
        if (messages[sender]?.[0]?.id !== message.id) return;
        times.push(performance.now() - start);
        stop();
        resolve();
      });
    });
    // The next round waits for both, so one message at a time is under way.
    await Promise.all([from.sendMessage(message), arrived]);
  }
  from.disconnect();
  to.disconnect();
  await service.stop();
  // Taken once the phones and the service have stopped, so that they do not slow the echo.
  const limit = await echo();
  const what = 'a message to the other phone';
  return { what, value: median(times), limit, unit: 'ms', atMost: 150 };
}

async function logIn(port: number, userId: string, token: string): Promise<TCPConnectionManager> {
  const { TCPConnectionManager } = await import('../src/im/connection/connection');
  const { deviceDependencies } = await import('../src/im/connection/device');
  const manager = new TCPConnectionManager({ host: '127.0.0.1', port }, deviceDependencies);
  await manager.connect();
  await manager.login(userId, token);
  return manager;
}

function aMessage(senderId: string, receiverId: string): ChatMessage {
  const fp = crypto.randomUUID();
  return {
    id: fp,
    fp,
    type: 'text',
    content: '明天上午十点开会，请带上报告和样品。',
    senderId,
    receiverId,
    conversationId: receiverId,
    isGroup: false,
    timestamp: Date.now(),
    status: 'sending',
  };
}

async function echo(): Promise<number> {
  const server = createServer(socket => socket.setNoDelay(true).pipe(socket));
  const port = await listen(server);
  const bytes = encodePacket(push(0));
  const times: number[] = [];
  await new Promise<void>((resolve, reject) => {
    let start = 0;
    // One packet is out at a time, so a single `start` is enough for all rounds.
    const send = () => {
      start = performance.now();
      socket.write(bytes);
    };
    // The decoder calls back for a whole packet, however TCP has cut it up. `push` returns the new
    // length: after the 299th time another packet goes out, and after the 300th the promise
    // resolves.
    const decoder = packetDecoder(() => {
      if (times.push(performance.now() - start) < ROUNDS) return send();
      socket.destroy();
      resolve();
    });
    const socket = connectTcp(
      { host: '127.0.0.1', port, tls: false, tlsCheckValidity: true },
      { onConnect: send, onData: chunk => decoder.feed(chunk), onError: reject, onClose() {} },
    );
  });
  server.close();
  return median(times);
}
