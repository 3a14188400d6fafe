/** Plays the agent on a desktop computer: a ticket opens a session, a cookie keeps it. */
import { randomUUID } from 'node:crypto';
import type { Context as Request } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { asFields } from '../../src/core/read';
import { MESSAGE } from '../bounds';
import type { Context, Session } from '../context';
import type { Feature } from '../feature';
import { SESSION_SECONDS, ticketsOf } from '../personas/computers';
import { bodyOf } from '../replies';
import { type Agent, createAgent } from './agent';
import { agentPage, expiredPage } from './agentPage';

const COOKIE = 'agent_session';

interface AgentSession {
  signIn: Session;
  path: string;
  expiresAt: number;
}

export function assistant(context: Context): Feature {
  const { accounts, now } = context;
  /** By their cookies. */
  const sessions = new Map<string, AgentSession>();
  /** By their users. */
  const agents = new Map<string, Agent>();

  accounts.onSessionEnd(({ id }) => {
    for (const [cookie, { signIn }] of sessions) if (signIn.id === id) sessions.delete(cookie);
  });

  function redeemTicket(request: Request): AgentSession | undefined {
    const ticket = ticketsOf(context).redeem(request.req.query('ticket') ?? '');
    if (ticket?.path !== request.req.path) return undefined;
    for (const [old, { expiresAt }] of sessions) if (expiresAt <= now()) sessions.delete(old);
    const { signIn, path } = ticket;
    const cookie = randomUUID();
    const session = { signIn, path, expiresAt: now() + SESSION_SECONDS * 1000 };
    sessions.set(cookie, session);
    setCookie(request, COOKIE, cookie, {
      path,
      maxAge: SESSION_SECONDS,
      httpOnly: true,
      sameSite: 'Strict',
    });
    return session;
  }

  function sessionOf(request: Request): AgentSession | undefined {
    const session = sessions.get(getCookie(request, COOKIE) ?? '');
    if (!session || !request.req.path.startsWith(session.path)) return undefined;
    return session.expiresAt > now() ? session : undefined;
  }

  function agentOf({ signIn: { accountId } }: AgentSession): Agent {
    const agent = agents.get(accountId) ?? createAgent();
    agents.set(accountId, agent);
    return agent;
  }

  return {
    pages(site) {
      site.get('/agent/:place/', request => {
        const session = redeemTicket(request) ?? sessionOf(request);
        request.header('Cache-Control', 'no-store');
        request.header('Referrer-Policy', 'no-referrer');
        return session
          ? request.html(agentPage(agentOf(session).history()))
          : request.html(expiredPage(), 401);
      });

      site.post('/agent/:place/api/:method{.+}', async request => {
        const session = sessionOf(request);
        if (!session) return request.text('Unauthorized', 401);
        const { args } = asFields((await bodyOf(request, MESSAGE)).payload);
        const given = asFields(asFields(args).request);
        return request.json({
          result: await agentOf(session).call(request.req.param('method'), given),
        });
      });
    },
  };
}
