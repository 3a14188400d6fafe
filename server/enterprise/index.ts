/** The administration of a company: its departments, people, chat policies and customers. */
import type { Context } from '../context';
import type { Feature } from '../feature';
import { addCustomerRoutes } from './customerRoutes';
import { addDepartmentRoutes } from './departmentRoutes';
import { addMemberRoutes } from './memberRoutes';
import { addOrganizationRoutes } from './organizationRoutes';
import { addPolicyRoutes } from './policyRoutes';
import { addResignationRoutes } from './resignationRoutes';
import { seed } from './seed';
import { addSensitiveWordRoutes } from './sensitiveWordRoutes';
import { handOverCompanies } from './succession';

export function enterprise(context: Context): Feature {
  context.accounts.onClose(userId => handOverCompanies(context, userId));
  return {
    api(api) {
      addOrganizationRoutes(api, context);
      addDepartmentRoutes(api, context);
      addMemberRoutes(api, context);
      addPolicyRoutes(api, context);
      addSensitiveWordRoutes(api, context);
      addCustomerRoutes(api, context);
      addResignationRoutes(api, context);
    },
    seed: given => seed(context, given),
  };
}
