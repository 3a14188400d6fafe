/**
 * The two forms of a REST reply. Ids have more digits than a double holds: given as bigint, they
 * leave as bare JSON numbers with every digit.
 */
import type { Context as Request } from 'hono';
import type { ContentfulStatusCode } from 'hono/utils/http-status';
import { asFields, type Fields } from '../src/core/read';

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

/** The body's members; none when it isn't a JSON object. */
export async function bodyOf(request: Request): Promise<Fields> {
  return asFields(await request.req.json<unknown>().catch(() => null));
}

export function bearerToken(request: Request): string {
  const header = request.req.header('Authorization') ?? '';
  return header.startsWith('Bearer ') ? header.slice('Bearer '.length) : '';
}
