/** Companies: founding and joining one, its applications, approvals and customers. */
import { companiesOf } from '../accounts/companies';
import type { Context } from '../context';
import type { Feature, Seed } from '../feature';
import { approvals } from './approvals';
import { addCustomerRoutes } from './customerRoutes';
import { customersOf } from './customers';
import { invitations } from './invitations';
import { addOrganizationRoutes } from './organizationRoutes';
import { workbench } from './workbench';

/**
 * Gathers the company features into one list, all built from the same context. The first joins the
 * organization and customer routes with the sample data, which is written only when its seed is
 * called.
 */
export const company = (context: Context): Feature[] => [
  {
    api(api) {
      addOrganizationRoutes(api, context);
      addCustomerRoutes(api, context);
    },
    seed: given => seed(context, given),
  },
  invitations(context),
  workbench(context),
  approvals(context),
];

/** 张伟 gets a second company to switch to, which is 王芳's, and customers in both. */
function seed(context: Context, { company, people, hasHistory }: Seed): void {
  const [zhangWei, , wangFang] = people;
  // The second company needs both its founder and the member who joins it, so nothing is written
  // if either is absent.
  if (!hasHistory || !zhangWei || !wangFang) return;
  const companies = companiesOf(context);
  const second = companies.create('云帆设计', wangFang);
  // This must precede the loop: customers.add refuses an owner who does not work in the tenant,
  // which would stop the third customer.
  companies.join(second.tenantId, zhangWei);
  for (const [phone, nickname, { tenantId }] of [
    ['13900000101', '孙悦', company],
    ['13900000102', '何建国', company],
    ['13900000103', '郑楠', second],
  ] as const) {
    const customer = context.accounts.create({ phone, nickname });
    customersOf(context).add(zhangWei.id, customer.id, String(tenantId));
  }
}
