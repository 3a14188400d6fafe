import { type CompanySummary, useAuthStore } from '../authStore';

/** Undefined in the personal workspace, and until the list of companies has come. */
export const useCurrentCompany = (): CompanySummary | undefined =>
  useAuthStore(({ companies, companyId }) => companies.find(({ id }) => String(id) === companyId));
