/** The messaging side of the service: everything that travels over the phones' TCP connections. */

import { parseJson } from '../../src/core/json';
import { asFields } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import type { Api, Context, ImServer } from '../context';
import type { Assistants, Feature } from '../feature';
import { success, toJson } from '../replies';
import { createChat } from './chat/chat';
import { chatHandlers } from './chat/chatCommands';
import { createDispatcher, createOnce } from './connection/commands';
import { createListener } from './connection/connections';
import { createDelivery } from './connection/delivery';
import { Logins } from './connection/logins';
import { conversationHandlers } from './conversations/conversationCommands';
import { createConversations } from './conversations/conversations';
import { addSessionRoutes } from './conversations/sessionRoutes';
import { tellOfProfileChanges } from './profiles';
import { SCHEMA } from './schema';
import { createSync, type SyncSettings } from './sync/sync';

export interface RunningImServer extends ImServer {
  /** Resolves with the port: 0 asks for a free one. */
  listen(port: number, host: string, features: readonly Feature[]): Promise<number>;
  close(): Promise<void>;
  /** Adds the requests about messages. */
  routes(api: Api): void;
}

export interface ImSettings extends SyncSettings {
  /** Milliseconds without acknowledgement after which a push is sent again. */
  repeatAfter: number;
  /** Milliseconds after which a phone is gone that neither says nor takes anything. */
  silence: number;
}

/** Phones send a heartbeat every 15 seconds. */
const DEFAULTS: ImSettings = {
  repeatAfter: 10_000,
  silence: 90_000,
  pageSize: 200,
  chunkSize: 32_000,
};

export function createImServer(context: Context, given: Partial<ImSettings> = {}): RunningImServer {
  const settings = { ...DEFAULTS, ...given };
  const { database, accounts, changes, faults, nextId, now, log } = context;
  database.exec(SCHEMA);

  const logins = new Logins();
  const delivery = createDelivery({ database, changes, logins, nextId, now, log, settings });
  const conversations = createConversations(context);
  const chat = createChat(context, conversations, delivery);
  const sync = createSync(context, conversations, settings);
  const once = createOnce(database);
  tellOfProfileChanges(context);
  let listener: ReturnType<typeof createListener> | undefined;

  function dispatcherFor(features: readonly Feature[]) {
    const assistants: Assistants = Object.assign({}, ...features.map(it => it.assistants));
    const chatting = chatHandlers(context, chat, message => {
      assistants[message.to]?.(message.from, message.content);
      for (const feature of features) feature.onDirectMessage?.(message);
    });
    const handlers = {
      repeatable: {
        ...chatting.repeatable,
        ...conversationHandlers(conversations, delivery, once),
        [TypeuEnum.SYNC_DELTA_REQUEST]: sync.sendPage,
      },
      once: Object.assign({}, chatting.once, ...features.map(it => it.commands)),
    };
    return createDispatcher({ changes, once, handlers, log });
  }

  return {
    listen(port, host, features) {
      const onCommand = dispatcherFor(features);
      listener = createListener({ accounts, faults, logins, delivery, log, onCommand, settings });
      return listener.listen(port, host);
    },
    async close() {
      delivery.stop();
      await listener?.close();
    },
    routes(api) {
      addSessionRoutes(api, context, conversations);
      api.post('/message/deleteMessage', request => {
        const fingerprint = request.req.query('fingerPrint') ?? '';
        changes.run(() => chat.deleteOwn(request.var.account.id, fingerprint));
        return success();
      });
    },
    post: message => changes.run(() => chat.post(message)),
    send: (userIds, typeu, payload, options) =>
      delivery.push(
        userIds,
        typeu,
        typeof payload === 'string' ? payload : toJson(payload),
        options,
      ),
    replace: chat.messages.replace,
    hide(userId, place) {
      conversations.hide(userId, place);
      delivery.push([userId], TypeuEnum.SESSION_DELETE_SYNC, '{}');
    },
    message(userId, fingerprint) {
      const json = chat.messages.shownTo(userId, fingerprint);
      return json === undefined ? undefined : asFields(parseJson(json));
    },
    cardSenders: chat.messages.cardSenders,
    forgetChanges: userId => sync.forgetChanges(userId),
    disconnect: ({ id, accountId }) => logins.disconnect(accountId, id),
    isOnline: userId => logins.isOnline(userId),
  };
}
