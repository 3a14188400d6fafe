/** All customers of a company, whoever looks after them: as pages and as a spreadsheet. */
import writeSpreadsheet from 'write-excel-file/node';
import { asNumber, asText, type Fields } from '../../src/core/read';
import { beijingTime } from '../../src/core/time/beijingTime';
import { companiesOf } from '../accounts/companies';
import type { Account, Api, Context } from '../context';
import { CustomerStatus, friendshipsOf } from '../friends/friendships';
import { nameOf } from '../people/people';
import { pageOf } from '../records/paging';
import { bodyOf, success } from '../replies';
import { checksOf } from './checks';

const SPREADSHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
const HEADINGS = ['客户', '所属员工', '状态', '添加时间'];

export function addCustomerRoutes(api: Api, context: Context): void {
  api.post('/tenant/customer/list', async request => {
    const body = await bodyOf(request);
    return success(pageOf(matching(request.var.account, body), body));
  });

  api.get('/tenant/customer/export', async request => {
    // As texts: a name that begins with "=" is no formula.
    const rows = matching(request.var.account, request.req.query()).map(customer => [
      customer.customerName,
      customer.employeeName,
      customer.customerStatus === CustomerStatus.customerOnly ? '仅客户' : '好友和客户',
      customer.createdAt.replace('T', ' '),
    ]);
    const file = await writeSpreadsheet([HEADINGS, ...rows], {
      sheet: '客户列表',
      columns: HEADINGS.map(() => ({ width: 22 })),
    }).toBuffer();
    return new Response(new Uint8Array(file), {
      headers: { 'Content-Type': SPREADSHEET, 'Cache-Control': 'no-store' },
    });
  });

  function matching(account: Account, filter: Fields) {
    const { tenantId } = checksOf(context).caller(account, filter.tenantId, 'admin');
    const keyword = asText(filter.keyword)?.trim().toLowerCase() ?? '';
    const [status, employeeId] = [asNumber(filter.customerStatus), asText(filter.employeeId)];
    const members = companiesOf(context).members(tenantId);
    const employeeNames = new Map(members.map(({ userId, name }) => [userId, name]));
    return friendshipsOf(context)
      .customers({ tenantId: String(tenantId) })
      .filter(customer => !status || customer.status === status)
      .filter(customer => !employeeId || customer.ownerId === employeeId)
      .map(customer => ({
        id: BigInt(customer.id),
        customerName: nameOf(context.accounts, customer.userId),
        employeeName: employeeNames.get(customer.ownerId) ?? '',
        customerStatus: customer.status,
        createdAt: beijingTime(customer.createdAt).replace(' ', 'T'),
      }))
      .filter(({ customerName }) => customerName.toLowerCase().includes(keyword));
  }
}
