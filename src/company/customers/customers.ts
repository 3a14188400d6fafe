/** The user's customers in one tenant: the server's pages, and the first of them kept on the device. */
import { queryOptions } from '@tanstack/react-query';
import { rememberSession } from '../../auth/authStore';
import { ownUserId } from '../../auth/ownUser';
import { logAndThrow, logWarn } from '../../core/log';
import { pagedQuery } from '../../core/query/pagedQuery';
import { type Customer, customerApi } from '../../im/organizations/customerApi';
import { CUSTOMERS } from '../../im/people/friendApi';
import { customerDAO } from '../../storage';

export const customersQuery = (tenantId: string) =>
  pagedQuery([...CUSTOMERS, tenantId], async request => {
    const isSameSession = rememberSession();
    const page = await customerApi
      .getCustomerPage({ ...request, tenantId })
      .catch(logAndThrow('[CustomerList] load failed'));
    if (request.pageNo === 1 && isSameSession()) void keep(ofTenant(page.data, tenantId));
    return page;
  });

export const storedCustomersQuery = (tenantId: string) =>
  queryOptions({
    queryKey: ['storedCustomers', tenantId],
    async queryFn(): Promise<Customer[]> {
      const rows = await customerDAO.getCustomers(ownUserId());
      const customers = rows.map(row => ({
        friendId: row.friend_id,
        nickname: row.nickname ?? '',
        avatar: row.avatar ?? '',
        customerStatus: row.customer_status ?? undefined,
        tenantId: row.tenant_id ?? '',
        companyName: '',
      }));
      return ofTenant(customers, tenantId);
    },
    gcTime: 0,
  });

/** A page may hold those of the user's other companies too. */
export const ofTenant = (customers: readonly Customer[], tenantId: string) =>
  customers.filter(customer => customer.tenantId === tenantId);

async function keep(customers: readonly Customer[]): Promise<void> {
  const rows = customers.map(({ friendId, nickname, avatar, customerStatus, tenantId }) => ({
    friend_id: friendId,
    nickname,
    avatar,
    customer_status: customerStatus,
    tenant_id: tenantId,
  }));
  try {
    await customerDAO.upsertCustomers(ownUserId(), rows);
  } catch (error) {
    logWarn('[CustomerList] cache write failed', error);
  }
}
