/** A scripted phone for tests: it speaks the protocol over a real connection and remembers what came. */
import { once } from 'node:events';
import { connect } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { parseJson } from '../../src/core/json';
import { asFields, type Fields } from '../../src/core/read';
import {
  CommandType,
  type ProtocolPacket,
  SERVER,
  ServerCommandType,
  type TypeuEnum,
} from '../../src/im/connection/protocol';
import { encodePacket, packetDecoder } from '../../src/im/connection/wire';

interface Packet extends ProtocolPacket {
  /** The payload; long ids are texts. */
  fields: Fields;
}

/** Milliseconds. Below a test's own limit, so that a failure tells what came instead. */
const PATIENCE = 50_000;

export class TestPhone {
  readonly packets: Packet[] = [];
  /** Off: pushes stay unacknowledged. */
  acknowledges = true;
  private readonly decoder = packetDecoder(packet => this.receive(packet));

  private constructor(
    private readonly socket: ReturnType<typeof connect>,
    readonly loginId: string,
  ) {
    socket.on('data', chunk => this.decoder.feed(chunk));
    socket.on('error', () => {});
  }

  static async logIn(
    port: number,
    { userId, token, device = 4 }: { userId: string; token: string; device?: number },
  ): Promise<TestPhone> {
    const socket = connect(port, '127.0.0.1');
    await once(socket, 'connect');
    const phone = new TestPhone(socket, `${userId}-${device}`);
    const login = { loginUserId: phone.loginId, loginToken: token, extra: '', firstLoginTime: 0 };
    phone.write({ type: CommandType.LOGIN, dataContent: JSON.stringify(login) });
    await phone.next(packet => packet.type === ServerCommandType.LOGIN_ACK);
    return phone;
  }

  write(packet: ProtocolPacket): void {
    this.socket.write(encodePacket(packet));
  }

  /** Sends a command and returns its fingerprint. */
  send(typeu: TypeuEnum, payload: unknown, fp: string = crypto.randomUUID()): string {
    this.write({
      type: CommandType.COMMON_DATA,
      typeu,
      dataContent: JSON.stringify(payload),
      from: this.loginId,
      to: SERVER,
      fp,
      QoS: true,
    });
    return fp;
  }

  /** Sends a command; resolves to the server's words when it is refused, else to undefined. */
  async ask(typeu: TypeuEnum, payload: unknown, fp?: string): Promise<string | undefined> {
    const sent = this.send(typeu, payload, fp);
    const isAnswer = ({ type, dataContent, fields }: Packet) =>
      (type === CommandType.RECEIVED && dataContent === sent) ||
      (type === ServerCommandType.ERROR && fields.fp === sent);
    const { fields } = await this.next(isAnswer);
    return fields.errorMsg === undefined ? undefined : String(fields.errorMsg);
  }

  /** Asks for a page and resolves to its payload. */
  async fetch(typeu: TypeuEnum, payload: unknown, answerTypeu = typeu): Promise<Fields> {
    const fp = this.send(typeu, payload);
    return (await this.next(packet => packet.typeu === answerTypeu && packet.fp === fp)).fields;
  }

  /** The first packet that fits and was not taken before. */
  async next(fits: (packet: Packet) => boolean): Promise<Packet> {
    // The test may have set the clock.
    for (const end = performance.now() + PATIENCE; performance.now() < end; await wait(1)) {
      const at = this.packets.findIndex(fits);
      const [found] = at < 0 ? [] : this.packets.splice(at, 1);
      if (found) return found;
    }
    const came = this.packets.map(
      ({ type, typeu, dataContent }) => `${type} ${typeu} ${dataContent}`,
    );
    throw new Error(`nothing fits among:\n${came.join('\n')}`);
  }

  push = (typeu: TypeuEnum) =>
    this.next(packet => packet.type === CommandType.COMMON_DATA && packet.typeu === typeu);

  /** Resolves when the server has noticed. */
  async leave(): Promise<void> {
    if (this.socket.closed) return;
    const closed = once(this.socket, 'close');
    this.socket.end();
    await closed;
  }

  private receive(packet: ProtocolPacket): void {
    const { dataContent = '', fp, QoS, from, to } = packet;
    this.packets.push({ ...packet, fields: readFields(dataContent) });
    if (!QoS || !this.acknowledges) return;
    this.write({ type: CommandType.RECEIVED, dataContent: fp, from: to, to: from });
  }
}

function readFields(text: string): Fields {
  try {
    return asFields(parseJson(text));
  } catch {
    return {};
  }
}

/** What a phone sends for a text. */
export const textTo = (place: { friendId: string } | { groupId: string }, msgContent: string) => ({
  to: 'groupId' in place ? place.groupId : place.friendId,
  groupId: 'groupId' in place ? place.groupId : null,
  msgType: 0,
  msgContent,
  sendTime: '2026-01-05 09:00:00',
  ext: null,
});
