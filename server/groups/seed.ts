/** The first person's own group has an announcement and robots. Its people and talk are im/seed/seed.ts's. */
import type { Account, Context } from '../context';
import { groupsOf } from './groups';
import { addWebhook } from './robots/webhooks';

const ANNOUNCEMENT = '每周一上午十点开例会。\n发版当天请留在群里，线上问题直接 @ 负责人。';

export function seedOwnGroup(context: Context, [owner]: readonly Account[]): void {
  if (!owner) return;
  const groups = groupsOf(context);
  const groupId = groups.joinedBy(owner.id).find(id => groups.find(id).owner === owner.id);
  if (!groupId) return;
  groups.change(groupId, { announcement: ANNOUNCEMENT });
  addWebhook(context, { groupId, name: '发布通知', status: 1 });
  addWebhook(context, { groupId, name: '线上告警', status: 0 });
}
