/** What the contacts screens ask for over HTTP. */

import type { SQLOutputValue } from 'node:sqlite';
import { asText, type Fields } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import { companiesOf } from '../accounts/companies';
import type { Account, Accounts, Api, Context } from '../context';
import { hashIdsOf } from '../people/hashIds';
import { exactId, findPerson, isClosed, isPersona } from '../people/people';
import { dailyAllowance } from '../records/allowance';
import { pageOf } from '../records/paging';
import { bodyOf, Refusal, success } from '../replies';
import { ApplicationStatus, friendshipsOf } from './friendships';

/** Far more than people can be asked to be friends. Whoever tries all numbers would know everybody. */
const DAILY_SEARCHES = 300;

export function addFriendRoutes(api: Api, context: Context): void {
  const { database, accounts } = context;
  const friendships = friendshipsOf(context);

  const searches = dailyAllowance(context, 'people_searches', DAILY_SEARCHES);
  function countSearch({ id }: Account): void {
    if (searches.take(id)) return;
    throw new Refusal('000429', '今天查找的次数过多，请明天再试');
  }

  api.get('/friend/searchFriend', request => {
    countSearch(request.var.account);
    const keyword = request.req.query('keyword')?.trim() ?? '';
    const [found] = [...accounts.search(keyword), ...accounts.search(bareNumber(keyword))];
    return success(briefly(found, bareNumber(keyword)));
  });

  api.get('/friend/getFriendByPhone', request => {
    countSearch(request.var.account);
    const phone = bareNumber(request.req.query('phone') ?? '');
    return success(briefly(accounts.byPhone(phone), phone));
  });

  api.get('/friend/getUserByHashId', request => {
    const id = hashIdsOf(context).resolve(request.req.query('hashid') ?? '');
    const account = id ? accounts.byId(id) : undefined;
    return success(briefly(account && !isClosed(account) ? account : undefined));
  });

  api.get('/friend/getFriendBasicProfile', request => {
    const { username, phone = '' } = request.req.query();
    if (username === undefined) countSearch(request.var.account);
    const id = username ?? accounts.byPhone(bareNumber(phone))?.id ?? '';
    const person = findPerson(accounts, id);
    const isFriend = friendships.areFriends(request.var.account.id, id);
    if (!person || (isPersona(person) && !isFriend)) throw new Refusal('000404', '用户不存在');
    const { nickname, name, avatar, account, city, signature, roleId } = person;
    return success({
      id: exactId(id),
      username: id,
      nickname,
      realName: isFriend || id === request.var.account.id ? name : '',
      avatar,
      account,
      city,
      signature,
      isFriend,
      isBlocked: friendships.hasBlocked(request.var.account.id, id),
      roleId,
    });
  });

  const applications = database.prepare(
    `SELECT id, applicant, message, status, customer_status, tenant_id, created_at
     FROM im_friend_application WHERE receiver = ? ORDER BY id DESC`,
  );
  const isWaiting = ({ status }: Row) => status === ApplicationStatus.waiting;
  /** Without those that wait in vain: of closed accounts, or where one has blocked the other by now. */
  const applicationsTo = (userId: string) =>
    applications.all(userId).filter(row => {
      const applicant = String(row.applicant);
      const isVain =
        isClosed(accounts.byId(applicant)) ||
        friendships.hasBlocked(userId, applicant) ||
        friendships.hasBlocked(applicant, userId);
      return !isWaiting(row) || !isVain;
    });
  api.get('/friend/getFriendApplyCount', request =>
    success(applicationsTo(request.var.account.id).filter(isWaiting).length),
  );
  api.post('/friend/getFriendApplyPage', async request => {
    const rows = applicationsTo(request.var.account.id);
    return success(pageOfPeople(rows, await bodyOf(request), row => toApplication(row, context)));
  });

  const friends = database.prepare(
    `SELECT id, friend_id, remark, star, customer_status, tenant_id, created_at,
       EXISTS (SELECT 1 FROM im_blocked b
               WHERE b.user_id = f.user_id AND b.blocked_id = f.friend_id) AS blocked
     FROM im_friend f WHERE user_id = ? ORDER BY f.id`,
  );
  api.post('/friend/getFriendPage', async request => {
    const rows = friends.all(request.var.account.id);
    return success(pageOfPeople(rows, await bodyOf(request), row => toFriend(row, accounts)));
  });

  const setFriend = (column: 'remark' | 'star') =>
    database.prepare(`UPDATE im_friend SET ${column} = ? WHERE user_id = ? AND friend_id = ?`);
  const [setRemark, setStar] = [setFriend('remark'), setFriend('star')];
  function noteChange({ id }: Account, { changes }: { changes: number | bigint }): void {
    if (!changes) throw new Refusal('000404', '对方不是你的好友');
    friendships.announce(id);
  }
  api.post('/friend/editFriendRemark', async request => {
    const { friendId, remark } = await bodyOf(request);
    const changed = setRemark.run(
      asText(remark) ?? '',
      request.var.account.id,
      asText(friendId) ?? '',
    );
    return success(noteChange(request.var.account, changed));
  });
  api.get('/friend/editFriendStarTag', request => {
    const { friendId = '', starMark } = request.req.query();
    const changed = setStar.run(starMark === '1' ? 1 : 0, request.var.account.id, friendId);
    return success(noteChange(request.var.account, changed));
  });
}

/** Address books hold numbers as people write them: "+86 138-0013-8000". */
const bareNumber = (written: string) =>
  written.replace(/[\s\p{Pd}\p{Cf}().]/gu, '').replace(/^(\+|00)?86(?=\d{11}$)/, '');

/** The phone number only for who searched by it, the real name for nobody: friends are told it. */
function briefly(account: Account | undefined, keyword?: string) {
  if (!account) return null;
  const { id, nickname, avatar } = account;
  const phone = account.phone === keyword ? keyword : '';
  return { username: id, nickname, phone, avatar, realName: '', account: account.account };
}

type Row = Record<string, SQLOutputValue>;

/** Everything when there is no keyword, else who is called like it. */
function pageOfPeople<Item extends { nickname: string; remark: string }>(
  rows: Row[],
  { keyword, ...page }: Fields,
  read: (row: Row) => Item,
): { data: Item[]; total: number } {
  const wanted = asText(keyword)?.trim().toLowerCase() ?? '';
  const matches = ({ nickname, remark }: Item) =>
    `${nickname}\n${remark}`.toLowerCase().includes(wanted);
  const matching = wanted ? rows.filter(row => matches(read(row))) : rows;
  const { data, total } = pageOf(matching, page);
  return { data: data.map(read), total };
}

function toApplication(row: Row, context: Context) {
  const person = findPerson(context.accounts, String(row.applicant));
  return {
    id: BigInt(String(row.id)),
    userId: String(row.applicant),
    remark: '',
    nickname: person?.nickname ?? '',
    avatar: person?.avatar ?? '',
    message: String(row.message),
    status: Number(row.status),
    customerStatus: Number(row.customer_status),
    companyName: companiesOf(context).byTenant(String(row.tenant_id))?.name ?? '',
    createdAt: beijingTime(Number(row.created_at)),
  };
}

function toFriend(row: Row, accounts: Accounts) {
  const friendId = String(row.friend_id);
  const person = accounts.byId(friendId);
  return {
    id: BigInt(String(row.id)),
    friendId,
    username: friendId,
    nickname: person?.nickname ?? '',
    avatar: person?.avatar ?? '',
    phone: person?.phone ?? '',
    signature: person?.signature ?? '',
    roleId: person?.roleId,
    remark: String(row.remark),
    status: row.blocked === 1 ? 0 : 1,
    starMark: Number(row.star),
    customerStatus: Number(row.customer_status),
    tenantId: row.tenant_id === null ? undefined : String(row.tenant_id),
    createdAt: beijingTime(Number(row.created_at)),
  };
}
