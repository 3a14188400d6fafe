/** Where the user works: at a company, with its token, or in the personal space, which has none. */

export type WorkspaceMode = 'ENTERPRISE' | 'PERSONAL';

interface Company {
  /** For the SaaS back end, and for this company only. */
  saasToken: string | null;
  /** The same company has a number of its own as a tenant. Both are null until the server tells. */
  tenantId: string | null;
  companyId: string | null;
}

export type CurrentWorkspace =
  | Readonly<{ mode: 'ENTERPRISE' } & Company>
  | Readonly<{ mode: 'PERSONAL' } & Record<keyof Company, null>>;

/** What the server says of it along with a session. What it leaves out stays as it is. */
export interface WorkspaceNews {
  saasToken?: string | null;
  saasTenantId?: string | number | null;
  saasCompanyId?: string | number | null;
  workspaceMode?: WorkspaceMode | null;
}

const NO_COMPANY = { saasToken: null, tenantId: null, companyId: null };

export const PERSONAL_SPACE: CurrentWorkspace = { mode: 'PERSONAL', ...NO_COMPANY };

export const atCompany = (company: Partial<Company> = {}): CurrentWorkspace => ({
  ...NO_COMPANY,
  ...company,
  mode: 'ENTERPRISE',
});

export const isSameWorkspace = (one: CurrentWorkspace, other: CurrentWorkspace) =>
  one.mode === other.mode && one.tenantId === other.tenantId && one.companyId === other.companyId;

export function workspaceAfter(held: CurrentWorkspace, news: WorkspaceNews): CurrentWorkspace {
  if (news.workspaceMode === 'PERSONAL') return PERSONAL_SPACE;
  const tenantId = news.saasTenantId?.toString() ?? null;
  const companyId = news.saasCompanyId?.toString() ?? null;
  const isMove =
    (tenantId !== null && tenantId !== held.tenantId) ||
    (companyId !== null && companyId !== held.companyId);
  if (held.mode === 'PERSONAL' && !isMove && !news.workspaceMode) return held;
  // A token opens one company: that of the former is worth nothing at the next.
  const { saasToken, ...place } = isMove ? atCompany({ tenantId, companyId }) : held;
  return atCompany({
    ...place,
    saasToken: news.saasToken === undefined ? saasToken : news.saasToken,
  });
}
