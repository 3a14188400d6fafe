/** Where the service's tests take place. */
import { parseJson } from '../../src/core/json';
import { asFields, type Fields } from '../../src/core/read';
import { companiesOf } from '../accounts/companies';
import { friendshipsOf } from '../friends/friendships';
import { PASSWORD } from '../seed';
import { type Service, type ServiceOptions, startService } from '../service';
import { TestPhone } from './testPhone';

export interface TestOffice {
  service: Service;
  /** The ids of the first people of the company, in order. */
  ids: readonly [string, string, string, string];
  /** A phone on which that person is signed in. */
  phone(userId: string, device?: number): Promise<TestPhone>;
  /** The access token of that person. */
  token(userId: string): Promise<string>;
  /** An HTTP request of that person; resolves to the reply. */
  request(userId: string, path: string, body?: unknown, method?: string): Promise<Fields>;
}

/** Has one of the office's people know nobody any more. */
export function estrange({ service, ids }: TestOffice, userId: string): void {
  const [friendships, companies] = [friendshipsOf(service.context), companiesOf(service.context)];
  for (const other of ids) friendships.part(userId, other);
  for (const { tenantId } of companies.of(userId)) {
    const member = companies.member(tenantId, userId);
    if (member) companies.remove(member);
  }
}

/** A service of its own with people who are friends, but have not written anything. */
export async function openOffice(options: ServiceOptions = {}): Promise<TestOffice> {
  const log = (line: string) => void (line.startsWith('[im]') && console.error(line));
  const service = await startService({ seed: 'people', log, ...options });
  const { accounts } = service.context;
  const idOf = (at: number) => accounts.byPhone(`1380000000${at}`)?.id ?? '';
  const ids = [idOf(1), idOf(2), idOf(3), idOf(4)] as const;
  const friendships = friendshipsOf(service.context);
  for (const one of ids) for (const other of ids) if (one < other) friendships.befriend(one, other);

  const tokens = new Map<string, Promise<string>>();
  async function signIn(phone: string): Promise<string> {
    const body = JSON.stringify({ phone, password: PASSWORD });
    const reply = await fetch(`${service.httpUrl}/api/auth/login`, { method: 'POST', body });
    return String(asFields(asFields(await reply.json()).value).accessToken);
  }
  function tokenOf(userId: string): Promise<string> {
    const token = tokens.get(userId) ?? signIn(accounts.byId(userId)?.phone ?? '');
    tokens.set(userId, token);
    return token;
  }

  return {
    service,
    ids,
    token: tokenOf,
    phone: async (userId, device) =>
      TestPhone.logIn(service.imPort, { userId, token: await tokenOf(userId), device }),
    async request(userId, path, body, method = body === undefined ? 'GET' : 'POST') {
      const reply = await fetch(`${service.httpUrl}/api${path}`, {
        method,
        headers: { Authorization: `Bearer ${await tokenOf(userId)}` },
        ...(body !== undefined && { body: JSON.stringify(body) }),
      });
      return asFields(parseJson(await reply.text()));
    },
  };
}
