/**
 * What requests and pages bring to the SaaS back end: the token of the user's company. Who has none is
 * asked to create one, since without it nothing is answered.
 */
import { getCurrentConfig } from '../../core/config';
import { navigateToCompany, rememberRoute } from '../../core/navigation/navigation';
import { showAlert } from '../../platform/dialogs/alert';
import { rememberUser, useAuthStore } from '../authStore';
import { InvalidSessionError } from '../sessionManager';
import { fetchSaaSToken, refreshCompanies, renewSaaSToken, saasHeaders } from './workspace';

export const getFlowableBaseUrl = () => getCurrentConfig().flowableUrl;

export const isFlowableUrl = (url: string) => url.startsWith(`${getFlowableBaseUrl()}/`);

/** False when the user has no company to work in; then a prompt to create one shows. */
export async function ensureSaasToken(): Promise<boolean> {
  if (!hasSaasToken()) await fetchSaaSToken();
  if (hasSaasToken()) return true;
  // Asking can show that the session has ended.
  if (useAuthStore.getState().user) promptCreateCompany();
  return false;
}

/**
 * For a page, which can't renew its token: it gets one with all of its life ahead. Whoever has gone
 * elsewhere by then stays there.
 */
export async function withFreshToken(
  open: (saasToken: string, tenantId: string) => void,
  reportMissing: () => void,
): Promise<void> {
  const isStillHere = rememberRoute();
  // The list of companies is read anew as well, but no page waits for it.
  if (await renewSaaSToken()) void refreshCompanies();
  const { mode, saasToken, tenantId } = useAuthStore.getState().workspace;
  // The user has just been told that they no longer work there.
  if (mode === 'PERSONAL' || !isStillHere()) return;
  if (saasToken && tenantId) open(saasToken, tenantId);
  else reportMissing();
}

/** The headers of a request to the SaaS back end; rejects where there is no company to speak for. */
export async function saasCredentials({
  skipTenant = false,
} = {}): Promise<Record<string, string>> {
  const isSameUser = rememberUser();
  if (!(await ensureSaasToken())) throw new Error('请先创建企业信息');
  if (!isSameUser()) throw new InvalidSessionError();
  return saasHeaders({ skipTenant });
}

let isPromptOpen = false;

/** One at a time, however many requests find no company. */
export function promptCreateCompany(): void {
  if (isPromptOpen) return;
  isPromptOpen = true;
  const close = (next?: () => void) => () => {
    isPromptOpen = false;
    next?.();
  };
  showAlert('提示', '请先创建企业信息', [
    { text: '取消', style: 'cancel', onPress: close() },
    { text: '去创建企业', onPress: close(navigateToCompany) },
  ]);
}

const hasSaasToken = () => Boolean(useAuthStore.getState().workspace.saasToken);
