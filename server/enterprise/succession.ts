/** What becomes of a company whose owner closes the account. */
import { companiesOf } from '../accounts/companies';
import type { Context } from '../context';
import { isClosed } from '../people/people';
import { Refusal } from '../replies';

/**
 * Its first administrator takes over; nobody gets a company whom the owner has not trusted with it.
 * The leaver stays on the list, so that their customers can be handed on as at any resignation.
 */
export function handOverCompanies(context: Context, userId: string): void {
  const companies = companiesOf(context);
  for (const { tenantId, name } of companies.of(userId)) {
    const { member: leaver } = companies.require(userId, tenantId);
    const others = companies
      .members(tenantId)
      .filter(member => member.userId !== userId && !member.hasResigned)
      .filter(member => !isClosed(context.accounts.byId(member.userId)));
    if (leaver.role === 'owner' && others.length > 0) {
      const heir = others.find(({ role }) => role === 'admin');
      if (!heir) throw new Refusal('000409', `请先为「${name}」设置一位管理员，由其接任企业主`);
      companies.save({ ...heir, role: 'owner' });
    }
    companies.save({ ...leaver, role: 'member' });
  }
}
