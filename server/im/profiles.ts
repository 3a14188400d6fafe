import { TypeuEnum } from '../../src/im/connection/protocol';
import type { Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import { groupsOf } from '../groups/groups';

/** Friends and fellow members show a new name or picture at once. */
export function tellOfProfileChanges(context: Context): void {
  context.accounts.onChange(({ id }) => {
    const told = new Set([
      id,
      ...friendshipsOf(context).idsOf(id),
      ...groupsOf(context).fellowsOf(id),
    ]);
    context.im.send([...told], TypeuEnum.USER_PROFILE_CHANGED, { userId: id });
  });
}
