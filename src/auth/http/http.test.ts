/** The two HTTP clients, against a server that answers what the test says and keeps what it got. */
import {
  createServer,
  type IncomingHttpHeaders,
  type IncomingMessage,
  type Server,
} from 'node:http';
import type { AddressInfo } from 'node:net';
import { readLargeForm } from '../../../server/largeForm';
import '../../../test/doubles/transfers';
import { isRefusal } from '../../core/errors';
import { queryClient } from '../../core/query/queryClient';
import type { ShowAlert } from '../../platform/dialogs/alert.types';
import { FileForm } from '../../platform/network/sendFile.types';
import { files } from '../../platform/storage/files';
import { environment } from '../../platform/system/environment';
import { useAuthStore } from '../authStore';
import { atCompany, PERSONAL_SPACE } from '../workspace/currentWorkspace';
import { flowableHttp } from './flowableHttp';
import { CloudApiError, http } from './http';
import { HttpError, NoReplyError } from './restClient';

const mockAlert = jest.fn<void, Parameters<ShowAlert>>();
jest.mock('../../platform/dialogs/alert', () => ({
  showAlert: (...alert: Parameters<ShowAlert>) => mockAlert(...alert),
}));

interface Received {
  url: string;
  headers: IncomingHttpHeaders;
  body: string;
}

const RENEWED = {
  accessToken: 'access-2',
  refreshToken: 'refresh-2',
  accessTokenExpiresAt: Date.now() + 3_600_000,
  refreshTokenExpiresAt: Date.now() + 3_600_000,
};

let server: Server;
let received: Received[];
/** Status and body by path, one after the other; the last one stays. */
let answers: Record<string, [status: number, body: string][]>;

beforeAll(async () => {
  for (const level of ['debug', 'warn', 'error'] as const) {
    jest.spyOn(console, level).mockImplementation();
  }
  server = createServer(async (request, response) => {
    let body = '';
    for await (const chunk of request.setEncoding('utf8')) body += chunk;
    const { url = '', headers } = request;
    received.push({ url, headers, body });
    const queue = answers[url.split('?')[0] ?? ''] ?? [];
    const [status, text] = (queue.length > 1 ? queue.shift() : queue[0]) ?? [404, ''];
    response.writeHead(status).end(text);
  });
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
  environment.baseURL = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  environment.flowableUrl = `${environment.baseURL}/flowable`;
});
afterAll(() => {
  server.close();
  server.closeAllConnections();
});

beforeEach(() => {
  received = [];
  answers = { '/api/auth/refresh': [[200, JSON.stringify({ code: '000000', value: RENEWED })]] };
  mockAlert.mockClear();
  useAuthStore
    .getState()
    .setSession(
      { id: '1234567890123456789', username: '1234567890123456789' },
      { ...RENEWED, accessToken: 'access-1', refreshToken: 'refresh-1' },
    );
});

test('ids keep their digits in both directions', async () => {
  answers['/api/group'] = [
    [200, '{"code":"000000","value":{"ids":[1234567890123456789,1234567890123456788],"n":12}}'],
  ];
  await expect(http.post('/group', { id: 1234567890123456, n: -12 })).resolves.toEqual({
    ids: ['1234567890123456789', '1234567890123456788'],
    n: 12,
  });
  expect(received[0]?.body).toBe('{"id":"1234567890123456","n":-12}');
});

test.each<[string, unknown]>([
  ['{"code":"000000","value":null}', null],
  ['{"code":"000000"}', { code: '000000' }],
  ['[1,2]', [1, 2]],
  ['plain text', 'plain text'],
])('the reply %s gives %j', async (body, value) => {
  answers['/api/a'] = [[200, body]];
  await expect(http.get('/a')).resolves.toEqual(value);
});

test('a file is asked for as one: a strict server has none for who takes only JSON', async () => {
  answers['/api/a'] = [[200, 'PK']];
  await http.get('/a', { responseType: 'arraybuffer' });
  expect(received[0]?.headers.accept).toBe('*/*');
});

test('callers can tell failures apart', async () => {
  answers['/api/a'] = [
    [200, '{"code":"000132","message":"群已解散"}'],
    [403, '{"code":"000132","message":"群已解散"}'],
    [500, '{"message":"维护中"}'],
  ];
  for (let answer = 0; answer < 2; answer += 1) {
    const refused = await http.get('/a').catch(error => error);
    expect(refused).toBeInstanceOf(CloudApiError);
    expect(refused).toMatchObject({ code: '000132', message: '群已解散' });
  }
  const failed = await http.get('/a').catch(error => error);
  expect(failed).toBeInstanceOf(HttpError);
  expect(failed).toMatchObject({ status: 500, message: '维护中' });
  await expect(http.get('http://127.0.0.1:1/')).rejects.toThrow(NoReplyError);
});

test('a screen asks once for what is gone', async () => {
  const asking = queryClient.fetchQuery({ queryKey: ['a'], queryFn: () => http.get('/a') });
  await expect(asking).rejects.toMatchObject({ status: 404 });
  expect(received).toHaveLength(1);
  queryClient.clear();
});

test('a request says who asks and for which tenant, unless it asks for neither', async () => {
  answers['/api/a'] = [[200, '{}']];
  await http.get('/a', { params: { q: '张 伟', none: undefined } });
  await http.get('a', { skipAuth: true, skipCloudTenant: true });
  useAuthStore.setState({ workspace: atCompany({ tenantId: ' 1001 ' }) });
  await http.get(`${environment.baseURL}/api/a`);
  expect(received[0]?.url).toBe('/api/a?q=%E5%BC%A0%20%E4%BC%9F');
  expect(received.map(({ headers }) => [headers.authorization, headers['x-tenant-id']])).toEqual([
    ['Bearer access-1', '-1234567890123456789'],
    [undefined, undefined],
    ['Bearer access-1', '1001'],
  ]);
});

test.each(['has signed in', 'is signing in'])(
  'an answer that comes when somebody else %s starts nothing in their name',
  async moment => {
    answers['/api/a'] = [[200, '{}']];
    const asked = http.get('/a').then(() => http.post('/a'));
    const { clearSession, replaceSession, setSession } = useAuthStore.getState();
    clearSession();
    replaceSession({ ...RENEWED, accessToken: 'next' });
    if (moment === 'has signed in') setSession({ id: '2' }, {});
    await expect(asked).rejects.toThrow(NoReplyError);
    expect(received.map(({ headers }) => headers.authorization)).toEqual(['Bearer access-1']);
  },
);

test('no token leaves for a server that is not ours', async () => {
  answers['/api/a'] = [[200, '{}']];
  await http.get(`${environment.baseURL.replace('127.0.0.1', 'localhost')}/api/a`);
  expect(received[0]?.headers).not.toHaveProperty('authorization');
});

test('a form brings files of the device under their own names, whole, and is refused in words', async () => {
  answers['/api/file'] = [
    [401, ''],
    [200, '{"code":"000400","message":"单个文件不能超过200MB"}'],
  ];
  const [uri, text] = [`${files.cacheDirectory}/copy`, `${'报告'.repeat(400_000)}。`];
  await files.writeText(uri, text);
  const name = '季度 "报告" 1%.pdf';
  const sent = new FileForm(['parentId', null], ['files', { uri, name }], ['note', '第一季度']);
  await expect(http.post('/file', sent)).rejects.toThrow('单个文件不能超过200MB');

  const { headers, body } = received.at(-1) ?? { headers: {}, body: '' };
  expect(headers.authorization).toBe('Bearer access-2');
  const form = await readLargeForm(new Blob([body]), headers['content-type'] ?? '');
  expect(form).toEqual({ files: expect.objectContaining({ name }), note: '第一季度' });
  expect((await new Response(form.files as File).text()) === text).toBe(true);
  expect(await files.list(files.temporaryDirectory)).toEqual([]);
});

test('a refused token is renewed, and the request sent once more', async () => {
  answers['/api/a'] = [
    [401, ''],
    [200, '{"code":"000000","value":1}'],
    [401, ''],
  ];
  await expect(http.post('/a', { text: 'hi' })).resolves.toBe(1);
  expect(received.map(({ url, headers, body }) => [url, headers.authorization, body])).toEqual([
    ['/api/a', 'Bearer access-1', '{"text":"hi"}'],
    ['/api/auth/refresh', undefined, '{"refreshToken":"refresh-1"}'],
    ['/api/a', 'Bearer access-2', '{"text":"hi"}'],
  ]);

  received = [];
  await expect(http.get('/a')).rejects.toMatchObject({ status: 401 });
  await expect(http.get('/a', { skipAuth: true })).rejects.toMatchObject({ status: 401 });
  expect(received.map(({ url }) => url)).toEqual([
    '/api/a',
    '/api/auth/refresh',
    '/api/a',
    '/api/a',
  ]);
});

test.each([
  ['another company is entered', '/api/a', { workspace: atCompany({ tenantId: '1002' }) }],
  ['the next user signs in', '/api/a', { user: { id: '2' } }],
  ['the next user signs in', '/api/auth/refresh', { user: { id: '2' }, refreshToken: 'theirs' }],
])('a request is not repeated when %s while %s is asked', async (_, url, change) => {
  answers['/api/a'] = [
    [401, ''],
    [200, '{}'],
  ];
  const meanwhile = (request: IncomingMessage) =>
    request.url === url && useAuthStore.setState(change);
  server.on('request', meanwhile);
  const asking = http.post('/a').finally(() => server.off('request', meanwhile));
  await expect(asking).rejects.toMatchObject({ status: 401 });
  expect(received.filter(({ url }) => url === '/api/a')).toHaveLength(1);
});

describe('the SaaS back end', () => {
  const FIRST = atCompany({ saasToken: 'saas-1', tenantId: '1001' });
  const SECOND = atCompany({ saasToken: 'saas-2', tenantId: '1002' });

  test('is asked in the name of the company', async () => {
    useAuthStore.setState({ workspace: FIRST });
    answers['/flowable/clock'] = [
      [200, '{"code":0,"data":[]}'],
      [200, '{"code":"200"}'],
    ];
    await expect(flowableHttp.get('/clock')).resolves.toEqual([]);
    await expect(flowableHttp.get('/clock')).rejects.toThrow('Flowable error: code=200');
    expect(received[0]?.headers).toMatchObject({
      authorization: 'Bearer saas-1',
      'x-tenant-id': '1001',
      'tenant-id': '1001',
    });
  });

  test('is asked once more after a refused token, but never for another company', async () => {
    useAuthStore.setState({ workspace: FIRST });
    const refusedOnce = (): (typeof answers)[string] => [
      [401, ''],
      [200, '{"code":0,"data":1}'],
    ];
    answers['/flowable/clock'] = refusedOnce();
    await expect(flowableHttp.post('/clock')).resolves.toBe(1);

    answers['/flowable/clock'] = refusedOnce();
    server.once('request', () => useAuthStore.setState({ workspace: SECOND }));
    await expect(flowableHttp.post('/clock')).rejects.toMatchObject({ status: 401 });
    expect(received.map(({ headers }) => headers['x-tenant-id'])).not.toContain('1002');
  });

  test.each([
    ['with the renewed session', { saasToken: 'saas-2', saasTenantId: '1001', saasCompanyId: '5' }],
    ['only for the asking', {}],
  ])('is asked once more with the new token, which comes %s', async (_, company) => {
    const place = { tenantId: '1001', companyId: '5' };
    useAuthStore.setState({ workspace: atCompany({ ...place, saasToken: 'saas-1' }) });
    const renewed = { code: '000000', value: { ...RENEWED, ...company } };
    const fetched = { code: 200, data: { ...place, saasToken: 'saas-2' } };
    answers['/api/auth/refresh'] = [[200, JSON.stringify(renewed)]];
    answers['/flowable/vey/getToken'] = [[200, JSON.stringify(fetched)]];
    answers['/flowable/clock'] = [
      [401, ''],
      [200, '{"code":0,"data":1}'],
    ];
    await expect(flowableHttp.post('/clock')).resolves.toBe(1);
    const clocks = received.filter(({ url }) => url === '/flowable/clock');
    expect(clocks.map(({ headers }) => headers.authorization)).toEqual([
      'Bearer saas-1',
      'Bearer saas-2',
    ]);
  });

  test('has said that a right is missing when it refuses a new token too', async () => {
    useAuthStore.setState({ workspace: atCompany({ companyId: '5', saasToken: 'saas-1' }) });
    const renewed = { code: '000000', value: { ...RENEWED, saasToken: 'saas-2' } };
    answers['/api/auth/refresh'] = [[200, JSON.stringify(renewed)]];
    answers['/flowable/clock'] = [[401, '{"msg":"没有权限"}']];
    const refused = await flowableHttp.get('/clock').catch(error => error);
    expect(refused).toMatchObject({ message: '没有权限' });
    expect(isRefusal(refused)).toBe(true);
  });

  test('is not asked in the name of whoever signs in while its token is fetched', async () => {
    answers['/flowable/vey/getToken'] = [[200, '{"code":0,"data":{"saasToken":"saas-1"}}']];
    answers['/flowable/clock'] = [[200, '{"code":0}']];
    server.once('request', () => useAuthStore.setState({ user: { id: '2' }, workspace: SECOND }));
    await expect(flowableHttp.post('/clock')).rejects.toThrow();
    expect(received.map(({ url }) => url)).not.toContain('/flowable/clock');
  });

  test('leads nobody to create a company whose session turns out to have ended', async () => {
    useAuthStore.setState({ accessTokenExpiresAt: 0 });
    answers['/api/auth/refresh'] = [[401, '{"code":"000100"}']];
    await expect(flowableHttp.get('/a')).rejects.toThrow();
    expect(mockAlert).not.toHaveBeenCalled();
  });

  test('is not asked without a company: one prompt offers to create one', async () => {
    useAuthStore.setState({ workspace: PERSONAL_SPACE });
    const results = await Promise.allSettled([flowableHttp.get('/a'), flowableHttp.post('/b')]);
    expect(results.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
    expect(received).toEqual([]);
    expect(mockAlert).toHaveBeenCalledTimes(1);

    const [, , buttons] = mockAlert.mock.calls[0] ?? [];
    buttons?.[0]?.onPress?.();
    await expect(flowableHttp.get('/a')).rejects.toThrow('请先创建企业信息');
    expect(mockAlert).toHaveBeenCalledTimes(2);
  });
});
