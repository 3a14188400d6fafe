/** Founding a company, and what every member may know of it. */
import { asTexts } from '../../src/core/read';
import { LONGEST_NAME } from '../../src/core/textLimits';
import { companiesOf, type Member } from '../accounts/companies';
import type { Accounts, Api, Context } from '../context';
import { pageOf } from '../records/paging';
import { bodyOf, Refusal, success } from '../replies';

/**
 * Registers the routes for founding a company, listing the caller's own companies and listing a
 * company's members. Founding is written so that a repeated request returns the company already
 * made instead of failing on its own name. The member list first looks up the caller's own record,
 * since somebody who has resigned gets just that one entry, and everybody else must pass
 * companies.require before the others are read.
 */
export function addOrganizationRoutes(api: Api, context: Context): void {
  const { accounts, changes } = context;
  const companies = companiesOf(context);

  api.post('/organization/createCompany', async request => {
    const { account } = request.var;
    const { companyName, veyUserId } = asTexts(await bodyOf(request), 'companyName', 'veyUserId');
    // Trimmed before the checks, so a name of spaces counts as empty and outer spaces do not count
    // towards the length.
    const name = companyName.trim();
    if (veyUserId !== account.id) throw new Refusal('000403', '只能为自己开通企业');
    if (!name || name.length > LONGEST_NAME) throw new Refusal('000400', '请输入有效的企业名称');
    // Whoever asks again may have missed the reply to a founding that came through.
    const founded = companies.of(account.id).find(company => company.name === name);
    if (founded && companies.member(founded.tenantId, account.id)?.role === 'owner') {
      return success(founded);
    }
    // This has to follow the lookup above, or the founder's own retry would be refused. A plain
    // member asking for their company's name falls through to here.
    if (companies.isNameTaken(name)) throw new Refusal('000409', '该企业名称已被使用');
    return success(changes.run(() => companies.create(name, account)));
  });

  api.post('/organization/getMyOrganizationPage', async request => {
    const own = companies.of(request.var.account.id).map(({ tenantId, name }) => ({
      organizationId: tenantId,
      organizationName: name,
      organization: { name },
    }));
    // The whole list is mapped first, and pageOf then cuts out the page the body asks for.
    return success(pageOf(own, await bodyOf(request)));
  });

  api.get('/organization/getOrganizationMemberList', request => {
    const { organizationId, departmentId } = request.req.query();
    const userId = request.var.account.id;
    const tenantId = companies.tenantOf(userId, organizationId);
    const own = companies.member(tenantId, userId);
    // Whoever has left learns that, and nothing of the others.
    if (own?.hasResigned) return success([showMember(own, accounts)]);
    companies.require(userId, tenantId);
    return success(
      companies
        .members(tenantId)
        .filter(member => !departmentId || member.departmentId === departmentId)
        .map(member => showMember(member, accounts)),
    );
  });
}

/**
 * Every role other than 'member' is reported as administrator 1, owners included. Nickname and
 * avatar come from the account and are undefined if it cannot be found, while name and phone come
 * from the membership.
 */
export const showMember = (member: Member, accounts: Accounts) => ({
  id: BigInt(member.id),
  userId: member.userId,
  organizationId: member.tenantId,
  departmentId: member.departmentId,
  name: member.name,
  phone: member.phone,
  userNickname: accounts.byId(member.userId)?.nickname,
  userAvatar: accounts.byId(member.userId)?.avatar,
  administrator: member.role === 'member' ? 0 : 1,
  resigned: member.hasResigned ? 1 : 0,
});
