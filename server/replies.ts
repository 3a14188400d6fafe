/**
 * The two forms of a REST reply, and the reading of what is asked. Ids have more digits than a
 * double holds: given as bigint, they leave as bare JSON numbers with every digit.
 */
import type { HonoRequest, Context as Request } from 'hono';
import { parseBody } from 'hono/utils/body';
import { asFields, type Fields } from '../src/core/read';
import { nextTurn } from './beside/turns';
import { type Bounds, isWithin, USUAL } from './bounds';
import { whenWhole } from './largeBodies';
import { readLargeForm } from './largeForm';
import { Refusal } from './refusal';

export { Refusal };

/** The main interface: the code is text. */
export const success = (value: unknown = null) =>
  jsonReply({ code: '000000', message: '成功', value });

export const refused = ({ code, message, status }: Refusal) =>
  jsonReply({ code, message, value: null }, status);

/** The company interface: the code is a number. */
export const saasSuccess = (data: unknown = null) => jsonReply({ code: 200, msg: '成功', data });

export const saasRefused = ({ code, message, status }: Refusal) =>
  jsonReply({ code: status === 200 ? Number(code) : status, msg: message, data: null }, status);

export function toJson(value: unknown): string {
  return JSON.stringify(value, (_, item) =>
    typeof item === 'bigint' ? JSON.rawJSON(String(item)) : item,
  );
}

function jsonReply(body: unknown, status: number = 200): Response {
  return new Response(toJson(body), {
    status,
    headers: { 'Content-Type': 'application/json; charset=utf-8', 'Cache-Control': 'no-store' },
  });
}

interface Allowed extends Partial<Bounds> {
  /** The words for a body that is too large. */
  refusal?: string;
}

const tooLarge = (words = '提交的内容过长') => new Refusal('000413', words);

/** The body's members; none when it isn't a JSON object. */
export async function bodyOf(request: Request, allowed: Allowed = {}): Promise<Fields> {
  return asFields(await jsonOf(request, allowed));
}

/** The body as it is; null when it isn't JSON. */
export async function jsonOf(request: Request, allowed: Allowed = {}): Promise<unknown> {
  const body = parsed(await textOf(request, allowed));
  if (!isWithin(body, { ...USUAL, ...allowed })) throw tooLarge(allowed.refusal);
  return body;
}

export const textOf = (request: Request, allowed: Allowed = {}): Promise<string> =>
  received(request, allowed, body => body.text()).catch(refuseUnread);

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/** The fields of a form, files among them. One that occurs several times is a list. */
export async function formOf(request: Request, allowed: Allowed = {}) {
  const type = request.req.header('Content-Type') ?? '';
  const read = (body: HonoRequest | Blob) =>
    body instanceof Blob ? readLargeForm(body, type) : parseBody(body, { all: true });
  const form = await received(request, allowed, read).catch(refuseUnread);
  if (!isWithin(form, { ...USUAL, ...allowed })) throw tooLarge(allowed.refusal);
  return form;
}

/** Also when the sender has broken off: what they wanted is not known, and must not be guessed. */
function refuseUnread(error: unknown): never {
  throw error instanceof Refusal ? error : new Refusal('000400', '提交的内容无法识别', 400);
}

/** Refuses a body before it is read; one of unknown size, as soon as it outgrows what it may have. */
async function received<Result>(
  { req, env, var: { checkAgain } }: Request,
  { bytes: most = USUAL.bytes, refusal }: Allowed,
  read: (body: HonoRequest | Blob) => Promise<Result>,
): Promise<Result> {
  const refuse = () => {
    throw tooLarge(refusal);
  };
  const size = Number(req.header('Content-Length') ?? 0);
  if (size > most) refuse();
  const isSmall = size <= USUAL.bytes && !req.header('Transfer-Encoding');
  const body = isSmall
    ? await read(req).finally(nextTurn)
    : await whenWhole(req.raw, { most, refuse, reply: env.outgoing }, read);
  // The sender decides how long it takes to come.
  checkAgain?.();
  return body;
}

export function bearerToken(request: Request): string {
  const header = request.req.header('Authorization') ?? '';
  return header.startsWith('Bearer ') ? header.slice('Bearer '.length) : '';
}
