import { extractPureUserId } from '../core/ids';
import type { Routes } from '../core/navigation/routes';
import { asText, saysYes } from '../core/read';

interface Params {
  ChatRoom: {
    /** The other user's id, or the group's. */
    sessionId: string;
    /** As the opener knows the conversation. */
    name?: string;
    isGroup?: boolean;
    /** A message to show first, by id or fingerprint. */
    scrollToMessageId?: string;
  };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const chatRoutes: Routes<keyof Params> = {
  ChatRoom: {
    isMainRoad: true,
    read(given) {
      const id = asText(given.sessionId);
      if (id === undefined) return null;
      const isGroup = saysYes(given.isGroup);
      return {
        sessionId: isGroup ? id : extractPureUserId(id),
        name: asText(given.name),
        isGroup,
        scrollToMessageId: asText(given.scrollToMessageId),
      };
    },
    load: async () => (await import('./room/ChatRoomScreen')).ChatRoomScreen,
  },
};
