/**
 * The push vendor of phones that run in a browser.
 *
 * A phone opens a WebSocket at "/push", with "?registrationId=…" once it has been given an id, and
 * keeps it open as long as the page lives. It only listens; each message is one JSON text:
 *
 *   {"registrationId": "…"}   first, always: the id to keep, new when the named one is not known
 *   {"notification": {"messageID": "…", "title": "…", "content": "…", "extras": {"type": "chat", …}}}
 *
 * An id belongs to the session that was opened with it last, until that session ends.
 */
import { randomBytes } from 'node:crypto';
import type { WebSocket } from 'ws';
import type { Context, PushVendor, Session } from './context';

export interface PushService extends PushVendor {
  bind(registrationId: string, session: Session): void;
  release(session: Session): void;
  accept(socket: WebSocket, query: URLSearchParams): void;
}

export function createPushService({
  database,
  nextId,
}: Pick<Context, 'database' | 'nextId'>): PushService {
  database.exec(
    'CREATE TABLE IF NOT EXISTS push_phones (id TEXT PRIMARY KEY, user_id TEXT, session_id INTEGER)',
  );
  const sockets = new Map<string, WebSocket>();

  function register(): string {
    const id = randomBytes(16).toString('hex');
    database.prepare('INSERT INTO push_phones (id) VALUES (?)').run(id);
    return id;
  }

  return {
    bind(registrationId, { id, accountId }) {
      database
        .prepare('UPDATE push_phones SET user_id = ?, session_id = ? WHERE id = ?')
        .run(accountId, id, registrationId);
    },
    release({ id }) {
      database
        .prepare('UPDATE push_phones SET user_id = NULL, session_id = NULL WHERE session_id = ?')
        .run(id);
    },

    accept(socket, query) {
      const known = database
        .prepare('SELECT id FROM push_phones WHERE id = ?')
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
      const phones = database.prepare('SELECT id FROM push_phones WHERE user_id = ?').all(userId);
      for (const { id } of phones) sockets.get(String(id))?.send(message);
    },
  };
}
