/** What the service's parts share. Each part adds its own tables and routes; none reaches into another's. */
import type { DatabaseSync } from 'node:sqlite';
import type { Hono } from 'hono';
import type { ProtocolPacket, TypeuEnum } from '../src/im/connection/protocol';

export interface Context {
  /** One file, or memory in tests. Each part creates its tables when it starts ("IF NOT EXISTS"). */
  database: DatabaseSync;
  now(): number;
  /** Rising decimal texts of 19 digits, also across restarts: ids, message sequences, sync sequences. */
  nextId(): string;
  accounts: Accounts;
  im: ImServer;
  push: PushVendor;
  faults: Faults;
  log(line: string): void;
}

export interface Account {
  /** 19 digits. The same text is the username, the access token's subject and the id on the IM side. */
  id: string;
  phone: string;
  nickname: string;
  name: string;
  avatar: string;
  account: string;
  city: string;
  signature: string;
  roleId: number;
}

export interface Accounts {
  byId(id: string): Account | undefined;
  byPhone(phone: string): Account | undefined;
  search(keyword: string): Account[];
  /** The account of a valid access token; undefined when it is unknown or has expired. */
  byAccessToken(token: string): Account | undefined;
  /** Called after nickname, avatar or another shown field changed. */
  onChange(listener: (account: Account) => void): void;
}

export interface ImServer {
  /** Ids are user ids without device suffix. Repeated until acknowledged, also after a reconnection. */
  send(userId: string, typeu: TypeuEnum, payload: unknown): void;
  /** Ends the user's logins, as when another phone signs in. */
  kickOut(userId: string, reason: string): void;
  isOnline(userId: string): boolean;
  /** As if the user had been away for too long: phones get a full resynchronisation. */
  forgetChanges(userId: string): void;
}

export interface PushVendor {
  /** Shown on the user's phones that are not connected. */
  notify(
    userId: string,
    notification: { title: string; content: string; extras: Record<string, string> },
  ): void;
}

/** REST routes with the account behind the bearer token. */
export type Api = Hono<{ Variables: { account: Account } }>;

/** Routes of the company interface, whose tokens belong to one company each. */
export type SaasApi = Hono<{ Variables: { account: Account; company: Company } }>;

export interface Company {
  id: number;
  tenantId: number;
  name: string;
}

/**
 * Switches for misbehaviour, thrown by tests and by hand. Each rule sees every packet or request
 * and may take it over; rules run in the order they were added and are removed by the returned function.
 */
export interface Faults {
  onPacket(rule: PacketRule): () => void;
  onRequest(rule: RequestRule): () => void;
  /** Cuts what goes out into pieces of these sizes, again and again: also inside a character. */
  split(sizes: number[] | null): void;
  clear(): void;

  /** For the servers: what the first rule that cares says. */
  judgePacket: PacketRule;
  judgeRequest: RequestRule;
  readonly splitSizes: readonly number[] | null;
}

export type PacketRule = (
  packet: ProtocolPacket,
  at: { direction: 'in' | 'out'; userId: string | undefined },
) => 'pass' | 'drop' | 'duplicate' | 'disconnect' | { delay: number } | undefined;

export type RequestRule = (request: {
  method: string;
  path: string;
}) => { status: number; body: unknown } | { delay: number } | undefined;
