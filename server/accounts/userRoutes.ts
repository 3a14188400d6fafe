/** What the signed-in user sees and changes of the own account. */

import { asList, asText } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import { isDateKey } from '../../src/core/time/calendar';
import type { Account, Api, Context } from '../context';
import { hashIdsOf } from '../people/hashIds';
import { checkAvatar, checkName } from '../people/looks';
import { dailyAllowance } from '../records/allowance';
import { bodyOf, Refusal, success } from '../replies';
import { type AuthParts, mobileNumber } from './authRoutes';
import { meetProfilesOf } from './meetProfiles';

/** Of name and picture. The phones of all friends and fellow members ask for each. */
const DAILY_CHANGES = 30;

export function addUserRoutes(
  api: Api,
  context: Context,
  { accounts, sessions, verification }: AuthParts,
): void {
  const { database, now } = context;
  database.exec(`
    CREATE TABLE IF NOT EXISTS abuse_reports (
      account_id TEXT NOT NULL,
      at INTEGER NOT NULL,
      report TEXT NOT NULL
    )`);
  const meetProfiles = meetProfilesOf(context);

  api.get('/user/getUserDetail', request => {
    const { id, ...shown } = request.var.account;
    return success({ id: BigInt(id), username: id, email: '', ...shown, ...meetProfiles.get(id) });
  });

  const changes = dailyAllowance(context, 'profile_changes', DAILY_CHANGES);
  function changeLooks(
    { id }: Account,
    looks: Partial<Pick<Account, 'avatar' | 'nickname'>>,
  ): void {
    if (!changes.take(id)) throw new Refusal('000429', '今天修改过于频繁，请明天再试');
    accounts.change(id, looks);
  }

  api.get('/user/updateAvatar', request => {
    const avatar = checkAvatar(request.req.query('avatar') ?? '');
    changeLooks(request.var.account, { avatar });
    return success();
  });

  api.get('/user/updateUserNickname', request => {
    const nickname = request.req.query('nickname')?.trim();
    if (!nickname) throw new Refusal('000204', '昵称不能为空');
    changeLooks(request.var.account, { nickname: checkName(nickname) });
    return success();
  });

  api.get('/user/updateUserPhone', request => {
    const phone = mobileNumber(request.req.query('phone'));
    if (accounts.byPhone(phone)) throw new Refusal('000224', '该手机号已被使用');
    verification.useCode(phone, request.req.query('code') ?? '', ['UPDATE_PHONE']);
    accounts.change(request.var.account.id, { phone });
    return success();
  });

  api.post('/user/setAccount', request => {
    const account = request.req.query('account') ?? '';
    if (!/^(?=.*[A-Za-z])[\w-]{6,32}$/.test(account)) {
      throw new Refusal('000206', '澄语号须为 6-32 位字母、数字、_或-，并至少包含一个字母');
    }
    if (request.var.account.account) throw new Refusal('000226', '澄语号只能设置一次');
    if (accounts.byAccount(account)) throw new Refusal('000225', '该澄语号已被使用');
    accounts.change(request.var.account.id, { account });
    return success();
  });

  api.get('/user/closeUser', request => {
    const { id } = request.var.account;
    context.changes.run(() => accounts.close(id));
    sessions.closeAll(id);
    return success();
  });

  api.get('/user/getMyQrcode', request => {
    const { id, nickname, avatar } = request.var.account;
    return success({
      qrcode: `vey://user/${hashIdsOf(context).of(id)}`,
      userNickname: nickname,
      userAvatar: avatar,
    });
  });

  api.get('/user/getMeetProfile', request => {
    const profile = meetProfiles.get(request.var.account.id);
    return success({ set: profile !== undefined, ...profile });
  });

  api.post('/user/updateMeetProfile', async request => {
    const { gender, birthday } = await bodyOf(request);
    if (gender !== 'male' && gender !== 'female') throw new Refusal('000207', '请选择性别');
    if (!isDateKey(birthday) || birthday > beijingTime(now())) {
      throw new Refusal('000208', '请选择正确的生日');
    }
    if (!meetProfiles.set(request.var.account.id, gender, birthday)) {
      throw new Refusal('000105', '性别和生日只能设置一次');
    }
    return success();
  });

  api.post('/user/editReport', async request => {
    const { type, reasonType, customReason, relateId, source, evidenceImages } =
      await bodyOf(request);
    if (!asText(relateId)) throw new Refusal('000209', '缺少举报对象');
    const report = { type, reasonType, customReason, relateId, source };
    const images = asList(evidenceImages).map(asText);
    database
      .prepare('INSERT INTO abuse_reports VALUES (?, ?, ?)')
      .run(request.var.account.id, now(), JSON.stringify({ ...report, images }));
    return success();
  });
}
