/**
 * HTTP with the agent on a desktop computer. The ticket's address and the cookie are credentials:
 * hence not the app's REST client, which logs what it sends.
 */
import { asFields, asText } from '../../core/read';
import { uuid } from '../../platform/system/crypto';

export class KestoAssistantClientError extends Error {
  override name = 'KestoAssistantClientError';

  constructor(
    message: string,
    readonly code = 'KESTO_ASSISTANT_ERROR',
    /** Of an HTTP reply. */
    readonly status?: number,
  ) {
    super(message);
  }
}

/** Calls one method and gives its value. The time-out covers the reply's body too. */
export type Rpc = (method: string, request: object, timeout: number) => Promise<unknown>;

interface Transport {
  fetchImpl(url: string, request: RequestInit): Promise<Response>;
  signal?: AbortSignal;
}

const TICKET_TIMEOUT = 15_000;

const CONNECT = {
  code: 'CONNECT',
  timedOut: '连接电脑端智能体超时',
  failed: '无法连接电脑端智能体',
};
const RPC = { code: 'RPC', timedOut: '电脑端智能体响应超时', failed: '电脑端智能体连接失败' };

export const isExpiry = (status?: number) => status === 401 || status === 403;

export const deriveAgentBase = (url: string) => url.replace(/[?#].*/s, '').replace(/\/?$/, '/');

/** Trades the ticket for a session. */
export async function openSession(ticketUrl: string, transport: Transport): Promise<Rpc> {
  const { fetchImpl } = transport;
  const { status, headers } = await attempt(CONNECT, TICKET_TIMEOUT, transport, signal =>
    fetchImpl(ticketUrl, { credentials: 'include', signal }),
  );
  if (isExpiry(status))
    throw new KestoAssistantClientError('连接已失效，正在重新取票', 'SESSION_EXPIRED', status);
  if (status >= 400) throw httpFailure('CONNECT_FAILED', status);
  const base = deriveAgentBase(ticketUrl);
  // A browser shows none, and sends it by itself.
  const cookie = headers.get('set-cookie')?.split(';')[0];

  return async (method, request, timeout) => {
    const call = { type: 'client-request', rpcId: uuid(), method, payload: { args: { request } } };
    const reply = await attempt(RPC, timeout, transport, async signal =>
      readReply(
        await fetchImpl(`${base}api/${method}`, {
          method: 'POST',
          headers: { 'content-type': 'application/json', ...(cookie && { cookie }) },
          body: JSON.stringify(call),
          credentials: 'include',
          signal,
        }),
      ),
    );
    const { ok, value, error } = asFields(asFields(reply).result);
    if (ok === true) return value;
    const { message, code } = asFields(error);
    throw new KestoAssistantClientError(
      asText(message) ?? '电脑端智能体执行失败',
      asText(code) ?? 'RPC_REJECTED',
    );
  };
}

async function readReply(response: Response): Promise<unknown> {
  if (!response.ok) throw httpFailure('RPC_HTTP_ERROR', response.status);
  return response.json().catch(() => {
    throw new KestoAssistantClientError('电脑端智能体返回了无法解析的数据', 'RPC_INVALID_RESPONSE');
  });
}

async function attempt<Result>(
  { code, timedOut, failed }: typeof RPC,
  timeout: number,
  { signal }: Transport,
  send: (signal: AbortSignal) => Promise<Result>,
): Promise<Result> {
  const request = new AbortController();
  const abort = () => request.abort();
  const timer = setTimeout(abort, timeout);
  if (signal?.aborted) abort();
  signal?.addEventListener('abort', abort);
  try {
    return await send(request.signal);
  } catch (error) {
    if (signal?.aborted || error instanceof KestoAssistantClientError) throw error;
    if (request.signal.aborted) throw new KestoAssistantClientError(timedOut, `${code}_TIMEOUT`);
    throw new KestoAssistantClientError(`${failed}：${reasonOf(error)}`, `${code}_FAILED`);
  } finally {
    clearTimeout(timer);
    signal?.removeEventListener('abort', abort);
  }
}

/** Some systems quote the address or the header that they could not send. */
function reasonOf(error: unknown): string {
  const message = asText(asFields(error).message);
  return message && !/[/=]/.test(message) ? message : '网络错误';
}

const httpFailure = (code: string, status: number) =>
  new KestoAssistantClientError(`电脑端智能体返回 HTTP ${status}`, code, status);
