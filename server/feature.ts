/** What a feature adds to the service, and how features reach each other. */
import type { Hono } from 'hono';
import { memoized } from '../src/core/memoized';
import type { Account, Api, Company, Context, SaasApi } from './context';
import type { Sockets } from './http';
import type { Handlers } from './im/connection/commands';

export interface Feature {
  /** Below "/api"; the caller is signed in. */
  api?(api: Api): void;
  /** Below "/api", for anybody. */
  publicApi?(api: Hono): void;
  /** Below "/flowable"; the caller has the token of a company. */
  saasApi?(api: SaasApi): void;
  /** Any other address, for anybody: web pages, files. */
  pages?(site: Hono): void;
  /** Nobody is signed in on a WebSocket: each checks its caller itself. */
  sockets?: Sockets;
  /** What phones send over their connection. Each is carried out once, all of it or nothing. */
  commands?: Handlers;
  assistants?: Assistants;
  /** Hears what somebody has written to one other, in the change that stores it. */
  onDirectMessage?(message: DirectMessage): void;
  /** Fills an empty service. */
  seed?(seed: Seed): void | Promise<void>;
  stop?(): void | Promise<void>;
}

/** By their ids: what the service's own assistants do when somebody writes to them. */
export type Assistants = Record<string, (userId: string, content: string) => void>;

export interface DirectMessage {
  from: string;
  to: string;
  /** A `MsgTypeCode`. */
  kind: number;
  content: string;
}

export interface Seed {
  company: Company;
  /** All of the company; the first four can sign in. */
  people: readonly Account[];
  /** Whether there should be a past to look at. Most tests begin with the people alone. */
  hasHistory: boolean;
}

/**
 * What several features use, made once for each service by whoever asks first:
 * `groupsOf(context).memberIds(groupId)`.
 */
export function shared<Part>(create: (context: Context) => Part): (context: Context) => Part {
  return memoized(create);
}
