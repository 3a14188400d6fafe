/** Takes phones in: login first, then heartbeats, commands and receipts. */
import { once } from 'node:events';
import { createServer, type Socket } from 'node:net';
import { extractPureUserId } from '../../../src/core/ids';
import { parseJson } from '../../../src/core/json';
import { asFields, asText } from '../../../src/core/read';
import {
  CommandType,
  type ProtocolPacket,
  ServerCommandType,
} from '../../../src/im/connection/protocol';
import type { Accounts } from '../../context';
import { Refusal } from '../../replies';
import type { Faults } from '../../testing/faults';
import { refusal } from './commands';
import type { Delivery } from './delivery';
import { type Link, type LinkSettings, openLink } from './link';
import type { Login, Logins } from './logins';

/** Named without a fingerprint: the phone then keeps what it wanted to send. */
const NOT_LOGGED_IN = refusal(new Refusal('301', '请先登录'));
const LOGIN_FAILED = 1;
/** One digit. What a phone misses is kept for each login id, so nobody may have any number of them. */
const KIND_OF_DEVICE = /^\d+-\d$/;

interface Parts {
  accounts: Accounts;
  faults: Faults;
  logins: Logins;
  delivery: Delivery;
  log(line: string): void;
  onCommand(login: Login, packet: ProtocolPacket): void;
  settings: LinkSettings;
}

export function createListener(parts: Parts) {
  const sockets = new Set<Socket>();
  const server = createServer(socket => {
    sockets.add(socket);
    socket.on('close', () => sockets.delete(socket));
    serve(socket, parts);
  });

  return {
    listen: (port: number, host: string) =>
      new Promise<number>((resolve, reject) => {
        server.once('error', reject);
        server.listen(port, host, () => {
          server.off('error', reject);
          const address = server.address();
          resolve(typeof address === 'object' && address ? address.port : port);
        });
      }),
    /** Resolves when every connection has been put away. */
    async close(): Promise<void> {
      server.close();
      await Promise.all(
        [...sockets].map(socket => {
          const closed = once(socket, 'close');
          socket.destroy();
          return closed;
        }),
      );
    },
  };
}

function serve(
  socket: Socket,
  { accounts, faults, log, logins, delivery, onCommand, settings }: Parts,
): void {
  let login: Login | undefined;

  const link = openLink(socket, faults, settings, {
    userId: () => login?.userId,
    packet(packet) {
      if (packet.type === CommandType.LOGIN) logIn(packet);
      else if (packet.type === CommandType.HEARTBEAT) {
        link.send({ type: ServerCommandType.HEARTBEAT_ACK });
      } else if (!login) link.send(NOT_LOGGED_IN);
      else if (packet.type === CommandType.RECEIVED) {
        delivery.acknowledge(login, packet.fp ?? packet.dataContent ?? '');
      } else if (packet.type === CommandType.COMMON_DATA) onCommand(login, packet);
    },
    drain: () => login && delivery.goOn(login),
    close: logOut,
    failure: error => log(`[im] connection of ${login?.loginId ?? 'nobody'}: ${error}`),
  });

  function logIn(packet: ProtocolPacket): void {
    const accepted = readLogin(packet, link, accounts);
    logOut();
    link.send({
      type: ServerCommandType.LOGIN_ACK,
      dataContent: JSON.stringify(
        accepted ? { code: 0 } : { code: LOGIN_FAILED, message: '登录凭证已失效' },
      ),
    });
    if (!accepted) return;
    login = accepted;
    logins.add(login);
    delivery.resume(login);
  }

  function logOut(): void {
    if (!login) return;
    logins.remove(login);
    delivery.pause(login);
    login = undefined;
  }
}

/** Undefined unless the access token is valid and belongs to the user who logs in. */
function readLogin(packet: ProtocolPacket, link: Link, accounts: Accounts): Login | undefined {
  try {
    const { loginUserId, loginToken } = asFields(parseJson(packet.dataContent ?? ''));
    const [loginId, token] = [asText(loginUserId), asText(loginToken)];
    const userId = extractPureUserId(loginId);
    const session = accounts.sessionOf(token ?? '');
    if (!loginId || session?.accountId !== userId || !KIND_OF_DEVICE.test(loginId))
      return undefined;
    return { userId, loginId, sessionId: session.id, link };
  } catch {
    return undefined;
  }
}
