/** The accounts side: who people are, how they sign in, and what they see of themselves. */
import type { Accounts, Api, Context, SaasApi, Session } from '../context';
import type { PushService } from '../push';
import { bearerToken, Refusal } from '../replies';
import { createAccountStore } from './accounts';
import { addAuthRoutes } from './authRoutes';
import { companiesOf } from './companies';
import { createDesktopSignIn } from './desktopSignIn';
import { inTurnOf } from './inTurn';
import { addSaasRoutes } from './saasRoutes';
import { createSessions } from './sessions';
import { createTokens } from './tokens';
import { addUserRoutes } from './userRoutes';
import { createVerification } from './verification';

export type AccountsSide = ReturnType<typeof createAccountsSide>;

export function createAccountsSide(context: Context, phones: PushService) {
  const { database, now, nextId } = context;
  const store = createAccountStore(database, nextId);
  const companies = companiesOf(context);
  store.onChange(companies.followNickname);
  const endListeners = new Set<(session: Session) => void>();
  const sessions = createSessions(database, now, createTokens(database, now), companies, ended => {
    phones.release(ended);
    context.im.disconnect(ended);
    for (const listener of endListeners) listener(ended);
  });
  const verification = createVerification(database, context);
  const desktopSignIn = createDesktopSignIn(now);
  const parts = { accounts: store, sessions, verification, phones };

  const accounts: Accounts = {
    ...store,
    sessionOf: sessions.byAccessToken,
    onSessionEnd(listener) {
      endListeners.add(listener);
      return () => endListeners.delete(listener);
    },
    byAccessToken(token) {
      const session = sessions.byAccessToken(token);
      return session && store.byId(session.accountId);
    },
  };

  /** A tenant is one of the user's companies, or the user's own files: "-" and the user's id. */
  const maySee = (tenantId: string, accountId: string) =>
    tenantId === `-${accountId}` || companies.find(accountId, { tenantId }) !== undefined;

  return {
    accounts,
    store,
    companies,
    verification,
    desktopSignIn,

    /** Everything that is added behind these asks for an access token. */
    addRoutes(api: Api): void {
      addAuthRoutes(api, context, parts);
      api.use(async (request, next) => {
        const session = sessions.byAccessToken(bearerToken(request));
        const account = session && store.byId(session.accountId);
        if (!account) throw signedOut();
        const tenantId = request.req.header('X-Tenant-Id');
        request.set('checkAgain', () => {
          if (!sessions.stands(session)) throw signedOut();
          if (!tenantId || maySee(tenantId, account.id)) return;
          // A renewed session is in the personal workspace: the phone finds its own way out.
          if (companies.wasEverMember(tenantId, account.id))
            throw new Refusal('000103', '您已离职', 401);
          throw new Refusal('000102', '无权访问该企业', 403);
        });
        request.set('account', account);
        request.set('session', session);
        await inTurnOf(account.id, request, next);
      });
      addUserRoutes(api, context, parts);
      desktopSignIn.addRoutes(api);
    },

    addSaasRoutes: (api: SaasApi) => addSaasRoutes(api, accounts, companies, sessions),
  };
}

const signedOut = () => new Refusal('000101', '登录已过期，请重新登录', 401);
