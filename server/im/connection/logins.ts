/** Who is connected: every login of a user is a phone of its own, also under the same login id. */
import type { Link } from './link';

export interface Login {
  userId: string;
  /** The user id with the digit of the device's kind: "…-4" or "…-3". */
  loginId: string;
  sessionId: number;
  link: Link;
}

/** Of one person's. Each can hold a frame that never ends; then the oldest goes. */
const MOST = 20;

export class Logins {
  private readonly byUser = new Map<string, Set<Login>>();

  add(login: Login): void {
    const logins = this.byUser.get(login.userId) ?? new Set();
    this.byUser.set(login.userId, logins.add(login));
    const [oldest] = logins;
    if (logins.size > MOST) oldest?.link.close();
  }

  remove(login: Login): void {
    const logins = this.byUser.get(login.userId);
    logins?.delete(login);
    if (logins?.size === 0) this.byUser.delete(login.userId);
  }

  of(userId: string): readonly Login[] {
    return [...(this.byUser.get(userId) ?? [])];
  }

  isOnline(userId: string): boolean {
    return this.byUser.has(userId);
  }

  /** Without a word: the phone connects again, and learns from the refusal that its session is over. */
  disconnect(userId: string, sessionId: number): void {
    for (const login of this.of(userId)) if (login.sessionId === sessionId) login.link.close();
  }
}
