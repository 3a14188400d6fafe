/** What phones ask for: each command is carried out once, and answered when its result is stored. */
import type { DatabaseSync } from 'node:sqlite';
import { extractPureUserId } from '../../../src/core/ids';
import { parseJson } from '../../../src/core/json';
import { asFields, type Fields } from '../../../src/core/read';
import {
  CommandType,
  type ProtocolPacket,
  SERVER,
  ServerCommandType,
  TypeuEnum,
} from '../../../src/im/connection/protocol';
import { isWithin, MESSAGE, USUAL } from '../../bounds';
import type { Changes } from '../../records/changes';
import { Refusal } from '../../replies';
import type { Login } from './logins';

/** A fingerprint is repeated in every piece of a long record. */
const LONGEST_FINGERPRINT = 200;
/** What phones say in a command is stored and passed on. Messages have a limit of their own. */
const LONGEST_COMMAND = 100_000;

export interface Command {
  login: Login;
  userId: string;
  typeu: TypeuEnum;
  fp: string;
  /** Long ids are texts. */
  fields: Fields;
  /** The payload as it came. */
  content: string;
  /** Set for a one-to-one message: its place in the order, told to the sender beside the receipt. */
  sequence?: string;
  /** Sent once the command's result is stored. */
  answers: ProtocolPacket[];
}

type Handler = (command: Command) => void;
export type Handlers = Partial<Record<TypeuEnum, Handler>>;

export interface CommandHandlers {
  /** Doing these again does no harm, or they see to it themselves. */
  repeatable: Handlers;
  /** Done once, however often a phone sends them. */
  once: Handlers;
}

export interface Once {
  /** False when this name was used before. */
  first(name: string): boolean;
}

export function createOnce(database: DatabaseSync): Once {
  const insert = database.prepare('INSERT OR IGNORE INTO im_done VALUES (?)');
  return { first: name => insert.run(name).changes > 0 };
}

export function createDispatcher({
  changes,
  once,
  handlers,
  log,
}: {
  changes: Changes;
  once: Once;
  handlers: CommandHandlers;
  log(line: string): void;
}): (login: Login, packet: ProtocolPacket) => void {
  function carryOut(command: Command): void {
    const repeatable = handlers.repeatable[command.typeu];
    const handler = repeatable ?? handlers.once[command.typeu];
    if (!handler) throw new Refusal('400', '不支持的操作');
    const isShort = command.content.length <= LONGEST_COMMAND && isWithin(command.fields, USUAL);
    if (!repeatable && !isShort) throw tooLong();
    if (repeatable || once.first(`${command.userId} ${command.fp}`)) handler(command);
  }

  return (login, packet) => {
    const { fp, typeu } = packet;
    // Receipts and time stamps that older clients send: nobody asks for them.
    if (fp === undefined || typeu === undefined) return;
    try {
      const command = readCommand(login, packet, typeu, fp);
      changes.run(() => carryOut(command));
      for (const reply of command.answers) login.link.send(reply);
      if (packet.QoS) login.link.send(receipt(login, fp, SERVER));
      if (command.sequence) login.link.send(receipt(login, fp, command.sequence));
    } catch (error) {
      if (error instanceof Refusal) return void login.link.send(refusal(error, fp));
      // Not answered: the phone sends it again, and nothing passes for done that is not.
      log(`[im] ${TypeuEnum[typeu]} failed: ${error instanceof Error ? error.stack : error}`);
    }
  };
}

function readCommand(login: Login, packet: ProtocolPacket, typeu: TypeuEnum, fp: string): Command {
  // Packets that were stored while signed out carry the user id without the device.
  if (packet.from !== undefined && extractPureUserId(packet.from) !== login.userId) {
    throw new Refusal('403', '发送者与登录用户不符');
  }
  if (fp === '') throw new Refusal('400', '缺少消息标识');
  if (fp.length > LONGEST_FINGERPRINT) throw new Refusal('400', '消息标识过长');
  const content = packet.dataContent ?? '{}';
  if (content.length > MESSAGE.text + LONGEST_COMMAND) throw tooLong();
  const fields = readFields(content);
  return { login, userId: login.userId, typeu, fp, content, fields, answers: [] };
}

const tooLong = () => new Refusal('413', '内容过长');

function readFields(content: string): Fields {
  let parsed: unknown;
  try {
    parsed = JSON.parse(content);
  } catch {
    throw new Refusal('400', '数据格式错误');
  }
  // Keeping the digits of a million numbers would take a second.
  if (!isWithin(parsed, MESSAGE)) throw tooLong();
  return asFields(parseJson(content));
}

const receipt = (login: Login, fp: string, from: string): ProtocolPacket => ({
  type: CommandType.RECEIVED,
  dataContent: fp,
  from,
  to: login.loginId,
});

export const refusal = ({ code, message }: Refusal, fp?: string): ProtocolPacket => ({
  type: ServerCommandType.ERROR,
  dataContent: JSON.stringify({ errorCode: Number(code), errorMsg: message, fp }),
});

/** An answer is not repeated: the phone asks again when it misses one. */
export function answer(command: Command, typeu: TypeuEnum, content: string): void {
  command.answers.push({
    type: CommandType.COMMON_DATA,
    typeu,
    dataContent: content,
    from: SERVER,
    to: command.login.loginId,
    fp: command.fp,
  });
}
