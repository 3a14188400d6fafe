import { once } from 'node:events';
import { WebSocket } from 'ws';
import { parseJson } from '../../src/core/json';
import { asFields, isFields } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { routeFinder } from '../../test/routes';
import { type Service, startService } from '../service';
import { TestPhone } from '../testing/testPhone';
import {
  type Attempt,
  FOR_ANY_ADMINISTRATOR,
  FOR_ANYBODY,
  FOR_COLLEAGUES,
  FOR_THE_CALLER,
  FOR_THE_OWNER,
} from './table';
import { type Caller, type Scene, setScene } from './testScene';

let service: Service;
let scene: Scene;
beforeAll(async () => {
  service = await startService({ seed: 'people and conversations' });
  scene = await setScene(service);
});
afterAll(() => service.stop());

const allRoutes = () => [...new Set(service.routes.map(({ method, path }) => `${method} ${path}`))];

const isIn = (list: readonly string[], route: string) =>
  list.some(line => {
    const choices = line.replace(/[^ /]*\|[^ /]*/g, '($&)');
    return new RegExp(`^${choices.replaceAll('*', '.*')}$`).test(route);
  });

function spelledOut(attempt: Attempt, { id, tenantId }: Caller) {
  const ids: Record<string, string> = { ...scene.ids, caller: id, own: tenantId ?? scene.ids.org };
  const filled = (text: string) =>
    text.replace(/\{(\w+)\}/g, (_, name) => {
      if (!ids[name]) throw new Error(`The scene has no ${name}`);
      return ids[name];
    });
  const [request, body] = typeof attempt === 'string' ? [attempt] : attempt;
  const [method = '', address = ''] = filled(request).split(' ');
  return { request, method, address, body: body ? filled(JSON.stringify(body)) : undefined };
}

function upload(): FormData {
  const form = new FormData();
  form.append('spaceId', scene.ids.teamSpace);
  form.append('files', new Blob(['text']), 'file.txt');
  return form;
}

/** What the caller hears, and whether anything was stored. It is undone afterwards. */
async function outcomeOf(attempt: Attempt, caller: Caller) {
  const { method, address, body } = spelledOut(attempt, caller);
  const { database } = service.context;
  const changes = () => database.prepare('SELECT total_changes() AS count').get()?.count;
  const before = changes();
  const isSaas = address.startsWith('/flowable') && !address.includes('getToken');
  database.exec('BEGIN');
  try {
    const reply = await fetch(service.httpUrl + address, {
      method,
      body: address.endsWith('/upload') ? upload() : body,
      headers: {
        Authorization: `Bearer ${(isSaas && caller.saasToken) || caller.accessToken}`,
        'X-Tenant-Id': caller.tenantId ?? '',
      },
    });
    const text = await reply.text();
    const isJson = reply.headers.get('Content-Type')?.includes('json');
    const { value, data, message, msg } = isJson ? asFields(parseJson(text)) : { value: text };
    const shown = holdsAnything(value ?? data) ? text : '';
    return { status: reply.status, said: message ?? msg, shown, hasStored: changes() !== before };
  } finally {
    database.exec('ROLLBACK');
  }
}

const holdsAnything = (value: unknown): boolean =>
  isFields(value) || Array.isArray(value) ? Object.values(value).some(holdsAnything) : !!value;

test('every route has its place in the table', async () => {
  const routeOf = routeFinder(service);
  const tried = await Promise.all(
    [...FOR_COLLEAGUES, ...FOR_ANY_ADMINISTRATOR, ...FOR_THE_OWNER]
      .map(attempt => spelledOut(attempt, scene.owner))
      .map(({ method, address }) => routeOf(method, address)),
  );
  const listed = [...FOR_ANYBODY, ...FOR_THE_CALLER];
  expect(allRoutes().filter(route => !tried.includes(route) && !isIn(listed, route))).toEqual([]);
  expect(listed.filter(line => !allRoutes().some(route => isIn([line], route)))).toEqual([]);
});

test('nobody gets in without a token, with one of the other interface, or after signing out', async () => {
  const { owner, signedOut } = scene;
  const admitted: string[] = [];
  for (const route of allRoutes().filter(route => !isIn(FOR_ANYBODY, route))) {
    const [method = '', path = ''] = route
      .replace(':key{.+}', `2026-01-01/${'0'.repeat(32)}.txt`)
      // A word of those that the place allows, else any.
      .replace(/:\w+(?:\{(\w*).*\})?/g, (_, word) => word || '1')
      .split(' ');
    const [own, other] =
      path.startsWith('/flowable') && !path.endsWith('getToken')
        ? (['saasToken', 'accessToken'] as const)
        : (['accessToken', 'saasToken'] as const);
    for (const token of ['', owner[other], signedOut[own]]) {
      const address = `${service.httpUrl}${path}?userId=${owner.id}&token=${token}`;
      if (!(await isTurnedAway(method, address, token))) admitted.push(route);
    }
  }
  expect([...new Set(admitted)]).toEqual([]);
});

async function isTurnedAway(method: string, address: string, token = ''): Promise<boolean> {
  if (method === 'WS') {
    const socket = new WebSocket(address.replace('http', 'ws'));
    return Promise.race([
      once(socket, 'close').then(([code]) => code >= 4000),
      once(socket, 'message').then(() => false),
    ]);
  }
  const reply = await fetch(address, { method, headers: { Authorization: `Bearer ${token}` } });
  await reply.arrayBuffer();
  return reply.status === 401 || reply.status === 403;
}

const OUTSIDERS = ['stranger', 'rival', 'pretender', 'leaver', 'removed'] as const;

test.each([
  ['a company', FOR_COLLEAGUES, OUTSIDERS],
  ['its administrators', FOR_ANY_ADMINISTRATOR, ['stranger', 'leaver', 'colleague'] as const],
  ['one person', FOR_THE_OWNER, [...OUTSIDERS, 'colleague'] as const],
])('what belongs to %s is neither shown to others nor changed by them', async (_, rows, others) => {
  const faults: string[] = [];
  for (const attempt of rows) {
    const { request } = spelledOut(attempt, scene.owner);
    const outcomes = [];
    for (const other of others)
      outcomes.push({ other, ...(await outcomeOf(attempt, scene[other])) });
    const owners = JSON.stringify(await outcomeOf(attempt, scene.owner));
    if (owners.includes('"status":5')) faults.push(`${request} fails for the owner`);
    for (const { other, ...outcome } of outcomes) {
      const { status, shown, hasStored } = outcome;
      // It holds their own entry alone: by that a phone learns that its user has left.
      if (other === 'leaver' && request.includes('getOrganizationMemberList')) {
        expect(shown).not.toContain(scene.owner.id);
      } else if (shown || hasStored || status >= 500) {
        faults.push(`${request} as ${other}: ${JSON.stringify(outcome)}`);
      } else if (JSON.stringify(outcome) === owners) {
        faults.push(`${request} proves nothing: ${other} and owner both get ${owners}`);
      }
    }
  }
  expect(faults).toEqual([]);
});

test('no command of the connection lets a stranger read or change a conversation', async () => {
  const { owner, stranger, ids } = scene;
  const { database, im } = service.context;
  const secret = '只给自己人看';
  for (const to of [{ groupId: ids.group }, { friendId: ids.friend }]) {
    im.post({ from: owner.id, to, content: secret, fingerprint: Object.values(to).join() });
  }
  const stored = () =>
    ['im_group', 'im_member', 'im_message', 'im_friend'].map(table =>
      database.prepare(`SELECT * FROM ${table}`, { readBigInts: true }).all(),
    );
  const before = stored();
  const login = { userId: stranger.id, token: stranger.accessToken };
  const phone = await TestPhone.logIn(service.imPort, login);
  const commands = Object.values(TypeuEnum).filter(typeu => typeof typeu === 'number');
  // Twice: what one command prepares, an earlier one may show.
  for (const typeu of [...commands, ...commands]) {
    for (const place of [{ groupId: ids.group }, { friendId: ids.friend }]) {
      await phone.ask(typeu, {
        ...place,
        fp: Object.values(place).join(),
        group: { id: ids.group, approval: 1 },
        to: ids.friend,
        username: ids.friend,
        usernames: [ids.friend],
        users: [stranger.id],
        applicant: stranger.id,
        status: 1,
        msgContent: '你好',
        top: 1,
        readMsgSeq: '1',
      });
    }
  }
  await phone.leave();
  expect(stored()).toEqual(before);
  expect(phone.packets.filter(({ dataContent }) => dataContent?.includes(secret))).toEqual([]);
});
