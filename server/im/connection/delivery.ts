/**
 * What the server tells phones by itself. Each push is repeated until the phone acknowledges it,
 * also after a reconnection, in the order in which it was sent.
 */

import type { DatabaseSync } from 'node:sqlite';
import { MINUTE } from '../../../src/core/time/durations';
import { CommandType, SERVER, TypeuEnum } from '../../../src/im/connection/protocol';
import type { Changes } from '../../records/changes';
import { timed } from '../../ticking';
import type { Login, Logins } from './logins';

const WEEK = 7 * 24 * 60 * MINUTE;

interface DeliverySettings {
  /** Milliseconds without acknowledgement after which a push is sent again. */
  repeatAfter: number;
}

export interface Delivery {
  /** `content` is the payload's text. */
  push(
    userIds: Iterable<string>,
    typeu: TypeuEnum,
    content: string,
    options?: {
      /** The phone that caused it and knows already. */
      except?: Login;
      /** Names it, for `withdraw`. */
      id?: string;
    },
  ): void;
  /** Ends the repetitions of a push. */
  withdraw(id: string): void;
  /** Sends what this phone missed. */
  resume(login: Login): void;
  acknowledge(login: Login, pushId: string): void;
  /** Keeps what a lost connection had not acknowledged. */
  pause(login: Login): void;
  stop(): void;
}

interface Push {
  typeu: TypeuEnum;
  content: string;
  expiresAt: number;
  sentAt: number;
  stored: boolean;
}

export function createDelivery({
  database,
  changes,
  logins,
  nextId,
  now,
  log,
  settings,
}: {
  database: DatabaseSync;
  changes: Changes;
  logins: Logins;
  nextId(): string;
  now(): number;
  log(line: string): void;
  settings: DeliverySettings;
}): Delivery {
  const rememberLogin = database.prepare('INSERT OR IGNORE INTO im_login VALUES (?, ?)');
  const loginIdsOf = database.prepare('SELECT login_id FROM im_login WHERE user_id = ?');
  const keep = database.prepare('INSERT OR IGNORE INTO im_push VALUES (?, ?, ?, ?, ?)');
  const forget = database.prepare('DELETE FROM im_push WHERE login_id = ? AND id = ?');
  const forgetEverywhere = database.prepare('DELETE FROM im_push WHERE id = ?');
  const forgetOld = database.prepare('DELETE FROM im_push WHERE login_id = ? AND expires_at <= ?');
  const missed = database.prepare('SELECT * FROM im_push WHERE login_id = ? ORDER BY id');

  const open = new Map<Login, Map<string, Push>>();

  function transmit(login: Login, id: string, push: Push): void {
    push.sentAt = now();
    const isSent = login.link.send({
      type: CommandType.COMMON_DATA,
      typeu: push.typeu,
      dataContent: push.content,
      from: SERVER,
      to: login.loginId,
      fp: id,
      QoS: true,
    });
    // It would fare no better the next time.
    if (!isSent) settle(login, id);
  }

  function settle(login: Login, pushId: string): void {
    const push = open.get(login)?.get(pushId);
    open.get(login)?.delete(pushId);
    if (push?.stored) forget.run(login.loginId, pushId);
  }

  const repeat = () => {
    const due = now() - settings.repeatAfter;
    for (const [login, pushes] of open) {
      for (const [id, push] of pushes) if (push.sentAt <= due) transmit(login, id, push);
    }
  };
  const timer = setInterval(timed({ log }, repeat), settings.repeatAfter / 4).unref();

  return {
    push(userIds, typeu, content, { except, id = nextId() } = {}) {
      const lifetime = lifetimeOf(typeu);
      const expiresAt = now() + (lifetime || WEEK);
      for (const userId of userIds) {
        if (lifetime > 0) {
          for (const { login_id } of loginIdsOf.all(userId)) {
            keep.run(login_id as string, id, typeu, content, expiresAt);
          }
        }
        for (const login of logins.of(userId)) {
          if (login === except) continue;
          const push = { typeu, content, expiresAt, sentAt: 0, stored: lifetime > 0 };
          changes.afterwards(() => {
            open.get(login)?.set(id, push);
            transmit(login, id, push);
          });
        }
      }
    },

    withdraw(id) {
      forgetEverywhere.run(id);
      for (const pushes of open.values()) pushes.delete(id);
    },

    resume(login) {
      rememberLogin.run(login.userId, login.loginId);
      forgetOld.run(login.loginId, now());
      const pushes = new Map<string, Push>();
      open.set(login, pushes);
      for (const row of missed.all(login.loginId)) {
        const push = {
          typeu: row.typeu as TypeuEnum,
          content: String(row.content),
          expiresAt: Number(row.expires_at),
          sentAt: 0,
          stored: true,
        };
        pushes.set(String(row.id), push);
        transmit(login, String(row.id), push);
      }
    },

    acknowledge: settle,

    pause(login) {
      const pushes = [...(open.get(login) ?? [])].filter(([, push]) => !push.stored);
      open.delete(login);
      if (pushes.length === 0) return;
      changes.run(() => {
        for (const [id, { typeu, content, expiresAt }] of pushes) {
          keep.run(login.loginId, id, typeu, content, expiresAt);
        }
      });
    },

    stop: () => clearInterval(timer),
  };
}

/**
 * How long a push waits for a phone that is away. Zero: not at all, because the phone's next
 * synchronisation brings the same.
 */
function lifetimeOf(typeu: TypeuEnum): number {
  switch (typeu) {
    case TypeuEnum.GROUP_CHAT:
    case TypeuEnum.SINGLE_CHAT:
    case TypeuEnum.MESSAGE_RECALL:
    case TypeuEnum.SESSION_READ_SYNC:
    case TypeuEnum.SESSION_PREF_SYNC:
    case TypeuEnum.SESSION_DELETE_SYNC:
      return 0;
    case TypeuEnum.CALL_INVITE:
    case TypeuEnum.CALL_ACCEPT:
    case TypeuEnum.CALL_REJECT:
    case TypeuEnum.CALL_HANGUP:
    case TypeuEnum.CALL_CANCEL:
      return MINUTE;
    default:
      return WEEK;
  }
}
