/** The chat policies of a company. They are kept for its administrators; nothing here applies them. */
import type { Fields } from '../../src/core/read';
import { sendable } from '../bounds';
import type { Api, Context } from '../context';
import { collection } from '../records/collection';
import { bodyOf, Refusal, success } from '../replies';
import { checksOf } from './checks';

const isAtLeast = (least: number, value: unknown) =>
  Number.isSafeInteger(value) && Number(value) >= least;

/** By the name in their two addresses: whether a policy can be stored. */
const POLICIES: Record<string, (policy: Fields) => boolean> = {
  ChatRetention: ({ retentionDays }) => isAtLeast(0, retentionDays),
  MessageSettings: ({ recallTimeoutMinutes, maxFileSizeMb }) =>
    isAtLeast(-1, recallTimeoutMinutes) && isAtLeast(1, maxFileSizeMb),
  GroupSettings: ({ whoCanCreate, maxMembers }) =>
    typeof whoCanCreate === 'string' && isAtLeast(0, maxMembers),
};

export function addPolicyRoutes(api: Api, context: Context): void {
  const checks = checksOf(context);
  const policies = collection<{ id: string; policy: Fields }>(context.database, 'chat_policies');

  for (const [name, isValid] of Object.entries(POLICIES)) {
    api.get(`/chat/settings/get${name}`, ({ req, var: { account } }) => {
      const { tenantId } = checks.caller(account, req.query('organizationId'), 'admin');
      return success(sendable(policies.get(`${tenantId}:${name}`)?.policy));
    });

    api.post(`/chat/settings/update${name}`, async request => {
      const { organizationId, ...policy } = await bodyOf(request);
      const { tenantId } = checks.caller(request.var.account, organizationId, 'admin');
      if (!isValid(policy)) throw new Refusal('000400', '设置的值无效');
      policies.put({ id: `${tenantId}:${name}`, policy });
      return success();
    });
  }
}
