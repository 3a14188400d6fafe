/**
 * The push vendor of phones that run in a browser.
 *
 * A phone opens a WebSocket at "/push", with "?registrationId=…" once it has been given an id, and
 * keeps it open as long as the page lives. It only listens; each message is one JSON text:
 *
 *   {"registrationId": "…"}   first, always: the id to keep, new when the named one is not known
 *   {"notification": {"messageID": "…", "title": "…", "content": "…", "extras": {"type": "chat", …}}}
 *
 * An id belongs to the account that signed in with it last, until that account signs out.
 */
import { randomBytes } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { Context, PushVendor } from './context';

export interface PushService extends PushVendor {
  bind(registrationId: string, userId: string): void;
  release(registrationId: string): void;
  releaseAll(userId: string): void;
  accept(socket: WebSocket, query: URLSearchParams): void;
}

export function createPushService({
  database,
  nextId,
}: Pick<Context, 'database' | 'nextId'>): PushService {
  database.exec(
    'CREATE TABLE IF NOT EXISTS push_registrations (id TEXT PRIMARY KEY, user_id TEXT)',
  );
  const sockets = new Map<string, WebSocket>();

  const setUser = (registrationId: string, userId: string | null) =>
    database
      .prepare('UPDATE push_registrations SET user_id = ? WHERE id = ?')
      .run(userId, registrationId);

  function register(): string {
    const id = randomBytes(16).toString('hex');
    database.prepare('INSERT INTO push_registrations VALUES (?, NULL)').run(id);
    return id;
  }

  return {
    bind: setUser,
    release: registrationId => setUser(registrationId, null),
    releaseAll(userId) {
      database
        .prepare('UPDATE push_registrations SET user_id = NULL WHERE user_id = ?')
        .run(userId);
    },

    accept(socket, query) {
      const known = database
        .prepare('SELECT id FROM push_registrations WHERE id = ?')
        .get(query.get('registrationId') ?? '');
      const registrationId = known ? String(known.id) : register();
      sockets.set(registrationId, socket);
      socket.on('close', () => {
        if (sockets.get(registrationId) === socket) sockets.delete(registrationId);
      });
      socket.send(JSON.stringify({ registrationId }));
    },

    notify(userId, notification) {
      const message = JSON.stringify({ notification: { messageID: nextId(), ...notification } });
      const phones = database
        .prepare('SELECT id FROM push_registrations WHERE user_id = ?')
        .all(userId);
      for (const { id } of phones) sockets.get(String(id))?.send(message);
    },
  };
}
