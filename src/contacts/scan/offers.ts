/** What each of the app's own codes offers to whoever scans it. Nothing happens before they agree. */
import { authApi } from '../../auth/authApi';
import { groupApi } from '../../im/groups/groupApi';
import { joinGroup } from '../../im/groups/groupCommands';
import { findGroup } from '../../im/groups/groupStore';
import { refreshGroups } from '../../im/groups/groupSync';
import { customerApi } from '../../im/organizations/customerApi';
import { friendApi } from '../../im/people/friendApi';
import { APPLICATION_SENT, CUSTOMER_GREETING, GREETING, sendApplication } from '../application';
import type { QrLink } from './scanned';

export type Next = 'scan on' | 'leave' | { groupId: string; name: string };

/** What is said at the end, if anything, and where the person is afterwards. */
export interface Ending {
  notice?: [title: string, text: string, button?: string];
  next: Next;
}

export interface Offer {
  title: string;
  question: string;
  /** The button that agrees. */
  yes: string;
  accept(): Promise<Ending>;
  /** When `accept` rejects; the server's own words go before `text`. */
  failure: { title: string; text: string; leaves?: true };
}

/** Null when the code stands for nothing any more. */
export const offerOf = ({ kind, value }: QrLink): Promise<Offer | null> => OFFERS[kind](value);

export const EXPIRED: Record<QrLink['kind'], string> = {
  login: '二维码已失效，请在桌面端刷新',
  group: '群二维码已失效，请重新生成',
  customer: '客户邀请二维码已失效，请让对方重新生成',
  user: '用户不存在或二维码已失效',
};

const OFFERS = { login, group, customer, user };

async function login(qrToken: string): Promise<Offer> {
  return {
    title: '桌面端登录确认',
    question: '确认在桌面端登录？',
    yes: '确认',
    async accept() {
      await authApi.confirmQrLogin(qrToken);
      return { notice: ['登录成功', '桌面端已成功登录'], next: 'leave' };
    },
    failure: { title: '登录失败', text: '请重试', leaves: true },
  };
}

async function group(hashId: string): Promise<Offer | null> {
  const found = await groupApi.getGroupByHashId(hashId);
  if (!found) return null;
  const { id: groupId, groupName: name } = found;
  // They may have joined it on another phone a moment ago.
  if (!findGroup(groupId)) await refreshGroups().catch(() => {});
  const isMember = findGroup(groupId) !== undefined;
  return {
    ...(isMember
      ? { title: '提示', question: `你已在「${name}」中`, yes: '进入群聊' }
      : { title: '加入群聊', question: `确认加入「${name}」？`, yes: '加入' }),
    async accept() {
      if (isMember || (await joinGroup(groupId))) return { next: { groupId, name } };
      return { notice: ['提示', '已提交入群申请，请等待管理员审核'], next: 'leave' };
    },
    failure: { title: '加入群聊失败', text: '请检查网络连接后重试' },
  };
}

async function customer(customerHashId: string): Promise<Offer | null> {
  const inviter = await customerApi.getUserByCustomerHashId(customerHashId);
  if (!inviter) return null;
  const { username, nickname, companyName, isFriend, orgId } = inviter;
  return {
    title: [companyName, nickname || username].filter(Boolean).join('\n'),
    ...(isFriend
      ? { question: '是否同意成为对方的客户？', yes: '同意' }
      : { question: '扫码加入为对方客户？将发送好友申请', yes: '申请' }),
    async accept() {
      if (isFriend) await customerApi.acceptCustomerInvite(username, orgId);
      else await sendApplication(username, CUSTOMER_GREETING, undefined, { customerHashId });
      return { notice: ['成功', '你已成为对方的客户'], next: 'leave' };
    },
    failure: { title: '失败', text: isFriend ? '操作失败，请重试' : '发送失败，请重试' },
  };
}

async function user(hashId: string): Promise<Offer | null> {
  const found = await friendApi.getUserByHashId(hashId);
  if (!found?.username) return null;
  const { username, nickname, realName } = found;
  return {
    title: '添加好友',
    question: `确认向「${nickname || realName || username}」发送好友申请？`,
    yes: '发送申请',
    async accept() {
      await sendApplication(username, GREETING, hashId);
      return { notice: ['提示', APPLICATION_SENT, '返回'], next: 'leave' };
    },
    failure: { title: '发送失败', text: '请检查网络连接后重试' },
  };
}
