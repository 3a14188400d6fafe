/** The company interface's own sign-in: a token for one company, and the list of companies. */
import type { Accounts, SaasApi } from '../context';
import { bearerToken, Refusal, saasSuccess } from '../replies';
import type { Companies } from './companies';
import { inTurnOf } from './inTurn';
import type { Sessions } from './sessions';

/** Everything that is added behind these asks for a company's token. */
export function addSaasRoutes(
  api: SaasApi,
  accounts: Accounts,
  companies: Companies,
  sessions: Sessions,
): void {
  /** Comes with the main access token. */
  api.get('/vey/getToken', request => {
    const session = sessions.byAccessToken(bearerToken(request));
    if (!session) throw new Refusal('401', '登录已过期', 401);
    const { veyUserId, ...choice } = request.req.query();
    if (veyUserId !== session.accountId) throw new Refusal('403', '无权获取该用户的凭证', 403);
    const company = companies.find(session.accountId, choice);
    if (!company) throw new Refusal('404', '请先创建企业信息');
    const { saasToken, saasTenantId, saasCompanyId } = sessions.saasToken(session, company);
    return saasSuccess({ saasToken, tenantId: saasTenantId, companyId: saasCompanyId });
  });

  api.use(async (request, next) => {
    const session = sessions.bySaasToken(bearerToken(request));
    const account = session && accounts.byId(session.accountId);
    if (!account) throw expired();
    const tenant = request.req.header('X-Tenant-Id');
    if (tenant && tenant !== String(session.company.tenantId)) {
      throw new Refusal('403', '无权访问该企业', 403);
    }
    request.set('account', account);
    request.set('company', session.company);
    request.set('checkAgain', () => {
      const isThere = companies.worksThere(session.company.tenantId, account.id);
      if (!isThere || !sessions.stands(session)) throw expired();
    });
    await inTurnOf(account.id, request, next);
  });

  api.get('/vey/current', request => saasSuccess(companies.of(request.var.account.id)));
}

const expired = () => new Refusal('401', '企业服务凭证已过期', 401);
