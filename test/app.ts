/**
 * For tests: whole apps side by side in one process. Each has its own stores, database file and
 * network, and can die at any moment.
 */

import type { SQLiteDatabase } from 'expo-sqlite';
import * as sqlite from 'expo-sqlite';
import type { ReachabilityState } from '../src/platform/network/reachability.types';
import type { ConnectTcp } from '../src/platform/network/tcp.types';
import type { ActivityState } from '../src/platform/system/activity.types';
import type { EnvironmentSettings } from '../src/platform/system/environment.types';

/** How many bytes a new connection carries, both ways together, and what happens then. */
export type Network = () => { bytes: number; end: 'break' | 'silence' };

const RELIABLE: Network = () => ({ bytes: Number.POSITIVE_INFINITY, end: 'break' });

interface Modules {
  coordinator: typeof import('../src/im/connection/coordinator');
  storage: typeof import('../src/storage');
  runtime: typeof import('../src/storage/sync/syncRuntime');
  authStore: typeof import('../src/auth/authStore');
  signInReply: typeof import('../src/auth/signInReply');
}

export interface TestApp extends Modules {
  setActivity(state: ActivityState): void;
  /** What the system says of the network. */
  setReachable(isConnected: boolean): void;
  /** As when the system ends the app: nothing is said, and nothing more is written. */
  kill(): Promise<void>;
}

export async function startApp({
  databaseName,
  settings,
  network = RELIABLE,
  signIn,
}: {
  databaseName: string;
  settings: EnvironmentSettings;
  network?: Network;
  /** The user and the service's reply to a sign-in. */
  signIn: { userId: string; reply: unknown };
}): Promise<TestApp> {
  const activity = { state: 'active' as ActivityState, change: (_: ActivityState) => {} };
  const reach = { report: (_: ReachabilityState) => {} };
  const lines = breakableLines(network);
  let isAlive = true;
  const files: string[] = [];

  const database = jest.requireActual<typeof import('../src/platform/storage/database')>(
    '../src/platform/storage/database',
  );
  const modules = isolated(() => {
    for (const name of SHARED) {
      const library = jest.requireActual(name);
      jest.doMock(name, () => library);
    }
    jest.doMock('../src/platform/storage/database', () => ({
      ...database,
      openDatabase: (name: string) => {
        files.push(`${databaseName}-${name}`);
        return database.openDatabase(`${databaseName}-${name}`);
      },
    }));
    jest.doMock('../src/platform/network/tcp', () => ({ connectTcp: lines.connectTcp }));
    jest.doMock('../src/platform/system/environment', () => ({ environment: settings }));
    jest.doMock('../src/platform/system/activity', () => ({
      appActivity: {
        current: () => activity.state,
        subscribe: (listener: (state: ActivityState) => void) => {
          activity.change = listener;
        },
      },
    }));
    jest.doMock('../src/platform/network/reachability', () => ({
      reachability: {
        subscribe: (listener: (state: ReachabilityState) => void) => {
          reach.report = listener;
        },
      },
    }));
    jest.doMock('../src/im/messages/notificationSounds', () => ({ playSound: () => {} }));
    return {
      coordinator: require('../src/im/connection/coordinator'),
      storage: require('../src/storage'),
      runtime: require('../src/storage/sync/syncRuntime'),
      authStore: require('../src/auth/authStore'),
      signInReply: require('../src/auth/signInReply'),
    } as Modules;
  });

  const { coordinator, storage, authStore, signInReply } = modules;
  await storage.sqliteService.init();
  const { userId, reply } = signIn;
  const session = signInReply.normalizeSession(reply, Date.now());
  authStore.useAuthStore.getState().setSession({ id: userId, username: userId }, session);
  coordinator.startConnection();

  return {
    ...modules,
    setActivity(state) {
      if (!isAlive) return;
      activity.state = state;
      activity.change(state);
    },
    setReachable: isConnected => reach.report({ isConnected, isInternetReachable: isConnected }),
    async kill() {
      isAlive = false;
      lines.cut();
      activity.state = 'background';
      await Promise.all(files.map(file => connections.get(file)?.closeAsync()));
      coordinator.getGlobalTCPManager().disconnect();
    },
  };
}

/** Beneath the queue of the app: what is under way when one is closed is rolled back. */
const connections = new Map<string, SQLiteDatabase>();
const { openDatabaseAsync } = sqlite;
jest.spyOn(sqlite, 'openDatabaseAsync').mockImplementation(async name => {
  const connection = await openDatabaseAsync(name);
  connections.set(name, connection);
  return connection;
});

/** They hold no state of the app, and take seconds to load. */
const SHARED = [
  'react',
  'react-native',
  'zustand',
  'zustand/middleware',
  '@tanstack/react-query',
  'expo-crypto',
  'expo-application',
];

function isolated<Result>(load: () => Result): Result {
  const results: Result[] = [];
  jest.isolateModules(() => results.push(load()));
  return results[0] as Result;
}

function breakableLines(network: Network): { connectTcp: ConnectTcp; cut(): void } {
  const { connectTcp } = jest.requireActual<typeof import('../src/platform/network/tcp')>(
    '../src/platform/network/tcp',
  );
  const ends = new Set<() => void>();
  let isCut = false;
  return {
    connectTcp(options, handlers) {
      if (isCut) throw new Error('not connected');
      let { bytes: left, end: ending } = network();
      let isOver = false;
      const end = () => {
        isOver = true;
        ends.delete(end);
        socket.destroy();
      };
      /** Carries what fits; the rest is lost. */
      const carry = (bytes: Uint8Array, pass: (bytes: Uint8Array) => void) => {
        if (isOver) return;
        const carried = bytes.subarray(0, left);
        left -= carried.length;
        if (carried.length > 0) pass(carried);
        if (left > 0 || isOver || ending === 'silence') return;
        end();
        queueMicrotask(handlers.onClose);
      };
      const socket = connectTcp(options, {
        ...handlers,
        onData: chunk => carry(chunk, handlers.onData),
      });
      ends.add(end);
      return { write: bytes => carry(bytes, socket.write), destroy: end };
    },
    cut() {
      isCut = true;
      for (const end of ends) end();
    },
  };
}
