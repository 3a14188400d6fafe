/** The company that the user works in, or none; and the token that the SaaS back end wants for it. */
import { RefusedError } from '../../core/errors';
import { logError, logWarn } from '../../core/log';
import { asFields, asList, asText, asTexts } from '../../core/read';
import { type AuthSession, type CompanySummary, rememberSession, useAuthStore } from '../authStore';
import type { WorkspaceTarget } from '../http/authTransport';
import { saasRequest } from '../http/saasRequest';
import { authSessionManager } from '../sessionManager';

/**
 * With a company: moves there, or rejects with words for the user. Without: sees to it that the
 * current company has a token (`force`: a new one) and never rejects; `saasToken` tells the outcome.
 */
export async function fetchSaaSToken({
  companyId,
  force = false,
}: {
  companyId?: string;
  force?: boolean;
} = {}): Promise<void> {
  const { user, workspace } = useAuthStore.getState();
  if (!user) return;
  if (companyId) {
    requireSession('未登录，无法切换企业');
    await enterCompany({ companyId }, '切换企业失败：未获取到 SaaS 凭证');
  } else if (force || !workspace.saasToken) {
    if (!(await renewSaaSToken())) return;
  }
  await refreshCompanies();
}

/** Resolves to whether the current company has a new token. Never rejects. */
export async function renewSaaSToken(): Promise<boolean> {
  if (useAuthStore.getState().workspace.mode === 'PERSONAL') return false;
  try {
    await requestSaaSToken();
    return true;
  } catch (error) {
    logError('[authStore] 获取 SaaS token 失败', error);
    if (error instanceof RefusedError) await checkMembership();
    return false;
  }
}

/** Moves to the company of that tenant, unless the user is there. */
export async function fetchSaaSTokenByTenant(tenant: string | number): Promise<void> {
  const { user, workspace } = useAuthStore.getState();
  if (!user) return;
  if (!workspace.saasToken || workspace.tenantId !== String(tenant)) {
    requireSession('未登录，无法切换企业');
    try {
      await enterCompany({ tenantId: String(tenant) }, '获取企业服务凭证失败');
    } catch (error) {
      logError('[authStore] 获取 SaaS token 失败', error);
      throw error;
    }
  }
  await refreshCompanies();
}

export async function switchToPersonal(): Promise<void> {
  const failure = '未登录，无法切换个人';
  requireSession(failure);
  let isDone = false;
  await authSessionManager.switchWorkspace({ workspaceMode: 'PERSONAL' }, session => {
    isDone = true;
    useAuthStore.getState().replaceSession({ ...tokensOf(session), workspaceMode: 'PERSONAL' });
  });
  if (!isDone) throw new Error(failure);
}

/**
 * For when the SaaS back end turns the current company down. Whether the user still works there is
 * the main server's to say, by the workspace that it renews the session for. Never rejects.
 */
export async function checkMembership(): Promise<void> {
  if (!useAuthStore.getState().workspace.companyId) return;
  await authSessionManager.refresh().catch(error => logWarn('[authStore] 续期失败', error));
}

async function enterCompany(target: WorkspaceTarget, failure: string): Promise<void> {
  let isDone = false;
  await authSessionManager.switchWorkspace(target, session => {
    isDone = Boolean(session.saasToken);
    // The old tokens are spent in any case; without the new company's the workspace stays.
    useAuthStore.getState().replaceSession(isDone ? session : tokensOf(session));
  });
  if (!isDone) throw new RefusedError(failure);
}

async function requestSaaSToken(): Promise<void> {
  const accessToken = await authSessionManager.getValidAccessToken();
  const { user, workspace, replaceSession } = useAuthStore.getState();
  // The token had to be renewed, and that has led out of the company.
  if (workspace.mode === 'PERSONAL') return;
  const { tenantId, companyId } = workspace;
  const isSameSession = rememberSession();
  const reply = asFields(
    await saasRequest({
      method: 'GET',
      url: '/vey/getToken',
      params: {
        veyUserId: user?.username || user?.id,
        ...(tenantId && companyId && { tenantId, companyId }),
      },
      headers: { Authorization: `Bearer ${accessToken}` },
    }),
  );
  if (!isSameSession()) return;
  replaceSession({
    saasToken: asText(reply.saasToken) ?? null,
    saasTenantId: asText(reply.tenantId),
    saasCompanyId: asText(reply.companyId),
  });
}

/** One without an id is left out. */
export const readCompanies = (list: unknown): CompanySummary[] =>
  asList(list)
    .map(company => asTexts(company, 'id', 'name'))
    .filter(({ id }) => id !== '');

/** Without an answer the known companies stay. */
export async function refreshCompanies(): Promise<void> {
  if (!useAuthStore.getState().workspace.saasToken) return;
  const isSameSession = rememberSession();
  try {
    const companies = await saasRequest({
      method: 'GET',
      url: '/vey/current',
      headers: saasHeaders(),
    });
    if (isSameSession() && Array.isArray(companies)) {
      useAuthStore.setState({ companies: readCompanies(companies) });
    }
  } catch (error) {
    logWarn('[authStore] 获取企业列表失败', error);
  }
}

/** What the SaaS back end wants to see: the token, and the company that it belongs to. */
export function saasHeaders({ skipAuth = false, skipTenant = false } = {}): Record<string, string> {
  const { saasToken, tenantId } = useAuthStore.getState().workspace;
  return {
    ...(saasToken && !skipAuth && { Authorization: `Bearer ${saasToken}` }),
    ...(tenantId && !skipTenant && { 'X-Tenant-Id': tenantId, 'TENANT-ID': tenantId }),
  };
}

function requireSession(failure: string): void {
  if (!useAuthStore.getState().refreshToken) throw new Error(failure);
}

const tokensOf = (session: AuthSession): AuthSession => ({
  accessToken: session.accessToken,
  refreshToken: session.refreshToken,
  accessTokenExpiresAt: session.accessTokenExpiresAt,
  refreshTokenExpiresAt: session.refreshTokenExpiresAt,
});
