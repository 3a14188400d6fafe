/** Becoming friends, parting, and not wanting to hear from somebody. */

import { extractPureUserId } from '../../src/core/ids';
import { MsgTypeCode } from '../../src/core/messages/kinds';
import { asInteger, asList, asNumber, asText } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { companiesOf } from '../accounts/companies';
import { customersOf } from '../company/customers';
import type { Context } from '../context';
import type { Command, Handlers } from '../im/connection/commands';
import { isClosed, nameOf } from '../people/people';
import { dailyAllowance } from '../records/allowance';
import { Refusal } from '../replies';
import { ApplicationStatus, CustomerStatus, friendshipsOf } from './friendships';

const DAILY_APPLICATIONS = 50;
/** Characters. It stands in the list of somebody who has not asked for it. */
const LONGEST_GREETING = 50;
/** Phones know this text and show it. */
const TOO_MANY_APPLICATIONS = '今日添加好友次数已达上限，请明天再试';

export function friendHandlers(context: Context): Handlers {
  const { accounts, im } = context;
  const friendships = friendshipsOf(context);
  const customers = customersOf(context);
  const applications = dailyAllowance(context, 'friend_applications', DAILY_APPLICATIONS);

  function apply({ userId, fields }: Command): void {
    const receiver = extractPureUserId(asText(fields.username));
    const customerStatus = asInteger(fields.customerStatus, 0, CustomerStatus.customerOnly) ?? 0;
    const account = accounts.byId(receiver);
    if (!account || isClosed(account)) throw new Refusal('404', '用户不存在');
    if (receiver === userId) throw new Refusal('400', '不能添加自己为好友');
    if (friendships.hasBlocked(receiver, userId)) throw new Refusal('403', '对方拒绝了你的申请');
    // Whoever asks for somebody wants to hear from them.
    friendships.setBlocked(userId, receiver, false);
    // Whoever shows a code has said yes already.
    const customerCode = asText(fields.customerHashId);
    if (customerCode) {
      const areNew = !friendships.areFriends(userId, receiver);
      customers.addByCode(customerCode, userId);
      if (areNew && friendships.areFriends(userId, receiver)) openConversation(userId, receiver);
      return;
    }
    if (customerStatus === 0 && friendships.areFriends(userId, receiver)) {
      if (friendships.listsAsFriend(userId, receiver)) {
        throw new Refusal('409', '对方已经是你的好友');
      }
      customers.addAsFriend(userId, receiver);
      return;
    }
    const message = [...(asText(fields.message) ?? '')].slice(0, LONGEST_GREETING).join('');
    const tenantId = customerStatus === 0 ? null : (asText(fields.tenantId) ?? '');
    if (tenantId !== null) companiesOf(context).require(userId, tenantId);
    const application = { applicant: userId, receiver, message, customerStatus, tenantId };
    const isNew = !friendships.isWaiting(application);
    if (isNew && !applications.take(userId)) {
      im.send([userId], TypeuEnum.FRIEND_APPLY, TOO_MANY_APPLICATIONS);
      return;
    }
    friendships.apply(application);
    // Asked again, it stands in their list already.
    if (!isNew) return;
    tell(receiver, TypeuEnum.FRIEND_APPLY, { userId, message, nickname: nameOf(accounts, userId) });
  }

  function decide({ userId, fields }: Command): void {
    const applicant = extractPureUserId(asText(fields.username));
    const accepted = asNumber(fields.status) === ApplicationStatus.accepted;
    if (accepted) friendships.refuseWhoIsBlocked(userId, [applicant]);
    const application = friendships.settle(applicant, userId, { accepted });
    if (!application) throw new Refusal('404', '该申请不存在或已处理');
    if (accepted) {
      const areNew = !friendships.areFriends(applicant, userId);
      if (application.tenantId) customers.add(applicant, userId, application.tenantId);
      else if (areNew) friendships.befriend(applicant, userId);
      if (areNew) openConversation(userId, applicant);
    }
    for (const [id, other] of [
      [applicant, userId],
      [userId, applicant],
    ] as const) {
      tell(id, TypeuEnum.FRIEND_HANDLE, { userId: other, status: asNumber(fields.status) });
    }
  }

  /** From its first line the other one learns that somebody has said yes. */
  function openConversation(userId: string, other: string): void {
    const content = '你们已成为好友，现在可以开始聊天了';
    im.post({ from: userId, to: { friendId: other }, kind: MsgTypeCode.action, content });
  }

  function part({ userId, fields }: Command): void {
    const other = extractPureUserId(asText(fields.username));
    const wereFriends = friendships.areFriends(userId, other);
    friendships.part(userId, other);
    im.hide(userId, { friendId: other });
    if (wereFriends) tell(other, TypeuEnum.FRIEND_DELETE, { userId });
    tell(userId, TypeuEnum.FRIEND_DELETE, { userId: other });
  }

  const block =
    (on: boolean) =>
    ({ userId, login, fields }: Command): void => {
      for (const id of asList(fields.name)) {
        friendships.setBlocked(userId, extractPureUserId(asText(id)), on);
      }
      friendships.announce(userId, { except: login });
    };

  const tell = (userId: string, typeu: TypeuEnum, payload: Record<string, unknown>) =>
    im.send([userId], typeu, payload);

  return {
    [TypeuEnum.FRIEND_APPLY]: apply,
    [TypeuEnum.FRIEND_HANDLE]: decide,
    [TypeuEnum.FRIEND_DELETE]: part,
    [TypeuEnum.FRIEND_TO_BLACK_LIST]: block(true),
    [TypeuEnum.FRIEND_REMOVE_BLACK_LIST]: block(false),
  };
}
