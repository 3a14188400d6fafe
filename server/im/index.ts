/** The messaging side of the service: everything that travels over the phones' TCP connections. */
import { TypeuEnum } from '../../src/im/connection/protocol';
import type { Api, Context, ImServer } from '../context';
import { success, toJson } from '../replies';
import { callHandlers } from './calls';
import { createCapabilities } from './capabilities';
import { createChanges } from './changes';
import { chatHandlers } from './chatCommands';
import { createDispatcher, createOnce } from './commands';
import { createListener } from './connections';
import { conversationHandlers } from './conversationCommands';
import { createCustomerService } from './customerService';
import { createDelivery } from './delivery';
import { friendHandlers } from './friendCommands';
import { addFriendRoutes } from './friendRoutes';
import { groupHandlers } from './groupCommands';
import { addGroupRoutes } from './groupRoutes';
import type { ImContext } from './imContext';
import { Logins } from './logins';
import { CUSTOMER_SERVICE } from './people';
import { tellOfProfileChanges } from './profiles';
import { SCHEMA } from './schema';
import { createSync, type SyncSettings } from './sync';

export interface RunningImServer extends ImServer {
  /** Resolves with the port: 0 asks for a free one. */
  listen(port: number, host?: string): Promise<number>;
  close(): Promise<void>;
  /** Adds the requests of contacts, groups, messages and customer service. */
  routes(api: Api): void;
}

export interface ImSettings extends SyncSettings {
  /** Milliseconds without acknowledgement after which a push is sent again. */
  repeatAfter: number;
}

const DEFAULTS: ImSettings = { repeatAfter: 10_000, pageSize: 200, chunkSize: 32_000 };

export function createImServer(
  context: Omit<Context, 'im'>,
  given: Partial<ImSettings> = {},
): RunningImServer {
  const settings = { ...DEFAULTS, ...given };
  const { database, accounts, push, faults, nextId, now, log } = context;
  database.exec(SCHEMA);

  const changes = createChanges(database);
  const logins = new Logins();
  const delivery = createDelivery({ database, changes, logins, nextId, now, settings });
  const shared: ImContext = {
    ...{ database, accounts, push, faults, nextId, now, log },
    ...{ changes, delivery, logins },
  };
  const capabilities = createCapabilities(shared);
  const { friendships, conversations, chat } = capabilities;
  const customerService = createCustomerService(shared, chat);
  const sync = createSync(shared, conversations, settings);
  const once = createOnce(database);
  tellOfProfileChanges(shared, friendships);

  const chatting = chatHandlers(shared, capabilities, {
    [CUSTOMER_SERVICE]: customerService.answer,
  });
  const onCommand = createDispatcher({
    changes,
    once,
    handlers: {
      repeatable: {
        ...chatting.repeatable,
        ...conversationHandlers(conversations, delivery, once),
        [TypeuEnum.SYNC_DELTA_REQUEST]: sync.sendPage,
      },
      once: {
        ...chatting.once,
        ...friendHandlers(shared, capabilities),
        ...groupHandlers(shared, capabilities),
        ...callHandlers(shared, capabilities),
      },
    },
    log,
  });
  const listener = createListener({ ...shared, onCommand });

  return {
    listen: (port, host = '127.0.0.1') => listener.listen(port, host),
    async close() {
      delivery.stop();
      customerService.stop();
      await listener.close();
    },
    routes(api) {
      addFriendRoutes(api, { database, accounts, friendships });
      addGroupRoutes(api, { database, accounts });
      customerService.addRoutes(api);
      api.post('/message/deleteMessage', request => {
        const fingerprint = request.req.query('fingerPrint') ?? '';
        changes.run(() => chat.deleteOwn(request.var.account.id, fingerprint));
        return success();
      });
    },
    forgetChanges: userId => sync.forgetChanges(userId),
    send: (userId, typeu, payload) => delivery.push([userId], typeu, toJson(payload)),
    kickOut: (userId, reason) => logins.kickOut(userId, reason),
    isOnline: userId => logins.isOnline(userId),
  };
}
