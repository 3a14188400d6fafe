/** Customers: contacts whom a member looks after for one of their companies. */
import { randomBytes } from 'node:crypto';
import { TypeuEnum } from '../../src/im/connection/protocol';
import { companiesOf } from '../accounts/companies';
import { shared } from '../feature';
import { ApplicationStatus, CustomerStatus, friendshipsOf } from '../friends/friendships';
import { collection } from '../records/collection';
import { Refusal } from '../replies';

/** What a QR code says: whose customer one becomes, and in which tenant. */
interface CustomerCode {
  id: string;
  ownerId: string;
  tenantId: string;
}

export const customersOf = shared(context => {
  const companies = companiesOf(context);
  const friendships = friendshipsOf(context);
  const codes = collection<CustomerCode>(context.database, 'customer_codes');

  const tenantOf = (ownerId: string, userId: string) =>
    friendships.customers({ ownerId }).find(customer => customer.userId === userId)?.tenantId;

  /** False when they are a customer already. */
  function add(ownerId: string, userId: string, tenantId: string): boolean {
    if (ownerId === userId) throw new Refusal('000400', '不能成为自己的客户');
    if (!companies.worksThere(tenantId, ownerId)) throw new Refusal('000404', '该客户邀请已失效');
    if (friendships.hasBlocked(ownerId, userId)) throw new Refusal('000403', '对方拒绝了你的申请');
    const known = tenantOf(ownerId, userId);
    if (known === tenantId) return false;
    // One contact has one tenant: the other company would lose its customer.
    if (known) throw new Refusal('000409', '你已是对方在另一家企业的客户');
    const customerStatus = CustomerStatus.customerOnly;
    friendships.befriend(ownerId, userId, { customerStatus, tenantId });
    return true;
  }

  /** A code lasts as long as its owner works there. */
  function byCode(id: string): CustomerCode | undefined {
    const code = codes.get(id);
    return code && companies.worksThere(code.tenantId, code.ownerId) ? code : undefined;
  }

  /** Has the phones of both read their contacts again. */
  function announce(ownerId: string, userId: string): void {
    const status = ApplicationStatus.accepted;
    context.im.send([ownerId], TypeuEnum.FRIEND_HANDLE, { userId, status });
    context.im.send([userId], TypeuEnum.FRIEND_HANDLE, { userId: ownerId, status });
  }

  return {
    add,
    announce,
    tenantOf,

    /** A mere customer has their member among the contacts, so there is nobody to ask. */
    addAsFriend(ownerId: string, userId: string): void {
      const customerStatus = CustomerStatus.customerOnly;
      friendships.befriend(ownerId, userId, { customerStatus, tenantId: null });
      announce(ownerId, userId);
    },

    byCode,

    codeOf(ownerId: string, tenantId: string): string {
      const [known] = codes.find(code => code.ownerId === ownerId && code.tenantId === tenantId);
      return (known ?? codes.put({ id: randomBytes(12).toString('hex'), ownerId, tenantId })).id;
    },

    addByCode(id: string, userId: string): void {
      const code = byCode(id);
      if (!code) throw new Refusal('000404', '客户邀请二维码已失效');
      if (add(code.ownerId, userId, code.tenantId)) announce(code.ownerId, userId);
    },
  };
});
