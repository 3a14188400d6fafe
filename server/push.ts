/**
 * The push vendor of phones that run in a browser.
 *
 * A phone opens a WebSocket at "/push", with "?registrationId=…" once it has been given an id, and
 * keeps it open as long as the page lives. It only listens; each message is one JSON text:
 *
 *   {"registrationId": "…"}   first, always: the id to keep, new when none was named
 *   {"notification": {"messageID": "…", "title": "…", "content": "…", "extras": {"type": "chat", …}}}
 *
 * An id belongs to the session that was opened with it last, until that session ends. Only then is
 * it written down: anybody may open a socket.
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
  database.exec('DELETE FROM push_phones WHERE session_id IS NULL');
  const phonesOf = database.prepare('SELECT id FROM push_phones WHERE user_id = ?');
  const sockets = new Map<string, WebSocket>();

  return {
    bind(registrationId, { id, accountId }) {
      if (!isRegistrationId(registrationId)) return;
      database
        .prepare('INSERT OR REPLACE INTO push_phones VALUES (?, ?, ?)')
        .run(registrationId, accountId, id);
    },
    release({ id }) {
      database.prepare('DELETE FROM push_phones WHERE session_id = ?').run(id);
    },

    accept(socket, query) {
      const named = query.get('registrationId') ?? '';
      const registrationId = isRegistrationId(named) ? named : randomBytes(16).toString('hex');
      sockets.set(registrationId, socket);
      socket.on('close', () => {
        if (sockets.get(registrationId) === socket) sockets.delete(registrationId);
      });
      socket.send(JSON.stringify({ registrationId }));
    },

    notify(userId, notification) {
      const message = JSON.stringify({ notification: { messageID: nextId(), ...notification } });
      for (const { id } of phonesOf.all(userId)) sockets.get(String(id))?.send(message);
    },
  };
}

/** Not to be guessed, so whoever names one has been given it. */
const isRegistrationId = (text: string) => /^[0-9a-f]{32}$/.test(text);
