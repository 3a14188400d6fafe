/** What the service's parts share. Each part adds its own tables and routes; none reaches into another's. */

import type { DatabaseSync } from 'node:sqlite';
import type { Hono, Context as Request } from 'hono';
import type { Fields } from '../src/core/read';
import type { TypeuEnum } from '../src/im/connection/protocol';
import type { Login } from './im/connection/logins';
import type { Changes } from './records/changes';
import type { Faults } from './testing/faults';

export interface Context {
  /** One file, or memory in tests. Each part creates its tables when it starts ("IF NOT EXISTS"). */
  database: DatabaseSync;
  now(): number;
  /** Rising decimal texts of 19 digits, also across restarts: ids, message sequences, sync sequences. */
  nextId(): string;
  /** A directory of this name for a feature's files. It lasts as long as the database does. */
  directory(name: string): string;
  /** Of the first phone, for the links that the service itself writes; known from the seed on. */
  address: string;
  changes: Changes;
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

/** One sign-in on one phone, through all renewals of its tokens. */
export interface Session {
  id: number;
  accountId: string;
}

export interface Accounts {
  byId(id: string): Account | undefined;
  byPhone(phone: string): Account | undefined;
  search(keyword: string): Account[];
  /** Somebody who can sign in with an SMS code; with an empty phone, somebody whom the service plays. */
  create(person: Pick<Account, 'phone' | 'nickname'> & Partial<Omit<Account, 'id'>>): Account;
  change(id: string, changes: Partial<Omit<Account, 'id' | 'roleId'>>): void;
  /** The account of a valid access token; undefined when it is unknown or has expired. */
  byAccessToken(token: string): Account | undefined;
  sessionOf(accessToken: string): Session | undefined;
  /** Called after nickname, avatar or another shown field changed. */
  onChange(listener: (account: Account, before: Account) => void): void;
  /** Called in the change that closes an account; a `Refusal` keeps it open. */
  onClose(listener: (id: string) => void): void;
  /** Called when a session is over, however it has ended. Returns the function that stops it. */
  onSessionEnd(listener: (session: Session) => void): () => void;
}

export interface ImServer {
  /** Writes into a conversation without asking whether the sender may; returns the sequence. */
  post(message: OutgoingMessage): string;
  /**
   * Repeated until acknowledged, also after a reconnection. A text leaves as it is, anything else as
   * JSON. `except` is the phone that caused it and knows already.
   */
  send(
    userIds: readonly string[],
    typeu: TypeuEnum,
    payload: string | object,
    options?: { except?: Login },
  ): void;
  /** Gives a message another content. Phones are not told: they get it when they next ask for it. */
  replace(seq: string, message: { content: string; ext: object }): void;
  /** Takes a conversation off the user's list, on each of their phones, until the next message comes. */
  hide(userId: string, place: Place): void;
  /** A message as phones get it; undefined when this person can't see one with the fingerprint. */
  message(userId: string, fingerprint: string): Fields | undefined;
  /** Who has shown this person the card of a schedule or meeting, in whatever conversation. */
  cardSenders(userId: string, eventId: string): string[];
  /** Closes the connections that logged in with a token of this session. */
  disconnect(session: Session): void;
  isOnline(userId: string): boolean;
  /** As if the user had been away for too long: phones get a full resynchronisation. */
  forgetChanges(userId: string): void;
}

/** One other person or a group. */
export type Place = { friendId: string } | { groupId: string };

export interface OutgoingMessage {
  from: string;
  /** Of a sender without an account, for notifications. */
  senderName?: string;
  to: Place;
  /** A `MsgTypeCode`; text by default. */
  kind?: number;
  content: string;
  /** An object, or its JSON text. */
  ext?: unknown;
  fingerprint?: string;
  /** The phone that sent it, which needs no push. */
  login?: Login;
}

export interface PushVendor {
  /** Shown on the user's phones that are not connected. */
  notify(
    userId: string,
    notification: { title: string; content: string; extras: Record<string, string> },
  ): void;
}

interface Caller {
  account: Account;
  /** Refuses whoever has been signed out since, or has left the company that they ask for. */
  checkAgain?(): void;
}

interface ApiVariables {
  Variables: Caller & { session: Session };
}
/** REST routes with the account and the session behind the bearer token. */
export type Api = Hono<ApiVariables>;
export type ApiRequest = Request<ApiVariables>;

/** Routes of the company interface, whose tokens belong to one company each. */
export type SaasApi = Hono<{ Variables: Caller & { company: Company } }>;

export interface Company {
  id: number;
  tenantId: number;
  name: string;
}
