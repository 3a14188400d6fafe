/** Finding, placing, changing and removing members. */
import { asText, type Fields } from '../../src/core/read';
import { companiesOf, type Member, type Role } from '../accounts/companies';
import { showMember } from '../company/organizationRoutes';
import type { Account, Api, Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import { bodyOf, Refusal, success } from '../replies';
import { checksOf, readName } from './checks';
import { departmentsOf } from './departments';

const PHONE_NUMBER = /^\+?\d[\d -]{4,19}$/;

export function addMemberRoutes(api: Api, context: Context): void {
  const { accounts, changes } = context;
  const companies = companiesOf(context);
  const departments = departmentsOf(context);
  const checks = checksOf(context);

  api.get('/organization/getOrganizationMemberDetail', ({ req, var: { account } }) =>
    success(showMember(reach(account, req.query('id'), 'member'), accounts)),
  );

  api.post('/organization/editOrganizationMember', async request => {
    const body = await bodyOf(request);
    const { tenantId } = checks.caller(request.var.account, body.organizationId, 'admin');
    const member = asText(body.id)
      ? checks.membership(tenantId, body.id)
      : colleague(tenantId, body.userId);
    companies.save(edited(member, body));
    return success();
  });

  api.get('/organization/deleteOrganizationMember', ({ req, var: { account } }) => {
    const member = reach(account, req.query('id'), 'admin');
    checks.mayEnd(account, member);
    const customers = friendshipsOf(context).customers({ tenantId: String(member.tenantId) });
    if (customers.some(({ ownerId }) => ownerId === member.userId)) {
      throw new Refusal('000409', '该成员名下还有客户，请通过离职处理转移');
    }
    changes.run(() => {
      departments.relieve(member);
      companies.remove(member);
    });
    return success();
  });

  /** Colleagues, by any part of a name or number. */
  api.get('/organization/searchCandidateMembers', ({ req, var: { account } }) => {
    const { tenantId } = checks.caller(account, req.query('organizationId'), 'admin');
    const keyword = req.query('keyword')?.trim().toLowerCase();
    if (!keyword) return success([]);
    const colleagues = companies
      .members(tenantId)
      .filter(member => !member.hasResigned)
      .flatMap(({ userId, name, phone }) => {
        const person = accounts.byId(userId);
        return person ? { ...person, name, phone } : [];
      })
      .filter(({ name, nickname, account, phone }) =>
        [name, nickname, account, phone].some(text => text.toLowerCase().includes(keyword)),
      );
    return success(colleagues.map(showCandidate));
  });

  /** For requests that name a membership without its organisation. */
  function reach(account: Account, id: string | undefined, role: Role): Member {
    const { tenantId } = checks.caller(account, companies.memberById(id ?? '')?.tenantId, role);
    return checks.membership(tenantId, id);
  }

  /**
   * Only an invitation that was accepted makes a member. Anybody can found a company, and would
   * otherwise have whom they like on its list, with name and phone number.
   */
  function colleague(tenantId: number, userId: unknown): Member {
    const member = companies.member(tenantId, asText(userId) ?? '');
    if (!member || member.hasResigned) throw new Refusal('000403', '请先邀请对方加入企业');
    return member;
  }

  /** What is left out stays as it is. */
  function edited(member: Member, fields: Fields): Member {
    const [departmentId, phone] = [asText(fields.departmentId), asText(fields.phone)];
    if (phone && !PHONE_NUMBER.test(phone)) throw new Refusal('000400', '手机号格式不正确');
    return {
      ...member,
      name: fields.name === undefined ? member.name : readName(fields.name, '成员姓名'),
      phone: phone ?? member.phone,
      departmentId: departmentId
        ? departments.require(member.tenantId, departmentId).id
        : member.departmentId,
    };
  }
}

const showCandidate = ({ id, name, nickname, avatar, phone }: Account) => ({
  id,
  name,
  nickname,
  avatar,
  phone,
});
