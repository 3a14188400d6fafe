/** Somebody leaves the company, and a colleague takes over their customers. */
import { asText } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { companiesOf, type Member } from '../accounts/companies';
import { customersOf } from '../company/customers';
import type { Api, Context } from '../context';
import { CustomerStatus, friendshipsOf } from '../friends/friendships';
import { nameOf } from '../people/people';
import { bodyOf, Refusal, success } from '../replies';
import { checksOf } from './checks';
import { departmentsOf } from './departments';

export function addResignationRoutes(api: Api, context: Context): void {
  const { accounts, changes, im } = context;
  const companies = companiesOf(context);
  const friendships = friendshipsOf(context);
  const customers = customersOf(context);
  const checks = checksOf(context);

  const customersIn = (tenantId: number, ownerId: string) =>
    friendships.customers({ ownerId }).filter(customer => customer.tenantId === String(tenantId));

  const asCustomer = (userId: string, { of }: { of: string }) =>
    friendships.customers({ ownerId: of }).find(customer => customer.userId === userId);

  /** Here `employeeId` is the account's id. */
  api.get('/organization/resignPreview', ({ req, var: { account } }) => {
    const { tenantId } = checks.caller(account, req.query('orgId'), 'admin');
    return success(
      customersIn(tenantId, req.query('employeeId') ?? '').map(({ userId }) => ({
        friendId: userId,
        nickname: nameOf(accounts, userId),
      })),
    );
  });

  /** Here it is the membership's. All of it happens, or nothing. */
  api.post('/organization/resign', async request => {
    const { account } = request.var;
    const { orgId, employeeId, targetUserId } = await bodyOf(request);
    const { tenantId } = checks.caller(account, orgId, 'admin');
    const leaver = checks.membership(tenantId, employeeId);
    const successor = companies.member(tenantId, asText(targetUserId) ?? '');
    if (leaver.hasResigned) throw new Refusal('000409', '该成员已离职');
    checks.mayEnd(account, leaver);
    if (!successor || successor.hasResigned || successor.id === leaver.id) {
      throw new Refusal('000400', '接收人必须是本企业的其他在职成员');
    }
    changes.run(() => {
      for (const { userId, status } of customersIn(tenantId, leaver.userId)) {
        takeOver(successor, userId);
        release(leaver, userId, status);
      }
      departmentsOf(context).relieve(leaver);
      companies.save({ ...leaver, role: 'member', hasResigned: true });
    });
    return success();
  });

  function takeOver(successor: Member, userId: string): void {
    const tenantId = String(successor.tenantId);
    const known = asCustomer(userId, { of: successor.userId });
    if (userId === successor.userId || known?.tenantId === tenantId) return;
    // One contact has one tenant: the other company would lose its customer.
    if (known) {
      const name = nameOf(accounts, userId);
      throw new Refusal('000409', `${name}已是接收人在另一家企业的客户，请选择其他接收人`);
    }
    const customerStatus = CustomerStatus.customerOnly;
    friendships.befriend(successor.userId, userId, { customerStatus, tenantId });
    customers.announce(successor.userId, userId);
  }

  /** What the two are to each other beyond this company stays. */
  function release({ userId: leaverId }: Member, userId: string, status: number): void {
    if (status === CustomerStatus.friendAndCustomer || asCustomer(leaverId, { of: userId })) {
      friendships.befriend(leaverId, userId);
      customers.announce(leaverId, userId);
      return;
    }
    friendships.part(leaverId, userId);
    im.send([leaverId], TypeuEnum.FRIEND_DELETE, { userId });
    im.send([userId], TypeuEnum.FRIEND_DELETE, { userId: leaverId });
  }
}
