/**
 * Sends all that the service answers values that nobody expects. Which fields a request has is
 * learnt by watching which of them are read, so what is new is tried as well.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { HonoRequest } from 'hono/request';
import type { Fields } from '../src/core/read';
import { TypeuEnum } from '../src/im/connection/protocol';
import { routeFinder } from '../test/routes';
import { groupsOf } from './groups/groups';
import { FOR_ANY_ADMINISTRATOR, FOR_COLLEAGUES, FOR_THE_OWNER } from './rights/table';
import { type Caller, setScene } from './rights/testScene';
import { PASSWORD } from './seed';
import { type Service, startService } from './service';
import { TestPhone } from './testing/testPhone';

/** Of all fields with all values, one in so many is tried. EVERY=1 takes two minutes. */
const { EVERY = '37' } = process.env;
jest.setTimeout(300_000);

const mockRead = new Set<string>();
function mockWatched<Value extends object>(fields: Value): Value {
  return new Proxy(fields, {
    get(target, name) {
      if (typeof name === 'string') mockRead.add(name);
      return Reflect.get(target, name);
    },
  });
}
jest.mock('../src/core/read', () => {
  const actual = jest.requireActual('../src/core/read');
  return { ...actual, asFields: (value: unknown) => mockWatched(actual.asFields(value)) };
});
const query = HonoRequest.prototype.query as (name?: string) => never;
HonoRequest.prototype.query = function (this: HonoRequest, name?: string) {
  if (name) mockRead.add(name);
  return name ? query.call(this, name) : mockWatched<object>(query.call(this));
} as typeof HonoRequest.prototype.query;

const OF_A_TOKEN = ['exp', 'sub', 'sid', 'saas', 'company', 'then'];

const deep = (levels: number) => '['.repeat(levels) + ']'.repeat(levels);
const BENT: readonly unknown[] = [
  ...[-1, 0.5, 1e12, 1e18, '1e18', 1e300, '9'.repeat(30)],
  ...['constructor', 'a\0b', '\ud800', '%', '{"a":', '字'.repeat(9000), deep(20_000)],
  ...['2026-13-45T99:99:99', '+275760-09-13T00:00:00Z', 'https://%'],
  ...[null, true, { toString: 1 }, [], [null], [{ toString: 1 }], JSON.parse(deep(3000))],
];
const BENT_BODIES = ['', 'null', '[]', '{', deep(20_000), 'a'.repeat(2_000_000)];

/** Afterwards there would be too little left to try. */
const ENDS_SOMETHING =
  /closeUser|logout|resign|delete|dissolve|cancel|decide|quit|remove|change_owner|\/test\/|tts/i;

interface Target {
  name: string;
  /** The fields that it was seen to read. */
  fields: Set<string>;
  ask(fields: Fields): Promise<unknown>;
}

let service: Service;
let failure = '';
beforeAll(async () => {
  const log = (line: string) => {
    if (line.includes('failed')) failure = line.split('\n').slice(0, 3).join();
  };
  service = await startService({ seed: 'people and conversations', log });
});
afterAll(() => service.stop());

test('bent values are refused in words, and spoil nobody’s lists', async () => {
  const { owner, ids } = await setScene(service);
  const { friend, group, org } = ids;
  const member = groupsOf(service.context)
    .memberIds(group)
    .find(id => id !== owner.id && id !== friend);
  /** With these most requests get beyond their first checks. */
  const good: Fields = {
    ...{ groupId: group, organizationId: org, tenantId: org, spaceId: ids.teamSpace },
    ...{ friendId: friend, userId: friend, username: friend, to: friend, calleeId: friend },
    ...{ usernames: [member], users: [friend], attendeeUserIds: [friend], assigneeId: friend },
    ...{ title: '标题', name: '名字', content: '内容', text: '字', reason: '事由', kind: '请假' },
    ...{ startsAt: '2026-03-03T01:00:00Z', endsAt: '2026-03-03T02:00:00Z', version: 1 },
    ...{ startAt: '2026-01-01T00:00:00Z', endAt: '2026-05-01T00:00:00Z', fp: ids.message },
    ...{ visibilityType: 'ALL_FRIENDS', contentType: 'text', sourceType: 'message', sourceId: '1' },
    ...{
      group: { id: group, groupName: '群', members: [friend] },
      msgContent: '你好',
      callId: '1',
    },
    ...{ retentionDays: 1, recallTimeoutMinutes: 1, maxFileSizeMb: 1, maxMembers: 1 },
    ...{ whoCanCreate: 'all', remindAt: 1, reminderKey: '1', sourceMessageId: '1' },
    ...{ sourceConversationId: group, phone: '13800000001', customerStatus: 2 },
  };

  const requests = await requestsFor({ ...ids, caller: owner.id, own: org });
  const phone = await TestPhone.logIn(service.imPort, {
    userId: owner.id,
    token: owner.accessToken,
  });
  const commands = Object.values(TypeuEnum).filter(typeu => typeof typeu === 'number');
  const targets: Target[] = [
    ...requests.map(one => ({ ...one, ask: (fields: Fields) => send(one, fields, owner) })),
    ...commands.map(typeu => ({
      name: TypeuEnum[typeu] ?? '',
      ask: (fields: Fields) =>
        Promise.race([
          phone.ask(typeu, fields),
          wait(5000, undefined, { ref: false }).then(() => Promise.reject('silence')),
        ]),
    })),
  ]
    .filter(({ name }) => !ENDS_SOMETHING.test(name))
    .map(target => ({ ...target, fields: new Set() }));

  const faults: string[] = [];
  async function tryOut({ name, fields, ask }: Target, bent: Fields): Promise<void> {
    const known = [...fields].filter(field => field in good).map(field => [field, good[field]]);
    mockRead.clear();
    failure = '';
    await ask({ ...Object.fromEntries(known), ...bent }).catch(error =>
      faults.push(`${name} ${JSON.stringify(bent).slice(0, 80)}: ${error} ${failure}`),
    );
    for (const field of mockRead) if (!OF_A_TOKEN.includes(field)) fields.add(field);
  }
  for (const target of [...targets, ...targets]) await tryOut(target, {});
  let count = 0;
  for (const target of targets) {
    for (const field of target.fields) {
      for (const value of BENT) {
        count += 1;
        if (count % Number(EVERY) === 0) await tryOut(target, { [field]: value });
      }
    }
  }

  const { accessToken, saasToken } = await signIn('13800000002');
  const reader = { id: friend, accessToken, saasToken, tenantId: org };
  for (const one of requests.filter(({ name }) => /^GET|page|list/i.test(name))) {
    if (ENDS_SOMETHING.test(one.name)) continue;
    await send(one, good, reader).catch(error => faults.push(`then ${one.name}: ${error}`));
  }
  const other = await TestPhone.logIn(service.imPort, { userId: friend, token: accessToken });
  await other.fetch(TypeuEnum.SESSION_PAGE, {});
  await other.fetch(TypeuEnum.SESSION_MESSAGE_PAGE, { groupId: group });
  await other.fetch(TypeuEnum.SYNC_DELTA_REQUEST, {}, TypeuEnum.SYNC_DELTA_PAGE);
  await Promise.all([phone.leave(), other.leave()]);
  expect(faults).toEqual([]);
});

type Request = Awaited<ReturnType<typeof requestsFor>>[number];

/** All routes; where the table of rights has a request that is in order, with that. */
async function requestsFor(ids: Readonly<Record<string, string>>) {
  const filled = (text: string) => text.replace(/\{(\w+)\}/g, (_, name) => ids[name] ?? '');
  const routeOf = routeFinder(service);
  const known = await Promise.all(
    [...FOR_COLLEAGUES, ...FOR_ANY_ADMINISTRATOR, ...FOR_THE_OWNER].map(async attempt => {
      const [request, body = {}] = typeof attempt === 'string' ? [attempt] : attempt;
      const name = filled(request);
      const [method = '', address = ''] = name.split(' ');
      const route = await routeOf(method, address);
      return { name, route, method, address, body: JSON.parse(filled(JSON.stringify(body))) };
    }),
  );
  const others = service.routes
    .map(({ method, path }) => ({ name: `${method} ${path}`, method, path, body: {} }))
    .filter(({ name, method }) => method !== 'WS' && !known.some(({ route }) => route === name))
    .map(({ path, ...one }) => ({
      ...one,
      address: path.replace(/:\w+(?:\{(\w*).*\})?/g, (_, word) => word || 'constructor'),
    }));
  return [...others, ...known];
}

let sent = 0;

/** Rejects when the service has failed. */
async function send({ method, address, body }: Request, fields: Fields, caller: Caller) {
  sent += 1;
  const isSaas = address.startsWith('/flowable') && !address.includes('getToken');
  const [path, search] = address.split('?');
  const params = new URLSearchParams(search);
  for (const [name, value] of Object.entries(fields)) {
    params.set(name, (typeof value === 'object' ? '{}' : String(value)).slice(0, 300));
  }
  const whole = Array.isArray(body) ? [{ ...body[0], ...fields }] : { ...body, ...fields };
  const bent = sent % 20 === 0 ? BENT_BODIES[(sent / 20) % BENT_BODIES.length] : undefined;
  const reply = await fetch(`${service.httpUrl}${path}?${params}`, {
    method,
    redirect: 'manual',
    headers: {
      Authorization: `Bearer ${isSaas ? caller.saasToken : caller.accessToken}`,
      'X-Tenant-Id': caller.tenantId ?? '',
      'Content-Type': sent % 3 === 0 ? 'multipart/form-data; boundary=x' : 'application/json',
    },
    body: method === 'GET' ? undefined : (bent ?? JSON.stringify(whole)),
  });
  await reply.arrayBuffer();
  if (reply.status >= 500) throw reply.status;
}

async function signIn(phone: string): Promise<Record<'accessToken' | 'saasToken', string>> {
  const body = JSON.stringify({ phone, password: PASSWORD });
  return (await (await fetch(`${service.httpUrl}/api/auth/login`, { method: 'POST', body })).json())
    .value;
}
