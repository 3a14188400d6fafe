/** What the app's HTTP clients share: one exchange with a server, and the errors that can come of it. */
import { parseJson, stringifyJson } from '../../core/json';
import { logDebug } from '../../core/log';
import { asFields } from '../../core/read';
import { sanitizeText } from '../../core/reporting/sanitize';
import { isHttpUrl, loggableUrl } from '../../core/webAddress';
import { sendForm } from '../../platform/network/sendFile';
import {
  FileForm,
  LONGEST_UPLOAD_SILENCE,
  TransferError,
} from '../../platform/network/sendFile.types';
import { useAuthStore } from '../authStore';

const TIMEOUT = 30_000;
const LOGGED_LENGTH = 500;

export interface Request {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** A path below the client's base, or a whole address. */
  url: string;
  data?: unknown;
}

export interface RequestOptions {
  /** The query; members without a value are left out. */
  params?: object;
  headers?: Record<string, string>;
  /** Milliseconds; 30 s when left out. For a form, those without any progress. */
  timeout?: number;
  /** Bytes instead of JSON. */
  responseType?: 'arraybuffer';
}

/** How bodies are written and read; `JSON` itself is one. */
export interface BodyFormat {
  parse(text: string): unknown;
  stringify(value: unknown): string;
}

/** For the main server: its ids have more digits than a number holds. */
export const LONG_ID_JSON: BodyFormat = {
  parse: parseJson,
  stringify: stringifyJson,
};

/** The server did not answer: no network, or too late. */
export class NoReplyError extends Error {
  override name = 'NoReplyError';

  /** `reason` is the transport's word for it, for the log. */
  constructor(readonly reason: string) {
    super('网络请求失败');
  }
}

/** The server answered with an error status. The message is the server's where it gave one. */
export class HttpError extends Error {
  override name = 'HttpError';

  constructor(
    readonly status: number,
    readonly body: unknown,
  ) {
    super(messageIn(body) ?? `Request failed with status code ${status}`);
  }

  get isForLog(): boolean {
    return messageIn(this.body) === undefined;
  }

  /** As a refusal with status 200 does, by a code and words. 401 only says that the token is too old. */
  get tellsReason(): boolean {
    const isForCaller = this.status >= 400 && this.status <= 499 && this.status !== 401;
    return isForCaller && !this.isForLog && 'code' in asFields(this.body);
  }
}

/** The token is too old: with a new one the same request may pass. */
export const isTokenRefused = (error: unknown) =>
  error instanceof HttpError && error.status === 401;

/**
 * Asks a whole address. Resolves to the reply's body, parsed where it is JSON; rejects with
 * `HttpError` or `NoReplyError`.
 */
export async function exchange(
  { method, url, data, params, headers, timeout, responseType }: Request & RequestOptions,
  format: BodyFormat,
): Promise<unknown> {
  logDebug('request', method, loggableUrl(url));
  const address = url + queryOf(params);
  const accepting = { Accept: responseType ? '*/*' : 'application/json', ...headers };
  const { status, received } =
    data instanceof FileForm
      ? await postForm(address, data, accepting, timeout)
      : await fetchWithin(timeout ?? TIMEOUT, address, {
          method,
          body: encode(data, format),
          headers: { 'Content-Type': 'application/json', ...accepting },
        });
  logDebug('response', status, loggableUrl(url));
  const isOk = status >= 200 && status <= 299;
  const body = isOk && responseType ? received : decode(received, format);
  if (!isOk) throw new HttpError(status, body);
  return body;
}

async function postForm(
  url: string,
  form: FileForm,
  headers: Record<string, string>,
  silence = LONGEST_UPLOAD_SILENCE,
) {
  try {
    const { status, body } = await sendForm(url, form, { method: 'POST', headers, silence });
    return { status, received: body };
  } catch (error) {
    // Else the device itself has failed: it may be full.
    throw error instanceof TransferError ? new NoReplyError(error.reason) : error;
  }
}

/** The time counts until the last byte has come. */
async function fetchWithin(timeout: number, url: string, request: RequestInit) {
  const control = new AbortController();
  const timer = setTimeout(() => control.abort(), timeout);
  try {
    const reply = await fetch(url, { ...request, signal: control.signal });
    return { status: reply.status, received: await reply.arrayBuffer() };
  } catch (error) {
    throw new NoReplyError(control.signal.aborted ? 'timeout' : String(error));
  } finally {
    clearTimeout(timer);
  }
}

function queryOf(params: object = {}): string {
  const pairs = Object.entries(params)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`);
  return pairs.length > 0 ? `?${pairs.join('&')}` : '';
}

export function absoluteUrl(baseURL: string, url: string): string {
  if (isHttpUrl(url)) return url;
  return `${baseURL}/${url.replace(/^\//, '')}`;
}

export function loggableBody(body: unknown): string {
  const text = typeof body === 'string' ? body : (JSON.stringify(body) ?? '');
  return sanitizeText(text).slice(0, LOGGED_LENGTH);
}

/** The calls that every client offers, over its own way of sending. They resolve to the payload. */
export function restMethods<Options extends RequestOptions>(
  exchangeWith: (request: Request, options: Partial<Options>) => Promise<unknown>,
) {
  const send: typeof exchangeWith = async (request, options) => {
    const { user: sender } = useAuthStore.getState();
    const payload = await exchangeWith(request, options);
    const { user, refreshToken } = useAuthStore.getState();
    // Whoever waits for it would go on in the name of the next person, whose tokens come before their details.
    if (sender && refreshToken && user?.id !== sender.id)
      throw new NoReplyError('its sender has signed out');
    return payload;
  };
  const withoutBody =
    (method: Request['method']) =>
    <Result>(url: string, options: Partial<Options> = {}) =>
      send({ method, url }, options) as Promise<Result>;
  const withBody =
    (method: Request['method']) =>
    <Result>(url: string, data?: unknown, options: Partial<Options> = {}) =>
      send({ method, url, data }, options) as Promise<Result>;
  return {
    get: withoutBody('GET'),
    delete: withoutBody('DELETE'),
    post: withBody('POST'),
    put: withBody('PUT'),
    patch: withBody('PATCH'),
  };
}

function encode(data: unknown, format: BodyFormat): string | undefined {
  if (data instanceof URLSearchParams) return data.toString();
  return data === undefined || typeof data === 'string' ? data : format.stringify(data);
}

function decode(received: ArrayBuffer | string, format: BodyFormat): unknown {
  const text = typeof received === 'string' ? received : new TextDecoder().decode(received);
  try {
    return format.parse(text);
  } catch {
    return text; // an error page, or nothing at all
  }
}

/** The main server calls it "message", the SaaS back end "msg". */
function messageIn(body: unknown): string | undefined {
  const { msg, message } = asFields(body);
  return [msg, message].map(text => (typeof text === 'string' ? text.trim() : '')).find(Boolean);
}
