/** What administration refuses: callers without the right, strangers' records, unfit names. */
import { asText } from '../../src/core/read';
import { LONGEST_NAME } from '../../src/core/textLimits';
import { companiesOf, type Member, type Role } from '../accounts/companies';
import type { Account } from '../context';
import { shared } from '../feature';
import { Refusal } from '../replies';

export const checksOf = shared(context => {
  const companies = companiesOf(context);

  /** Phones name the organisation by its own id or by the company's. */
  function caller(account: Account, organizationId: unknown, role: Role) {
    const tenantId = companies.tenantOf(account.id, asText(organizationId));
    const { company, member } = companies.require(account.id, tenantId, role);
    return { company, member, tenantId: company.tenantId };
  }

  return {
    caller,

    /** One of another company is as unknown as one that never was. */
    membership(tenantId: number, memberId: unknown): Member {
      const member = companies.memberById(asText(memberId) ?? '');
      if (member?.tenantId !== tenantId) throw new Refusal('000404', '成员不存在');
      return member;
    },

    /** Ending a membership ends its role too, and only the owner takes that from somebody else. */
    mayEnd(account: Account, member: Member): void {
      if (member.role === 'owner') throw new Refusal('000403', '企业主不能离开企业');
      const isOtherAdmin = member.role === 'admin' && member.userId !== account.id;
      caller(account, member.tenantId, isOtherAdmin ? 'owner' : 'admin');
    },
  };
});

/** `what` is the word for it in the refusal. */
export function readName(value: unknown, what: string): string {
  const name = asText(value)?.trim();
  if (!name) throw new Refusal('000400', `请输入${what}`);
  if (name.length > LONGEST_NAME) throw new Refusal('000400', `${what}不能超过${LONGEST_NAME}个字`);
  return name;
}
