/** Signing in, staying signed in and signing out. None of these asks for an access token. */

import { asOneOf, asText } from '../../src/core/read';
import { MINUTE } from '../../src/core/time/durations';
import { nextTurn } from '../beside/turns';
import type { Api, Context } from '../context';
import { checkName } from '../people/looks';
import type { PushService } from '../push';
import { bodyOf, Refusal, success } from '../replies';
import type { AccountStore } from './accounts';
import { limitGuesses } from './guesses';
import type { Sessions } from './sessions';
import type { Purpose, Verification } from './verification';

export interface AuthParts {
  accounts: AccountStore;
  sessions: Sessions;
  verification: Verification;
  phones: PushService;
}

export function addAuthRoutes(
  api: Api,
  { database, now }: Context,
  { accounts, sessions, verification, phones }: AuthParts,
): void {
  const passwordGuesses = limitGuesses(database, now, {
    secret: 'password',
    tries: 10,
    within: 15 * MINUTE,
    refusal: '密码错误次数过多，请 15 分钟后再试，或使用验证码登录',
  });

  function signIn(accountId: string, registerId: string | undefined) {
    const { session, reply } = sessions.open(accountId);
    if (registerId) phones.bind(registerId, session);
    return success({ ...reply, token: reply.accessToken });
  }

  api.post('/auth/login', async request => {
    const { phone, password, registerId } = await bodyOf(request);
    const account = accounts.byPhone(asText(phone) ?? '');
    if (account) passwordGuesses.count(account.phone);
    const isRight = account && (await accounts.hasPassword(account.id, asText(password) ?? ''));
    if (!isRight) throw new Refusal('000221', '手机号或密码错误');
    passwordGuesses.forgive(account.phone);
    return signIn(account.id, asText(registerId));
  });

  api.post('/auth/loginBySms', async request => {
    const { phone, code, registerId } = await bodyOf(request);
    const number = mobileNumber(phone);
    verification.useCode(number, asText(code) ?? '', ['DEFAULT']);
    const account = accounts.byPhone(number);
    if (!account) throw notRegistered();
    return signIn(account.id, asText(registerId));
  });

  /** With a password from the registration form, without one after the check of a phone number. */
  api.post('/auth/register', async request => {
    const { phone, smsCode, password, name, nickname, registerId } = await bodyOf(request);
    const number = mobileNumber(phone);
    const newPassword = password === undefined ? undefined : checkNewPassword(asText(password));
    if (accounts.byPhone(number)) throw registeredAlready();
    const shownName = checkName(asText(nickname) ?? asText(name) ?? `用户${number.slice(-4)}`);
    // A nickname is no real name, least of all one that was made up here.
    const realName = checkName(asText(name) ?? '');
    verification.useCode(number, asText(smsCode) ?? '', ['REGISTER', 'DEFAULT']);
    const account = accounts.create({ phone: number, nickname: shownName, name: realName });
    if (newPassword) await accounts.setPassword(account.id, newPassword);
    return signIn(account.id, asText(registerId));
  });

  api.post('/auth/refresh', async request => {
    const { refreshToken, companyId, tenantId, workspaceMode } = await bodyOf(request);
    return success(
      sessions.renew(asText(refreshToken) ?? '', {
        companyId: asText(companyId),
        tenantId: asText(tenantId),
        workspaceMode: asText(workspaceMode),
      }),
    );
  });

  api.post('/auth/logout', async request => {
    const { refreshToken } = await bodyOf(request);
    sessions.close(asText(refreshToken) ?? '');
    return success();
  });

  api.get('/auth/getPhoneStatus', request => {
    const isKnown = accounts.byPhone(mobileNumber(request.req.query('phone')));
    return success(isKnown ? 'REGISTER' : 'UNREGISTER');
  });

  // Drawing one takes a while, and anybody may ask.
  api.get('/auth/captcha/v2', async () => {
    await nextTurn();
    return success(verification.newCaptcha());
  });

  api.post('/auth/sendSmsCode', async request => {
    const { phone, captchaCode, captchaKey, type } = await bodyOf(request);
    const number = mobileNumber(phone);
    verification.checkCaptcha(asText(captchaKey) ?? '', asText(captchaCode) ?? '');
    const purpose = purposeOf(type);
    const isKnown = accounts.byPhone(number) !== undefined;
    if (purpose === 'FORGET_PASSWORD' && !isKnown) throw notRegistered();
    if (purpose === 'REGISTER' && isKnown) {
      throw registeredAlready();
    }
    if (purpose === 'UPDATE_PHONE' && isKnown) throw new Refusal('000224', '该手机号已被使用');
    verification.sendCode(number, purpose);
    return success();
  });

  api.post('/auth/sendVerificationSmsCode', async request => {
    const { phone, type } = await bodyOf(request);
    verification.sendCode(mobileNumber(phone), purposeOf(type));
    return success();
  });

  api.post('/auth/updatePasswordByPhone', async request => {
    const { phone, code, newPassword } = await bodyOf(request);
    const number = mobileNumber(phone);
    const account = accounts.byPhone(number);
    if (!account) throw notRegistered();
    const password = checkNewPassword(asText(newPassword));
    verification.useCode(number, asText(code) ?? '', ['FORGET_PASSWORD']);
    await accounts.setPassword(account.id, password);
    passwordGuesses.forgive(number);
    // Whoever knew the old password is out.
    sessions.closeAll(account.id);
    return success();
  });
}

const notRegistered = () => new Refusal('000222', '该手机号未注册');
const registeredAlready = () => new Refusal('000223', '该手机号已注册，请直接登录');

export function mobileNumber(value: unknown): string {
  const phone = asText(value) ?? '';
  if (!/^1[3-9]\d{9}$/.test(phone)) throw new Refusal('000201', '手机号格式不正确');
  return phone;
}

const PURPOSES: readonly Purpose[] = ['DEFAULT', 'REGISTER', 'FORGET_PASSWORD', 'UPDATE_PHONE'];

function purposeOf(type: unknown): Purpose {
  const purpose = asOneOf(type ?? 'DEFAULT', PURPOSES);
  if (!purpose) throw new Refusal('000202', '不支持的验证码类型');
  return purpose;
}

function checkNewPassword(password: string | undefined): string {
  if (!password || password.length < 6) throw new Refusal('000203', '密码至少需要 6 位');
  return password;
}
