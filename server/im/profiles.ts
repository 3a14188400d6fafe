import { TypeuEnum } from '../../src/im/connection/protocol';
import type { Account } from '../context';
import type { Friendships } from './friendships';
import type { ImContext } from './imContext';

/** Friends and fellow members show a new name or picture at once. */
export function tellOfProfileChanges(context: ImContext, friendships: Friendships): void {
  const fellows = context.database.prepare(
    `SELECT DISTINCT other.user_id FROM im_member own
     JOIN im_member other ON other.group_id = own.group_id WHERE own.user_id = ?`,
  );
  context.accounts.onChange(({ id }: Account) => {
    const groupFellows = fellows.all(id).map(row => String(row.user_id));
    const told = new Set([id, ...friendships.idsOf(id), ...groupFellows]);
    context.delivery.push(told, TypeuEnum.USER_PROFILE_CHANGED, JSON.stringify({ userId: id }));
  });
}
