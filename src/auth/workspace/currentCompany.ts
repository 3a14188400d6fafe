import { type CompanySummary, useAuthStore } from '../authStore';

/** Undefined in the personal workspace, and until the list of companies has come. */
export const useCurrentCompany = (): CompanySummary | undefined =>
  useAuthStore(({ companies, workspace }) =>
    companies.find(({ id }) => String(id) === workspace.companyId),
  );
