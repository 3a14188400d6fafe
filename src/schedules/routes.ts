import type { Routes } from '../core/navigation/routes';
import { asOneOf, asText, asTextList, type Fields, saysYes } from '../core/read';
import { isDateKey } from '../core/time/calendar';
import { EVENT_TYPES, type EventType, readScheduleDraft, type ScheduleDraft } from './schedule';

/** One occurrence of a series, when it has a date. */
interface Occurrence {
  eventId?: string;
  instanceDate?: string;
}

interface Params {
  Schedule: undefined;
  ScheduleDetail: Occurrence;
  /** Without an id, a new event; the other parameters are for that. */
  ScheduleEdit: Occurrence & {
    eventType?: EventType;
    draft?: ScheduleDraft;
    initialParticipants?: readonly string[];
    /** It gets the event's card. */
    sourceConversationId?: string;
    sourceConversationIsGroup?: boolean;
    sourceMessageIds?: readonly string[];
  };
}

declare global {
  namespace ReactNavigation {
    interface RootParamList extends Params {}
  }
}

export const schedulesRoutes: Routes<keyof Params> = {
  Schedule: { load: async () => (await import('./calendar/ScheduleScreen')).ScheduleScreen },
  ScheduleDetail: {
    title: '日程详情',
    read: readOccurrence,
    load: async () => (await import('./detail/ScheduleDetailScreen')).ScheduleDetailScreen,
  },
  ScheduleEdit: {
    read(given) {
      const occurrence = readOccurrence(given);
      return (
        occurrence && {
          ...occurrence,
          eventType: asOneOf(given.eventType, EVENT_TYPES),
          draft: readScheduleDraft(given.draft),
          initialParticipants: listIfGiven(given.initialParticipants),
          sourceConversationId: asText(given.sourceConversationId),
          sourceConversationIsGroup: saysYes(given.sourceConversationIsGroup),
          sourceMessageIds: listIfGiven(given.sourceMessageIds),
        }
      );
    },
    load: async () => (await import('./editor/ScheduleEditScreen')).ScheduleEditScreen,
  },
};

/** A date that is none is not dropped: what was meant for one day would reach the whole series. */
function readOccurrence(given: Fields): Occurrence | null {
  const instanceDate = asText(given.instanceDate);
  if (instanceDate && !isDateKey(instanceDate)) return null;
  return { eventId: asText(given.eventId), instanceDate };
}

const listIfGiven = (value: unknown) => (Array.isArray(value) ? asTextList(value) : undefined);
