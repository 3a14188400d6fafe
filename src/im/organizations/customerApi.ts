/** Customers: contacts whom a member looks after for one tenant. `orgId` is a tenant's id. */
import { http } from '../../auth/http/http';
import { asFields, asList, asNumber, asTexts, isFields } from '../../core/read';
import { readPage } from './records';

export type Customer = ReturnType<typeof readCustomer>;
export type CustomerQrcode = Awaited<ReturnType<typeof customerApi.getCustomerQrcode>>;
export type CustomerInviter = ReturnType<typeof readInviter>;
export type TenantCustomer = ReturnType<typeof readTenantCustomer>;
export type ResignCustomer = Awaited<ReturnType<typeof customerApi.resignPreview>>[number];

export interface TenantCustomerFilter {
  tenantId: string;
  keyword?: string | undefined;
  customerStatus?: number | undefined;
  /** The account of the member who looks after them. */
  employeeId?: string | undefined;
}

interface PageRequest {
  pageNo?: number;
  pageSize?: number;
}

export const customerApi = {
  /** The user's own. */
  async getCustomerPage({ pageNo, pageSize, tenantId }: PageRequest & { tenantId?: string } = {}) {
    const body = { pageNo: pageNo || 1, pageSize: pageSize || 20, tenantId };
    return readPage(await http.post('/friend/getCustomerPage', body), readCustomer);
  },

  async getCustomerQrcode(orgId: string) {
    const reply = await http.get('/friend/getCustomerQrcode', { params: { orgId } });
    return asTexts(reply, 'qrcode', 'userNickname', 'userAvatar', 'companyName');
  },

  /** Whose code was scanned; null when it is no longer valid. */
  async getUserByCustomerHashId(hashid: string): Promise<CustomerInviter | null> {
    const reply = await http.get('/friend/getUserByCustomerHashId', { params: { hashid } });
    return isFields(reply) && reply.username ? readInviter(reply) : null;
  },

  acceptCustomerInvite: (inviterId: string, orgId: string) =>
    http.post('/friend/acceptCustomerInvite', { inviterId, orgId }),

  rejectCustomerInvite: (inviterId: string, orgId: string) =>
    http.post('/friend/rejectCustomerInvite', { inviterId, orgId }),

  async tenantCustomerList({
    keyword,
    pageNo,
    pageSize,
    ...filter
  }: TenantCustomerFilter & PageRequest) {
    const body = {
      ...filter,
      keyword: keyword ?? '',
      pageNo: pageNo || 1,
      pageSize: pageSize || 10,
    };
    return readPage(await http.post('/tenant/customer/list', body), readTenantCustomer);
  },

  /** Asks for nothing: this is the path under which the spreadsheet is downloaded. */
  tenantCustomerExport({ tenantId, keyword, customerStatus, employeeId }: TenantCustomerFilter) {
    const query = Object.entries({ tenantId, keyword, customerStatus, employeeId })
      .filter(([, value]) => value !== undefined && value !== '')
      .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`);
    return `/tenant/customer/export?${query.join('&')}`;
  },

  /** The customers of the member who leaves. Here `employeeId` is the account's id. */
  async resignPreview(orgId: string, employeeId: string) {
    const reply = await http.get('/organization/resignPreview', { params: { orgId, employeeId } });
    return asList(reply).map(customer => asTexts(customer, 'friendId', 'nickname'));
  },

  /** Here `employeeId` is the membership's id; `targetUserId` the account that gets the customers. */
  resign: (resignation: { orgId: string; employeeId: string; targetUserId: string }) =>
    http.post('/organization/resign', resignation),
};

const readCustomer = (value: unknown) => ({
  ...asTexts(value, 'friendId', 'nickname', 'avatar', 'tenantId', 'companyName'),
  /** 1 friend and customer, 2 only a customer. */
  customerStatus: asNumber(asFields(value).customerStatus),
});

const readInviter = (value: unknown) => ({
  ...asTexts(value, 'username', 'nickname', 'companyName', 'orgId'),
  isFriend: asFields(value).isFriend === true,
});

const readTenantCustomer = (value: unknown) => ({
  ...asTexts(value, 'id', 'customerName', 'employeeName', 'createdAt'),
  customerStatus: asNumber(asFields(value).customerStatus),
});
