/**
 * Links of cards that carry something of the reader's. Anybody can send a card, so a token, a code
 * or a phone number goes only to the company's own pages; every other link opens as it is.
 */
import { useAuthStore } from '../../../auth/authStore';
import { flowableHttp } from '../../../auth/http/flowableHttp';
import { http } from '../../../auth/http/http';
import { ensureSaasToken, withFreshToken } from '../../../auth/workspace/saasSession';
import { logWarn } from '../../../core/log';
import type { ApprovalCardExtra } from '../../../core/messages/cards';
import { navigateToCompany, openCardUrl, rememberRoute } from '../../../core/navigation/navigation';
import { mayGetCredentials } from '../../../core/ownPages';
import { asText, asTexts } from '../../../core/read';
import { confirm, showToast, withNotice } from '../../../ui';

/** The page opens without the token, too. */
const TOKEN_PATIENCE = 3_000;

export async function openApproval(card: ApprovalCardExtra): Promise<void> {
  if (card.tenantId && card.tenantId !== useAuthStore.getState().workspace.tenantId) {
    return offerOtherCompany(card.companyName || '其他企业');
  }
  const linkFor = (terminal: string) => card.urls.find(link => link.terminal === terminal)?.url;
  const mobile = linkFor('mobile');
  const link = (mobile || linkFor('fallback'))?.trim();
  if (!link || !mayGetCredentials(link)) return openCardUrl(link || card.url);
  return withNotice(openSignedIn(link, mobile ? openWithToken : openWithCode));
}

/** The page fills in who is invited. It reads them from its fragment when it has one. */
export async function openInvitation(address: string): Promise<void> {
  const link = address.trim();
  if (!mayGetCredentials(link)) return openCardUrl(link);
  const isStillHere = rememberRoute();
  const inviteToken = await withNotice(fetchInviteToken(link));
  if (!isStillHere()) return;
  const { user } = useAuthStore.getState();
  const reader = {
    veyUserId: user?.username ?? '',
    phone: user?.phone ?? '',
    ...(inviteToken && { inviteToken }),
  };
  const fragmentAt = Math.max(link.indexOf('#'), 0);
  openCardUrl(link.slice(0, fragmentAt) + withQuery(link.slice(fragmentAt), reader));
}

/** A code with which one page may sign the user in, once. */
export const mintSsoCode = async () => asTexts(await flowableHttp.post('/vey/sso/code'), 'code');

/**
 * The inviter knows the invitee's name and number too: this is what proves who answers. The page
 * opens without it as well, and says so when it misses it.
 */
async function fetchInviteToken(invitationUrl: string): Promise<string | undefined> {
  try {
    const options = { skipCloudTenant: true, timeout: TOKEN_PATIENCE };
    return asText(await http.post('/organization/getInvitationToken', { invitationUrl }, options));
  } catch (error) {
    logWarn('[invite-card] no token for the invitation', error);
    return undefined;
  }
}

async function offerOtherCompany(name: string): Promise<void> {
  const message = `该审批属于「${name}」，请先切换到对应企业后再操作。`;
  if (await confirm('企业不匹配', message, { confirmText: '去切换' })) navigateToCompany();
}

async function openSignedIn(link: string, open: (link: string) => Promise<void>): Promise<void> {
  const isStillHere = rememberRoute();
  if ((await ensureSaasToken()) && isStillHere()) await open(link);
}

const openWithToken = (link: string) =>
  withFreshToken(
    (token, tenantId) => openCardUrl(withQuery(link, { token, tenantId }), token, tenantId),
    () => reportFailure('[approval-card] saasToken 或 tenantId 缺失，无法打开审批详情'),
  );

async function openWithCode(link: string): Promise<void> {
  const isStillHere = rememberRoute();
  try {
    const { code } = await mintSsoCode();
    if (!code) throw new Error('The reply holds no code');
    if (isStillHere()) openCardUrl(withQuery(link, { code }));
  } catch (error) {
    reportFailure('[approval-card] 签发一次性 code 失败，无法跳转审批详情', error);
  }
}

function reportFailure(line: string, error?: unknown): void {
  logWarn(line, error);
  showToast('操作失败，请重试');
}

function withQuery(link: string, values: Record<string, string>): string {
  const pairs = Object.entries(values).map(([name, text]) => `${name}=${encodeURIComponent(text)}`);
  return link + (link.includes('?') ? '&' : '?') + pairs.join('&');
}
