import { extractPureUserId } from '../core/ids';
import { type MergeForwardItem, readMergeForwardItems } from '../core/messages/cards';
import { type Routes, texts } from '../core/navigation/routes';
import { asText, saysYes } from '../core/read';
import { type LocationData, readLocationData } from '../media/location/locationData';
import {
  type ForwardMessageParams,
  type ForwardParams,
  readForwardMessage,
  readForwardMulti,
} from './forward/forwardParams';

interface Params {
  ChatRoom: {
    /** The other user's id, or the group's. */
    sessionId: string;
    /** As the opener knows the conversation. */
    name?: string;
    isGroup?: boolean;
    /** A message to show first, by id or fingerprint. */
    scrollToMessageId?: string;
    /** From the location picker: it is sent once. */
    locationData?: LocationData;
    /** A share that the user has confirmed for this conversation: the room sends it. */
    incomingShareTaskId?: string;
  };
  ShareConversationPicker: { taskId: string };
  ForwardMessage: ForwardMessageParams;
  ForwardMulti: ForwardParams;
  MergeForwardDetail: { messages: readonly MergeForwardItem[] };
  ReminderList: { conversationId: string; conversationName?: string };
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
        locationData: readLocationData(given.locationData),
        incomingShareTaskId: asText(given.incomingShareTaskId),
      };
    },
    load: async () => (await import('./room/ChatRoomScreen')).ChatRoomScreen,
  },
  ShareConversationPicker: {
    presentation: 'fullScreenModal',
    read: texts(['taskId']),
    load: async () =>
      (await import('./share/ShareConversationPickerScreen')).ShareConversationPickerScreen,
  },
  ForwardMessage: {
    title: '选择发送给',
    read: readForwardMessage,
    load: async () => (await import('./forward/ForwardPickerScreen')).ForwardMessageScreen,
  },
  ForwardMulti: {
    title: '选择发送给',
    read: readForwardMulti,
    load: async () => (await import('./forward/ForwardPickerScreen')).ForwardPickerScreen,
  },
  MergeForwardDetail: {
    title: '聊天记录',
    read: ({ messages }) => ({ messages: readMergeForwardItems(messages) }),
    load: async () => (await import('./forward/MergeForwardScreen')).MergeForwardScreen,
  },
  ReminderList: {
    title: ({ conversationName = '会话' }) => `${conversationName}的提醒`,
    read: texts(['conversationId'], ['conversationName']),
    load: async () => (await import('./reminders/ReminderListScreen')).ReminderListScreen,
  },
};
