/** Who is whose friend, who asked to be one, and who wants nothing to do with whom. */
import { TypeuEnum } from '../../src/im/connection/protocol';
import { companiesOf } from '../accounts/companies';
import { shared } from '../feature';
import type { Login } from '../im/connection/logins';
import { isAssistant, isClosed, isPersona, nameOf } from '../people/people';
import { Refusal } from '../replies';
import { SCHEMA } from './schema';

export const ApplicationStatus = { waiting: 0, accepted: 1, refused: 2 } as const;

interface Application {
  applicant: string;
  receiver: string;
  message: string;
  /** 2 invites the receiver to become a customer of the applicant's company. */
  customerStatus: number;
  tenantId: string | null;
}

/** How somebody appears in a friend list. */
export const CustomerStatus = { friend: 0, friendAndCustomer: 1, customerOnly: 2 } as const;

export const friendshipsOf = shared(context => {
  const { database, nextId, now } = context;
  database.exec(SCHEMA);
  const friend = database.prepare(
    'SELECT remark, customer_status FROM im_friend WHERE user_id = ? AND friend_id = ?',
  );
  const friendIds = database.prepare('SELECT friend_id FROM im_friend WHERE user_id = ?');
  const addFriend = database.prepare(
    `INSERT INTO im_friend (id, user_id, friend_id, customer_status, tenant_id, created_at)
     VALUES (?, ?, ?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET customer_status = excluded.customer_status,
       tenant_id = coalesce(excluded.tenant_id, tenant_id)`,
  );
  const removeFriend = database.prepare(
    'DELETE FROM im_friend WHERE user_id = ? AND friend_id = ?',
  );
  const addBlock = database.prepare('INSERT OR IGNORE INTO im_blocked VALUES (?, ?)');
  const removeBlock = database.prepare(
    'DELETE FROM im_blocked WHERE user_id = ? AND blocked_id = ?',
  );
  const block = database.prepare('SELECT 1 FROM im_blocked WHERE user_id = ? AND blocked_id = ?');
  const addApplication = database.prepare(
    `INSERT OR REPLACE INTO im_friend_application
       (id, applicant, receiver, message, status, customer_status, tenant_id, created_at)
     VALUES (?, ?, ?, ?, ${ApplicationStatus.waiting}, ?, ?, ?)`,
  );
  const settleApplication = database.prepare(
    `UPDATE im_friend_application SET status = ?
     WHERE applicant = ? AND receiver = ? AND status = ${ApplicationStatus.waiting}
     RETURNING customer_status, tenant_id`,
  );
  const settleBetween = database.prepare(
    `UPDATE im_friend_application SET status = ${ApplicationStatus.accepted}
     WHERE status = ${ApplicationStatus.waiting} AND (tenant_id IS NULL OR tenant_id = :tenantId)
       AND (applicant, receiver) IN (VALUES (:one, :other), (:other, :one))`,
  );
  const waiting = database.prepare(
    `SELECT 1 FROM im_friend_application WHERE status = ${ApplicationStatus.waiting}
       AND applicant = ? AND receiver = ? AND customer_status = ? AND tenant_id IS ?`,
  );

  const customers = database.prepare(
    `SELECT id, user_id, friend_id, customer_status, tenant_id, created_at FROM im_friend
     WHERE customer_status > 0 AND (tenant_id = :tenantId OR user_id = :ownerId) ORDER BY id DESC`,
  );

  const areFriends = (userId: string, other: string) => friend.get(userId, other) !== undefined;
  const hasBlocked = (userId: string, other: string) => block.get(userId, other) !== undefined;

  return {
    areFriends,
    hasBlocked,

    /** Whether the other stands among this person's contacts, not only among their customers. */
    listsAsFriend(userId: string, other: string): boolean {
      const row = friend.get(userId, other);
      return row !== undefined && row.customer_status !== CustomerStatus.customerOnly;
    },

    /** Whether this person's phone may say that the other has planned something for them. */
    hearsFrom: (userId: string, other: string) =>
      !hasBlocked(userId, other) &&
      (areFriends(userId, other) || companiesOf(context).areColleagues(userId, other)),

    remarkOf: (userId: string, other: string) => String(friend.get(userId, other)?.remark ?? ''),
    idsOf: (userId: string): string[] => friendIds.all(userId).map(row => String(row.friend_id)),

    /** Each other's friend; an application for customers makes the receiver a customer. */
    befriend(applicant: string, receiver: string, application?: AcceptedApplication): void {
      const isCustomer = application?.customerStatus === CustomerStatus.customerOnly;
      const status = !isCustomer
        ? CustomerStatus.friend
        : areFriends(applicant, receiver)
          ? CustomerStatus.friendAndCustomer
          : CustomerStatus.customerOnly;
      const tenantId = application?.tenantId ?? null;
      addFriend.run(nextId(), applicant, receiver, status, tenantId, now());
      if (!areFriends(receiver, applicant)) {
        addFriend.run(nextId(), receiver, applicant, CustomerStatus.friend, null, now());
      }
      // However they came together: nobody has to answer any more.
      settleBetween.run({ one: applicant, other: receiver, tenantId });
    },

    /** Those of a whole tenant, or those of one person in all tenants; the newest first. */
    customers: (whose: { tenantId: string } | { ownerId: string }) =>
      customers.all(whose).map(row => ({
        id: String(row.id),
        ownerId: String(row.user_id),
        userId: String(row.friend_id),
        status: Number(row.customer_status),
        tenantId: String(row.tenant_id),
        createdAt: Number(row.created_at),
      })),

    part(userId: string, other: string): void {
      removeFriend.run(userId, other);
      removeFriend.run(other, userId);
    },

    setBlocked(userId: string, other: string, on: boolean): void {
      (on ? addBlock : removeBlock).run(userId, other);
    },

    /** Has the person's phones read their friends and conversations again. */
    announce(userId: string, options?: { except: Login }): void {
      const status = ApplicationStatus.accepted;
      context.im.send([userId], TypeuEnum.FRIEND_HANDLE, { status }, options);
    },

    apply({ applicant, receiver, message, customerStatus, tenantId }: Application): void {
      addApplication.run(
        ...[nextId(), applicant, receiver, message, customerStatus, tenantId, now()],
      );
    },

    /** Whether the same was asked before. Its words may have been others. */
    isWaiting: ({ applicant, receiver, customerStatus, tenantId }: Omit<Application, 'message'>) =>
      waiting.get(applicant, receiver, customerStatus, tenantId) !== undefined,

    /** Undefined when nobody waits for this decision. */
    settle(
      applicant: string,
      receiver: string,
      { accepted }: { accepted: boolean },
    ): AcceptedApplication | undefined {
      const status = accepted ? ApplicationStatus.accepted : ApplicationStatus.refused;
      const row = settleApplication.get(status, applicant, receiver);
      return (
        row && {
          customerStatus: Number(row.customer_status),
          tenantId: row.tenant_id === null ? null : String(row.tenant_id),
        }
      );
    },

    /** Nobody is put into a group, a task or anything else by somebody whom they have blocked. */
    refuseWhoIsBlocked(userId: string, by: readonly string[]): void {
      const names = by.filter(id => hasBlocked(id, userId)).map(id => nameOf(context.accounts, id));
      if (names.length > 0) throw new Refusal('000403', `${names.join('、')}拒绝了你的请求`);
    },

    /** Why this message can't go to that person; undefined when it can. */
    refusalToWrite(from: string, to: string): string | undefined {
      if (isAssistant(to) || isAssistant(from)) return undefined;
      const receiver = context.accounts.byId(to);
      if (isClosed(receiver) && !isPersona(receiver)) return '对方账号已注销';
      if (hasBlocked(to, from)) return '消息已被对方拒收';
      return areFriends(from, to) ? undefined : '对方还不是你的好友，请先发送好友申请';
    },
  };
});

type AcceptedApplication = Pick<Application, 'customerStatus' | 'tenantId'>;
