/**
 * The two forms of a REST reply, and the reading of what is asked. Ids have more digits than a
 * double holds: given as bigint, they leave as bare JSON numbers with every digit.
 */
import type { Context as Request } from 'hono';
import { bodyLimit } from 'hono/body-limit';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { asFields, type Fields } from '../src/core/read';
import { type Bounds, isWithin, USUAL } from './bounds';

/** Answered to the caller as a refusal; the message is shown to the user. */
export class Refusal extends Error {
  override name = 'Refusal';
  constructor(
    readonly code: string,
    message: string,
    /** Most refusals come with 200: the code tells. */
    readonly status: ContentfulStatusCode = 200,
  ) {
    super(message);
  }
}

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

/** The whole body; nothing when the sender broke off. */
export async function textOf(request: Request, allowed: Allowed = {}): Promise<string> {
  await limit(request, allowed);
  return request.req.text().catch(() => '');
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/** The fields of a form, files among them. One that occurs several times is a list. */
export async function formOf(request: Request, allowed: Allowed = {}) {
  await limit(request, allowed);
  const form = await request.req.parseBody({ all: true }).catch(() => {
    throw new Refusal('000400', '提交的内容无法识别', 400);
  });
  if (!isWithin(form, { ...USUAL, ...allowed })) throw tooLarge(allowed.refusal);
  return form;
}

/** Refuses a body before it is read; one of unknown size, as soon as it outgrows what it may have. */
async function limit(request: Request, { bytes = USUAL.bytes, refusal }: Allowed): Promise<void> {
  const refuse = () => {
    throw tooLarge(refusal);
  };
  // Whoever has begun to read must go on to the end, or the connection is stuck.
  if (Number(request.req.header('Content-Length')) > bytes) refuse();
  if (request.req.header('Transfer-Encoding')) {
    await bodyLimit({ maxSize: bytes, onError: refuse })(request, async () => {});
  }
}

export function bearerToken(request: Request): string {
  const header = request.req.header('Authorization') ?? '';
  return header.startsWith('Bearer ') ? header.slice('Bearer '.length) : '';
}
