/** Everybody's two made-up desktop computers, and the tickets that open the agent on one. */
import { randomBytes } from 'node:crypto';
import { asText } from '../../src/core/read';
import type { Api, Context, Session } from '../context';
import { shared } from '../feature';
import { bodyOf, Refusal, success } from '../replies';

const TICKET_LIFETIME = 60_000;
export const SESSION_SECONDS = 30 * 60;

const COMPUTERS = [
  { deviceId: 'demo-desktop', name: '演示电脑', platform: 'macOS', kestoReady: true },
  { deviceId: 'demo-laptop', name: '演示笔记本', platform: 'Windows', kestoReady: false },
] as const;

interface Ticket {
  /** Of the phone that asked for it: what it opens ends with that. */
  signIn: Session;
  /** Where its session lives. Cookies ignore ports, so two phones must not share a path. */
  path: string;
  expiresAt: number;
}

/** The preferred computer, or another one when that is not ready. */
export function readyComputer(preferred: string): string | undefined {
  const ready = COMPUTERS.filter(computer => computer.kestoReady);
  return (ready.find(({ deviceId }) => deviceId === preferred) ?? ready[0])?.deviceId;
}

export const ticketsOf = shared(({ accounts, now }) => {
  const tickets = new Map<string, Ticket>();
  const random = () => randomBytes(16).toString('hex');
  accounts.onSessionEnd(({ id }) => {
    for (const [secret, { signIn }] of tickets) if (signIn.id === id) tickets.delete(secret);
  });

  return {
    /** Gives the path and the query of the address that takes it. */
    issue(signIn: Session): string {
      for (const [old, { expiresAt }] of tickets) if (expiresAt <= now()) tickets.delete(old);
      const [secret, path] = [random(), `/agent/${random()}/`];
      tickets.set(secret, { signIn, path, expiresAt: now() + TICKET_LIFETIME });
      return `${path}?ticket=${secret}`;
    },

    /** Works once. */
    redeem(secret: string): Ticket | undefined {
      const ticket = tickets.get(secret);
      tickets.delete(secret);
      return ticket && ticket.expiresAt > now() ? ticket : undefined;
    },
  };
});

export function addComputerRoutes(api: Api, context: Context): void {
  api.get('/agent/remote/devices', () => success(COMPUTERS));

  api.post('/agent/remote/ticket', async request => {
    const wanted = asText((await bodyOf(request)).deviceId);
    const computer = COMPUTERS.find(({ deviceId }) => deviceId === wanted);
    if (!computer) throw new Refusal('000404', '这台电脑不在线');
    if (!computer.kestoReady) throw new Refusal('000409', '这台电脑上的智能体尚未启动');
    const url = new URL(ticketsOf(context).issue(request.var.session), request.req.url).href;
    return success({ url, sessionExpiresAt: SESSION_SECONDS });
  });
}
