import { once } from 'node:events';
import { request } from 'node:http';
import { parseJson } from '../../src/core/json';
import { asFields, asText } from '../../src/core/read';
import { HOUR, MINUTE } from '../../src/core/time/durations';
import { type Service, startService } from '../service';
import { TestPhone } from '../testing/testPhone';
import { companiesOf } from './companies';

const ZHANG_WEI = { phone: '13800000001', password: 'demo1234' };

let service: Service;
let time: number;

beforeEach(async () => {
  time = Date.parse('2026-03-02T09:00:00+08:00');
  service = await startService({ clock: () => time });
});
afterEach(() => service.stop());

interface Sent {
  token?: unknown;
  tenant?: string;
  body?: unknown;
}

async function call(method: 'GET' | 'POST', path: string, { token, tenant, body }: Sent = {}) {
  const response = await fetch(service.httpUrl + path, {
    method,
    headers: {
      ...(token !== undefined && { Authorization: `Bearer ${token}` }),
      ...(tenant && { 'X-Tenant-Id': tenant }),
    },
    ...(body !== undefined && { body: JSON.stringify(body) }),
  });
  const reply = asFields(parseJson(await response.text()));
  return {
    status: response.status,
    code: reply.code,
    value: asFields(reply.value ?? reply.data),
    reply,
  };
}

const get = (path: string, sent?: Sent) => call('GET', path, sent);
const post = (path: string, body: unknown, sent?: Sent) => call('POST', path, { ...sent, body });
const signIn = async (person = ZHANG_WEI) => (await post('/api/auth/login', person)).value;

/** Solves a captcha and reads the SMS, as a person does. */
async function smsCode(phone: string, type: string): Promise<string | undefined> {
  time += MINUTE;
  const { captchaId } = (await get('/api/auth/captcha/v2')).value;
  const captchaCode = service.captchaAnswer(asText(captchaId));
  await post('/api/auth/sendSmsCode', { phone, type, captchaKey: captchaId, captchaCode });
  return service.lastSmsCode(phone);
}

test('a password signs in; the token names the user by an id of 19 digits', async () => {
  expect(await post('/api/auth/login', { ...ZHANG_WEI, password: 'wrong' })).toMatchObject({
    status: 200,
    code: '000221',
  });
  const { accessToken } = await signIn();
  const subject = JSON.parse(atob(String(accessToken).split('.')[1] ?? '')).sub;

  const { value, reply } = await get('/api/user/getUserDetail', { token: accessToken });

  expect(reply.code).toBe('000000');
  expect(value).toMatchObject({ id: subject, username: subject, nickname: '张伟' });
  expect(subject).toMatch(/^\d{19}$/);
});

test('an access token expires, and a refresh token renews it', async () => {
  const first = await signIn();
  time += 2 * HOUR;
  expect(await get('/api/user/getUserDetail', { token: first.accessToken })).toMatchObject({
    status: 401,
    code: '000101',
  });

  const renewed = await post('/api/auth/refresh', { refreshToken: first.refreshToken });

  expect(renewed.value.accessTokenExpiresAt).toBe(time + 2 * HOUR);
  const { accessToken: token } = renewed.value;
  expect(await get('/api/user/getUserDetail', { token })).toMatchObject({ code: '000000' });
});

test('a renewal whose answer was lost can be repeated, until the new token is used', async () => {
  const renew = (refreshToken: unknown, wish = {}) =>
    post('/api/auth/refresh', { refreshToken, ...wish });
  const { refreshToken: former } = await signIn();
  await renew(former, { workspaceMode: 'PERSONAL' });

  const { value } = await renew(former);
  expect(value.workspaceMode).toBe('ENTERPRISE');
  // The first request may also reach the service after its repetition.
  await renew(former);

  expect((await renew(value.refreshToken)).code).toBe('000000');
  expect(await renew(former)).toMatchObject({ status: 401, code: '000100' });
});

test.each([
  ['signing out', (own: Record<string, unknown>) => post('/api/auth/logout', own)],
  [
    'closing the account',
    (own: Record<string, unknown>) => get('/api/user/closeUser', { token: own.accessToken }),
  ],
  [
    'a new password',
    async () => {
      const { phone } = ZHANG_WEI;
      const code = await smsCode(phone, 'FORGET_PASSWORD');
      return post('/api/auth/updatePasswordByPhone', { phone, code, newPassword: 'new-secret' });
    },
  ],
])('%s ends every token of the session, and its connection', async (_, end) => {
  const session = await signIn();
  const userId = service.context.accounts.byPhone(ZHANG_WEI.phone)?.id ?? '';
  await TestPhone.logIn(service.imPort, { userId, token: String(session.accessToken) });
  await end(session);

  const main = await get('/api/user/getUserDetail', { token: session.accessToken });
  const saas = await get('/flowable/vey/current', { token: session.saasToken });
  const refresh = await post('/api/auth/refresh', { refreshToken: session.refreshToken });

  expect([main.status, saas.status, refresh.code]).toEqual([401, 401, '000100']);
  expect(service.context.im.isOnline(userId)).toBe(false);
});

test.each([
  ['made up', (token: string) => `${token.slice(0, -9)}${'x'.repeat(9)}`],
  ['for the other interface', (_: string, saasToken: string) => saasToken],
  ['missing', () => ''],
])('a token that is %s is refused', async (_, change) => {
  const { accessToken, saasToken } = await signIn();
  const token = change(String(accessToken), String(saasToken));
  expect((await get('/api/user/getUserDetail', { token })).status).toBe(401);
});

test('a captcha works once, whatever the answer, and not for ever', async () => {
  const send = async (captcha: { id: unknown; answer: string | undefined }) =>
    (
      await post('/api/auth/sendSmsCode', {
        phone: ZHANG_WEI.phone,
        type: 'DEFAULT',
        captchaKey: captcha.id,
        captchaCode: captcha.answer,
      })
    ).code;
  const newCaptcha = async () => {
    const { captchaId: id, image } = (await get('/api/auth/captcha/v2')).value;
    expect(image).toMatch(/^[\w+/]+=*$/);
    return { id, answer: service.captchaAnswer(asText(id)) };
  };

  const [used, guessed, old] = [await newCaptcha(), await newCaptcha(), await newCaptcha()];
  expect([await send(used), await send(used)]).toEqual(['000000', '000211']);
  expect([await send({ ...guessed, answer: 'x' }), await send(guessed)]).toEqual([
    '000212',
    '000211',
  ]);
  time += HOUR;
  expect(await send(old)).toBe('000211');
});

test('an SMS code signs in once, in time, and not after many guesses', async () => {
  const { phone } = ZHANG_WEI;
  const tryCode = async (code: unknown) =>
    (await post('/api/auth/loginBySms', { phone, code })).code;

  const code = await smsCode(phone, 'DEFAULT');
  expect([await tryCode(code), await tryCode(code)]).toEqual(['000000', '000213']);

  const late = await smsCode(phone, 'DEFAULT');
  time += HOUR;
  expect(await tryCode(late)).toBe('000213');

  const guessed = await smsCode(phone, 'DEFAULT');
  for (let guess = 0; guess < 5; guess += 1) await tryCode('none');
  expect(await tryCode(guessed)).toBe('000213');
  // Whoever goes on with it, or knows only the number, locks nobody out.
  for (let guess = 0; guess < 10; guess += 1) await tryCode(guessed);
  expect(await tryCode(await smsCode(phone, 'DEFAULT'))).toBe('000000');
});

test('new codes come with a pause, and bring no new guesses', async () => {
  const { phone } = ZHANG_WEI;
  const send = async (type = 'DEFAULT') =>
    (await post('/api/auth/sendVerificationSmsCode', { phone, type })).code;
  const tryCode = async (code: unknown) =>
    (await post('/api/auth/loginBySms', { phone, code })).code;

  const sent = [await send('UPDATE_PHONE'), await send(), await send()];
  expect(sent).toEqual(['000000', '000000', '000214']);
  // The phone offers another code after half a minute.
  time += 30_000;
  expect(await send()).toBe('000000');
  for (let guess = 0; guess < 10; guess += 1) {
    await smsCode(phone, 'DEFAULT');
    await tryCode('none');
  }
  expect(await tryCode(await smsCode(phone, 'DEFAULT'))).toBe('000215');
  time += 24 * HOUR;
  expect(await tryCode(await smsCode(phone, 'DEFAULT'))).toBe('000000');
});

test('wrong passwords close the door for a while, also when they come all at once', async () => {
  const guess = () => post('/api/auth/login', { ...ZHANG_WEI, password: 'wrong' });
  const replies = await Promise.all(Array.from({ length: 12 }, guess));
  expect(replies.filter(({ code }) => code === '000221')).toHaveLength(10);
  expect(await signIn()).toEqual({});
  time += 15 * MINUTE;
  expect(await signIn()).toHaveProperty('accessToken');
});

test('a new number registers, signs in and belongs to no company yet', async () => {
  const phone = '13912345678';
  const status = () => get(`/api/auth/getPhoneStatus?phone=${phone}&channelId=1`);
  expect((await status()).reply.value).toBe('UNREGISTER');

  const registration = { phone, smsCode: await smsCode(phone, 'DEFAULT'), nickname: '用户5678' };
  // Others would find it in their conversations, which then are too large to be sent.
  const endless = { ...registration, nickname: '长'.repeat(10_000) };
  expect((await post('/api/auth/register', endless)).code).toBe('000400');
  const { value } = await post('/api/auth/register', registration);

  expect(value.workspaceMode).toBe('PERSONAL');
  const detail = await get('/api/user/getUserDetail', { token: value.accessToken });
  expect(detail.value).toMatchObject({ phone, nickname: '用户5678' });
  expect((await status()).reply.value).toBe('REGISTER');
  expect((await post('/api/auth/register', registration)).code).toBe('000223');
});

test('whoever registers is called in their company what they call themselves, until it names them', async () => {
  const phone = '13912345679';
  const registration = { phone, smsCode: await smsCode(phone, 'DEFAULT') };
  const token = (await post('/api/auth/register', registration)).value.accessToken;
  const { accounts } = service.context;
  const companies = companiesOf(service.context);
  const person = accounts.byPhone(phone);
  if (!person) throw new Error('Not registered');
  const { tenantId } = companies.create('云帆', person);
  const nameThere = async (nickname: string) => {
    await get(`/api/user/updateUserNickname?nickname=${encodeURIComponent(nickname)}`, { token });
    return companies.member(tenantId, person.id)?.name;
  };
  expect(await nameThere('小陈')).toBe('小陈');
  expect(await nameThere('阿晨')).toBe('阿晨');
  companies.save({ ...companies.require(person.id, tenantId).member, name: '陈晨' });
  expect(await nameThere('晨晨')).toBe('陈晨');
});

test('a forgotten password is set anew with a code for that purpose only', async () => {
  const { phone } = ZHANG_WEI;
  const reset = async (code: unknown) =>
    (await post('/api/auth/updatePasswordByPhone', { phone, code, newPassword: 'new-secret' }))
      .code;

  expect(await reset(await smsCode(phone, 'DEFAULT'))).toBe('000213');
  const code = await smsCode(phone, 'FORGET_PASSWORD');
  // Somebody who knows the old one keeps trying meanwhile.
  const [answer, ...tries] = await Promise.all([
    reset(code),
    ...Array.from({ length: 8 }, () => signIn()),
  ]);
  expect(answer).toBe('000000');
  for (const { accessToken } of tries) {
    expect((await get('/api/user/getUserDetail', { token: accessToken })).status).toBe(401);
  }

  expect(await signIn()).toEqual({});
  expect(await signIn({ phone, password: 'new-secret' })).toHaveProperty('accessToken');
});

test.each([
  ['signing out', (refreshToken: unknown) => post('/api/auth/logout', { refreshToken })],
  [
    'leaving the company',
    async () => {
      const companies = companiesOf(service.context);
      const id = service.context.accounts.byPhone(ZHANG_WEI.phone)?.id ?? '';
      companies.remove(companies.require(id, 1001).member);
    },
  ],
])('a request that was begun before %s can’t be finished after it', async (_, leave) => {
  const { accessToken, refreshToken } = await signIn();
  const begun = request(`${service.httpUrl}/api/cloud-doc/spaces/team`, {
    method: 'POST',
    headers: {
      Authorization: `Bearer ${accessToken}`,
      'X-Tenant-Id': '1001',
      Expect: '100-continue',
    },
  });
  await once(begun, 'continue');
  await leave(refreshToken);
  begun.end('{"name":"资料"}');
  const [reply] = await once(begun, 'response');
  expect(reply.statusCode).toBe(401);
  reply.resume();
});

test('a session moves between its workspaces and never into a stranger’s company', async () => {
  const session = await signIn();
  const { saasCompanyId } = session;
  const refuse = await post('/api/auth/refresh', { ...session, companyId: 999 });
  expect(refuse.code).toBe('000205');

  const { refreshToken } = session;
  const personal = await post('/api/auth/refresh', { refreshToken, workspaceMode: 'PERSONAL' });
  expect(personal.value).not.toHaveProperty('saasToken');
  const stays = await post('/api/auth/refresh', { refreshToken: personal.value.refreshToken });
  expect(stays.value.workspaceMode).toBe('PERSONAL');
  const back = await post('/api/auth/refresh', {
    refreshToken: stays.value.refreshToken,
    companyId: saasCompanyId,
  });
  expect(back.value).toMatchObject({ workspaceMode: 'ENTERPRISE', saasCompanyId });
});

test('the company interface has its own token, for one tenant', async () => {
  const { accessToken } = await signIn();
  const own = await get('/api/user/getUserDetail', { token: accessToken });
  const tokenOf = (user: unknown) =>
    get(`/flowable/vey/getToken?veyUserId=${user}`, { token: accessToken });

  expect((await tokenOf('1234567890123456789')).status).toBe(403);
  const { value, code } = await tokenOf(own.value.username);
  expect(code).toBe(200);
  const { saasToken: token, tenantId } = value;

  const companies = await get('/flowable/vey/current', { token, tenant: String(tenantId) });
  expect(companies.reply.data).toEqual([expect.objectContaining({ name: '澄语科技' })]);
  expect((await get('/flowable/vey/current', { token, tenant: '7' })).status).toBe(403);
});

test('the main interface answers for the user’s own tenants', async () => {
  const { accessToken: token, saasTenantId } = await signIn();
  const detail = (tenant: string) => get('/api/user/getUserDetail', { token, tenant });
  const { id } = (await detail(String(saasTenantId))).value;

  expect((await detail(`-${id}`)).status).toBe(200);
  expect((await detail('-1234567890123456789')).status).toBe(403);
});

test('a changed profile is told to the other parts; the account name is set once', async () => {
  const { accessToken: token } = await signIn({ ...ZHANG_WEI, phone: '13800000004' });
  const changes: string[] = [];
  service.context.accounts.onChange(({ nickname, account }) => changes.push(nickname + account));
  const setAccount = async (name: string) =>
    (await call('POST', `/api/user/setAccount?account=${name}`, { token })).code;

  await get(`/api/user/updateUserNickname?nickname=${encodeURIComponent('小洋')}`, { token });
  expect([
    await setAccount('123456'),
    // Whoever searches for the other must not find this one.
    await setAccount('ZhangWei'),
    await setAccount('xiaoyang'),
    await setAccount('other-1'),
  ]).toEqual(['000206', '000225', '000000', '000226']);

  expect(changes).toEqual(['小洋', '小洋xiaoyang']);
});

test('a phone approves a desktop once', async () => {
  const { accessToken: token } = await signIn();
  const { qrcode } = (await post('/test/desktop', {})).reply;
  const qrToken = String(qrcode).replace('vey://login/', '');
  const confirm = async () =>
    (await post('/api/auth/qrLogin/confirm', { qrToken }, { token })).code;

  expect([await confirm(), await confirm()]).toEqual(['000000', '000231']);
  const desktop = await get(`/test/desktop?qrcode=${qrcode}`);
  expect(desktop.reply.userId).toBe(service.context.accounts.byPhone(ZHANG_WEI.phone)?.id);
});
