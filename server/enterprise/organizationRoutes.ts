/** A company's name, and who runs it. */
import { asNumber } from '../../src/core/read';
import { companiesOf, type Role } from '../accounts/companies';
import { showMember } from '../company/organizationRoutes';
import type { Api, Context } from '../context';
import { bodyOf, Refusal, success } from '../replies';
import { checksOf, readName } from './checks';

export function addOrganizationRoutes(api: Api, context: Context): void {
  const companies = companiesOf(context);
  const checks = checksOf(context);

  const holders = (tenantId: number, role: Role) =>
    companies
      .members(tenantId)
      .filter(member => member.role === role && !member.hasResigned)
      .map(member => showMember(member, context.accounts));

  api.get('/organization/getOrganizationDetail', ({ req, var: { account } }) => {
    const { company, tenantId } = checks.caller(account, req.query('id'), 'member');
    const [owner] = holders(tenantId, 'owner');
    return success({
      id: tenantId,
      name: company.name,
      userId: owner?.userId,
      creatorName: owner?.name,
      phone: owner?.phone,
    });
  });

  api.post('/organization/editOrganization', async request => {
    const body = await bodyOf(request);
    const { company } = checks.caller(request.var.account, body.id, 'admin');
    const name = readName(body.name, '企业名称');
    if (name !== company.name && companies.isNameTaken(name)) {
      throw new Refusal('000409', '该企业名称已被使用');
    }
    companies.rename(company, name);
    return success();
  });

  api.get('/organization/getOrganizationAdminList', ({ req, var: { account } }) => {
    const { tenantId } = checks.caller(account, req.query('organizationId'), 'member');
    return success({ owner: holders(tenantId, 'owner')[0], admins: holders(tenantId, 'admin') });
  });

  api.post('/organization/setOrganizationAdmin', async request => {
    const { organizationId, memberId, administrator } = await bodyOf(request);
    const { tenantId } = checks.caller(request.var.account, organizationId, 'owner');
    const member = checks.membership(tenantId, memberId);
    if (member.role === 'owner') throw new Refusal('000400', '不能修改企业主的权限');
    if (member.hasResigned) throw new Refusal('000409', '该成员已离职');
    companies.save({ ...member, role: asNumber(administrator) === 1 ? 'admin' : 'member' });
    return success();
  });
}
