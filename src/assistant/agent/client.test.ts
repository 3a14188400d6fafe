/** Against an agent that is slow, fails, or says what the local one never does. */
import type { AssistantAnalyzeInput } from '../context/input';
import { KestoAssistantClient } from './client';

const input = {
  requestId: 'r1',
  surface: 'chat',
  triggerMode: 'long_press',
} as AssistantAnalyzeInput;
const event = (type: string, data: object) => ({ type: 'event', event: { type, data } });
const said = (text: string) =>
  event('assistant/message', { message: { content: [{ kind: 'text', text }] } });
const ANSWER = said(JSON.stringify({ protocolVersion: 1, ...input, actions: [], answer: '好' }));
const computer = (deviceId: string, kestoReady: boolean) => ({
  deviceId,
  kestoReady,
  name: '',
  platform: '',
});

type Reply = (url: string, request: RequestInit) => Promise<Response>;
const value =
  (value: object): Reply =>
  async () =>
    Response.json({ result: { ok: true, value } });
const records = (records: object[], reason?: string) => value({ output: { records }, reason });
const status =
  (status: number): Reply =>
  async () =>
    new Response('', { status });
const silence: Reply = (_, { signal }) =>
  new Promise((_, reject) => signal?.addEventListener('abort', () => reject(new Error('Aborted'))));

/** The last of the waits repeats. */
function agent(waits: Reply[], ticket?: Reply) {
  const tickets: string[] = [];
  const calls: string[] = [];
  const client = new KestoAssistantClient({
    listDevices: async () => [computer('asleep', false), computer('ready', true)],
    requestTicket: async deviceId => ({
      url: `http://pc/${tickets.push(deviceId)}?ticket=secret#top`,
      sessionExpiresAt: 60,
    }),
    async fetchImpl(url, request) {
      if (!request.method)
        return (
          ticket?.(url, request) ??
          new Response('', { headers: { 'set-cookie': `s=${tickets.length}; Path=/` } })
        );
      calls.push(`${url} ${new Headers(request.headers).get('cookie')}`);
      const wait = url.endsWith('wait') && (waits.length > 1 ? waits.shift() : waits[0]);
      return (wait || value({ sessionId: 's' }))(url, request);
    },
  });
  return { tickets, calls, analyze: (signal?: AbortSignal) => client.analyze(input, { signal }) };
}

afterEach(() => jest.useRealTimers());

test('an expired session is begun again with a new ticket, and waiting goes on until there is text', async () => {
  const { analyze, tickets, calls } = agent([
    status(401),
    records([said(' ')]),
    records([ANSWER], 'idle'),
  ]);
  expect((await analyze()).answer).toBe('好');
  expect(tickets).toEqual(['ready', 'ready']);
  expect(calls.slice(3)).toEqual(
    ['create', 'prompt', 'wait', 'wait'].map(call => `http://pc/2/api/session/${call} s=2`),
  );
});

test.each([
  ['RPC_HTTP_ERROR', status(403), 2],
  ['RPC_HTTP_ERROR', status(500), 1],
  ['RPC_INVALID_RESPONSE', status(200), 1],
  ['RPC_REJECTED', async () => Response.json({ result: { ok: false } }), 1],
  ['KESTO_TURN_FAILED', records([ANSWER, event('turn/end', { reason: { kind: 'error' } })]), 1],
  ['INPUT_REQUIRED', records([], 'input-required'), 1],
  ['EMPTY_RESULT', records([], 'idle'), 1],
])('%s ends the analysis (%#)', async (code, wait, ticketCount) => {
  const { analyze, tickets } = agent([wait]);
  await expect(analyze()).rejects.toMatchObject({ code });
  expect(tickets).toHaveLength(ticketCount);
});

test('a failure that quotes the ticket is not passed on', async () => {
  const { analyze } = agent([], url => Promise.reject(new TypeError(`Could not load ${url}`)));
  await expect(analyze()).rejects.toThrow(/^无法连接电脑端智能体：网络错误$/);
});

test('silence, an endless turn and giving up are told apart', async () => {
  jest.useFakeTimers();
  const endless: Reply = async (...call) => {
    await new Promise(resolve => setTimeout(resolve, 20_000));
    return records([])(...call);
  };
  const person = new AbortController();
  setTimeout(() => person.abort(), 5000);
  const codes = [
    agent([], silence).analyze(),
    agent([silence]).analyze(),
    agent([endless]).analyze(),
    agent([silence]).analyze(person.signal),
  ].map(analysis => analysis.catch(({ code }) => code));
  await jest.advanceTimersByTimeAsync(131_000);
  expect(await Promise.all(codes)).toEqual([
    'CONNECT_TIMEOUT',
    'RPC_TIMEOUT',
    'ANALYSIS_TIMEOUT',
    'CANCELLED',
  ]);
});
