/**
 * What the server tells phones by itself. Each push is repeated until the phone acknowledges it,
 * also after a reconnection, in the order in which it was sent. A phone is sent no more than it
 * takes: for the rest it counts as away.
 */

import type { DatabaseSync } from 'node:sqlite';
import { MINUTE } from '../../../src/core/time/durations';
import { CommandType, SERVER, TypeuEnum } from '../../../src/im/connection/protocol';
import type { Changes } from '../../records/changes';
import { timed } from '../../ticking';
import { MOST_UNREAD } from './link';
import type { Login, Logins } from './logins';

/** For each phone; the newest. All that they say is that something is to be read again. */
const MOST_KEPT = 500;
/** Characters, of what is on its way to a phone. */
const MOST_UNCONFIRMED = 2_000_000;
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
  /** The phone has taken what was sent to it: it gets the next that waits. */
  goOn(login: Login): void;
  acknowledge(login: Login, pushId: string): void;
  /** Keeps what a lost connection had not acknowledged. */
  pause(login: Login): void;
  stop(): void;
}

interface Push {
  typeu: TypeuEnum;
  content: string;
  expiresAt: number;
  stored: boolean;
}

/** How far one phone has been told. */
interface Telling {
  /** On their way, by id. */
  unconfirmed: Map<string, Push & { sentAt: number }>;
  /** Characters of these. */
  length: number;
  /** The id of the newest that was sent. */
  last: string;
  /** Later ones wait where they are kept. */
  isBehind: boolean;
  /** Later ones that aren't kept come with the phone's next synchronisation. */
  isToSync: boolean;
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
  // Two connections of one phone can leave the same behind.
  const insert = database.prepare('INSERT OR IGNORE INTO im_push VALUES (?, ?, ?, ?, ?)');
  const forget = database.prepare('DELETE FROM im_push WHERE login_id = ? AND id = ?');
  const forgetEverywhere = database.prepare('DELETE FROM im_push WHERE id = ?');
  const forgetOld = database.prepare('DELETE FROM im_push WHERE login_id = ? AND expires_at <= ?');
  const forgetRepeated = database.prepare(
    `DELETE FROM im_push WHERE login_id = ?1 AND id NOT IN (
       SELECT max(id) FROM im_push WHERE login_id = ?1 GROUP BY typeu, content)`,
  );
  const forgetOldest = database.prepare(
    `DELETE FROM im_push WHERE login_id = ?1 AND id <= (
       SELECT id FROM im_push WHERE login_id = ?1 ORDER BY id DESC LIMIT 1 OFFSET ${MOST_KEPT})`,
  );
  const keptAfter = database.prepare(
    'SELECT * FROM im_push WHERE login_id = ? AND id > ? AND expires_at > ? ORDER BY id',
  );

  const open = new Map<Login, Telling>();
  /** By login id, since it was last tidied: each time would take longer than the keeping itself. */
  const keptSince = new Map<string, number>();

  function keep(loginId: string, id: string, { typeu, content, expiresAt }: Push): void {
    insert.run(loginId, id, typeu, content, expiresAt);
    const count = (keptSince.get(loginId) ?? 0) + 1;
    keptSince.set(loginId, count % MOST_KEPT);
    if (count === MOST_KEPT) tidy(loginId);
  }

  /** Nobody is told twice of the same, nor of more than can matter. */
  function tidy(loginId: string): void {
    forgetOld.run(loginId, now());
    forgetRepeated.run(loginId);
    forgetOldest.run(loginId);
  }

  function transmit(login: Login, id: string, push: Push): void {
    open.get(login)?.unconfirmed.set(id, { ...push, sentAt: now() });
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

  function tell(login: Login, telling: Telling, id: string, push: Push): void {
    telling.length += push.content.length;
    telling.last = id;
    transmit(login, id, push);
  }

  function settle(login: Login, pushId: string): void {
    const telling = open.get(login);
    const push = telling?.unconfirmed.get(pushId);
    if (!telling || !push) return;
    telling.unconfirmed.delete(pushId);
    telling.length -= push.content.length;
    if (push.stored) forget.run(login.loginId, pushId);
  }

  const isFull = ({ link }: Login, { unconfirmed, length }: Telling) =>
    unconfirmed.size >= MOST_KEPT || length >= MOST_UNCONFIRMED || link.unread() > MOST_UNREAD;

  function goOn(login: Login): void {
    const telling = open.get(login);
    if (!telling?.isBehind || isFull(login, telling)) return;
    for (const row of keptAfter.iterate(login.loginId, telling.last, now())) {
      const [typeu, content] = [Number(row.typeu), String(row.content)];
      const push = { typeu, content, expiresAt: Number(row.expires_at), stored: true };
      tell(login, telling, String(row.id), push);
      if (isFull(login, telling)) return;
    }
    telling.isBehind = false;
    if (!telling.isToSync) return;
    telling.isToSync = false;
    const hint = { typeu: TypeuEnum.SESSION_READ_SYNC, content: '{}', expiresAt: 0, stored: false };
    tell(login, telling, nextId(), hint);
  }

  const repeat = () => {
    const due = now() - settings.repeatAfter;
    for (const [login, { unconfirmed }] of open) {
      // What it has not taken yet need not be said again.
      if (login.link.unread() > 0) continue;
      for (const [id, push] of unconfirmed) if (push.sentAt <= due) transmit(login, id, push);
    }
  };
  const timer = setInterval(timed({ log }, repeat), settings.repeatAfter / 4).unref();

  return {
    push(userIds, typeu, content, { except, id = nextId() } = {}) {
      const lifetime = lifetimeOf(typeu);
      const stored = lifetime > 0;
      const push = { typeu, content, expiresAt: now() + (lifetime || WEEK), stored };
      for (const userId of userIds) {
        if (stored) {
          for (const { login_id } of loginIdsOf.all(userId)) keep(String(login_id), id, push);
        }
        for (const login of logins.of(userId)) {
          if (login === except) continue;
          changes.afterwards(() => {
            const telling = open.get(login);
            if (!telling) return;
            telling.isBehind ||= isFull(login, telling);
            if (!telling.isBehind) tell(login, telling, id, push);
            else telling.isToSync ||= !stored;
          });
        }
      }
    },

    withdraw(id) {
      forgetEverywhere.run(id);
      for (const login of open.keys()) settle(login, id);
    },

    resume(login) {
      rememberLogin.run(login.userId, login.loginId);
      tidy(login.loginId);
      const nothing = { unconfirmed: new Map(), length: 0, last: '' };
      open.set(login, { ...nothing, isBehind: true, isToSync: false });
      goOn(login);
    },

    goOn,

    acknowledge(login, pushId) {
      settle(login, pushId);
      goOn(login);
    },

    pause(login) {
      const pushes = [...(open.get(login)?.unconfirmed ?? [])].filter(([, push]) => !push.stored);
      open.delete(login);
      if (pushes.length === 0) return;
      changes.run(() => {
        for (const [id, push] of pushes) keep(login.loginId, id, push);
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
