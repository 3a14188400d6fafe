import type { Routes } from '../core/navigation/routes';
import { asOneOf, asText, saysYes } from '../core/read';
import { CATEGORIES, FILTER_TYPES, type FilterType, type SearchCategory } from './categories';

interface Params {
  Search: {
    /** Messages and files only of the chat with this user, or of this group. */
    sessionId?: string;
    sessionName?: string;
    isGroup?: boolean;
    initialCategory?: SearchCategory;
  };
  ConversationSearch: {
    conversationId: string;
    isGroup: boolean;
    title: string;
    filterType?: FilterType;
  };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const searchRoutes: Routes<keyof Params> = {
  Search: {
    isMainRoad: true,
    animation: 'slide_from_right',
    read: given => ({
      sessionId: asText(given.sessionId),
      sessionName: asText(given.sessionName),
      isGroup: saysYes(given.isGroup),
      initialCategory: CATEGORIES.find(({ key }) => key === given.initialCategory)?.key,
    }),
    load: async () => (await import('./SearchScreen')).SearchScreen,
  },
  ConversationSearch: {
    read(given) {
      const conversationId = asText(given.conversationId);
      if (conversationId === undefined) return null;
      return {
        conversationId,
        isGroup: saysYes(given.isGroup),
        title: asText(given.title) ?? '',
        filterType: asOneOf(given.filterType, FILTER_TYPES),
      };
    },
    load: async () =>
      (await import('./conversation/ConversationSearchScreen')).ConversationSearchScreen,
  },
};
