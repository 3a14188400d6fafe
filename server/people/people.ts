/** What others see of a user or of one of the service's own assistants. */

import { asTextList } from '../../src/core/read';
import { isAiAssistantRole, OPEN_BOT_ROLE_ID, UserRoleEnum } from '../../src/im/people/bots';
import type { Account, Accounts } from '../context';
import { APPLICATION_BOTS } from '../groups/robots/catalogue';
import { Refusal } from '../replies';

export const CUSTOMER_SERVICE = 'bot_cs';

/** Assistants have no phone: they can be written to without being a friend. */
const ASSISTANTS = new Map<string, { nickname: string; roleId: number }>([
  [CUSTOMER_SERVICE, { nickname: '澄语客服', roleId: 1 }],
  ['bot_message', { nickname: '消息助手', roleId: 2 }],
  ['bot_logistics', { nickname: '物流助手', roleId: 3 }],
  ['bot_tenant', { nickname: '商家助手', roleId: 4 }],
  ['bot_file', { nickname: '文件助手', roleId: 5 }],
  ['bot_order', { nickname: '订单助手', roleId: 6 }],
  ['bot_operate', { nickname: '运营助手', roleId: 7 }],
]);

/** They speak in groups only. */
const BOTS = new Map<string, { nickname: string; roleId: number }>(
  APPLICATION_BOTS.map(bot => [
    bot.botUsername,
    { nickname: bot.displayName, roleId: OPEN_BOT_ROLE_ID },
  ]),
);

export const isAssistant = (id: string) => ASSISTANTS.has(id);

/** Its name stays for the conversations of others, but nobody is behind it. */
export const isClosed = (account: Account | undefined) => account?.phone === '';

export type Person = Omit<Account, 'id' | 'phone'>;

/** Made by a user, and shown to nobody else. */
export const isPersona = (person: Person | undefined) =>
  person?.roleId === UserRoleEnum.ROLE_PERSONA || isAiAssistantRole(person?.roleId);

export function findPerson(accounts: Accounts, id: string): Person | undefined {
  const assistant = ASSISTANTS.get(id) ?? BOTS.get(id);
  if (!assistant) return accounts.byId(id);
  return { ...assistant, name: '', avatar: '', account: id, city: '', signature: '' };
}

const NOBODY = '已注销用户';

export const nameOf = (accounts: Accounts, id: string) =>
  findPerson(accounts, id)?.nickname ?? NOBODY;

export const MOST_PICTURES = 9;

/** Of a group that has none of its own: those of its first members, which phones show as a grid. */
export function pictureOf(accounts: Accounts, memberIds: readonly string[]): string {
  const pictures = memberIds.flatMap(id => findPerson(accounts, id)?.avatar || []);
  // With a single one the group would look like the chat with that person.
  return pictures.length > 1 ? pictures.slice(0, MOST_PICTURES).join(',') : '';
}

/** All that a stranger gets to know of somebody. */
export function showPerson(accounts: Accounts, userId: string) {
  const { nickname = NOBODY, avatar = '' } = findPerson(accounts, userId) ?? {};
  return { userId, nickname, avatar };
}

/** Ids of people and groups travel as numbers with all their digits, those of assistants as text. */
export const exactId = (id: string): bigint | string => (/^\d+$/.test(id) ? BigInt(id) : id);

/** Those whom a request names for a task or a schedule, each once; only who has a phone takes part. */
export function peopleNamed(accounts: Accounts, ids: unknown): string[] {
  const named = [...new Set(asTextList(ids))];
  if (named.some(id => !findPerson(accounts, id))) throw new Refusal('000400', '所选成员不存在');
  return named.filter(id => accounts.byId(id)?.phone);
}
