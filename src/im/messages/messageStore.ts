/** What the chat screens share live. The database keeps the messages; here they last until the app ends. */
import { create } from 'zustand';
import { ownUserId } from '../../auth/ownUser';
import { registerSignOutStep } from '../../auth/signOut';
import { extractPureUserId } from '../../core/ids';
import { logWarn } from '../../core/log';
import { RECALLED_TEXT } from '../../core/messages/content';
import { isKnownCall } from '../../core/messages/preview';
import { messageDAO } from '../../storage';
import type { ChatMessage } from '../connection/types';

export type { ChatMessage } from '../connection/types';

export interface Conversation {
  /** The peer's user id, or the group id. */
  id: string;
  type: 'single' | 'group';
  name: string;
  avatar?: string;
  lastMessage?: ChatMessage;
  unreadCount: number;
  /** Epoch milliseconds. */
  updatedAt: number;
  participants: string[];
  /** 1 is muted. */
  mute?: number;
}

interface MessageState {
  /** The latest first. */
  conversations: Conversation[];
  /** The conversation of the open chat room. */
  currentConversationId: string | null;
  /** By conversation, the newest message first. */
  messages: Readonly<Record<string, readonly ChatMessage[]>>;
  multiSelectMode: boolean;
  /** In the order of selection. */
  selectedIds: string[];
  /** Where the selection of a range begins. */
  lastClickedId: string | null;
  /** The part from 0 to 1 that is uploaded, by message. */
  uploadProgress: Readonly<Record<string, number>>;
}

interface MessageStore extends MessageState {
  /** Messages that came in or go out. One that is there already changes nothing. */
  addMessage(conversationId: string, message: ChatMessage): void;
  addMessages(messages: readonly ChatMessage[]): void;
  updateMessageStatus(messageId: string, status: ChatMessage['status']): void;
  /** Takes the fingerprint; also for messages that only the database holds. Never rejects. */
  markRecalled(messageId: string, text?: string): Promise<void>;
  deleteMessage(conversationId: string, messageId: string): void;
  /** Leaves the conversation's last message and the selection as they are. */
  removeSelectedMessages(conversationId: string, messageIds: readonly string[]): void;
  /** In place of those held; the newest first. */
  loadMessages(conversationId: string, messages: readonly ChatMessage[]): void;
  clearMessages(conversationId: string): void;

  setConversations(conversations: Conversation[]): void;
  /** One that is there already changes nothing. */
  addConversation(conversation: Conversation): void;
  updateConversation(conversationId: string, patch: Partial<Conversation>): void;
  setCurrentConversation(conversationId: string | null): void;
  markAsRead(conversationId: string): void;

  enterMultiSelect(messageId?: string): void;
  exitMultiSelect(): void;
  toggleSelect(messageId: string): void;
  selectMultiple(messageIds: readonly string[]): void;
  /** From the message tapped last to this one, in the order shown. */
  selectRange(messageId: string, shownIds: readonly string[]): void;

  setUploadProgress(messageId: string, fraction: number): void;
  clearUploadProgress(messageId: string): void;

  reset(): void;
}

/** Always the same list: another one would draw the rooms below anew, and in a browser they lose their place. */
const NOTHING_SELECTED = {
  multiSelectMode: false,
  selectedIds: [] as string[],
  lastClickedId: null,
};

const INITIAL: MessageState = {
  conversations: [],
  currentConversationId: null,
  messages: {},
  ...NOTHING_SELECTED,
  uploadProgress: {},
};

export const MAX_SELECTED = 99;

export const useMessageStore = create<MessageStore>()((set, get) => ({
  ...INITIAL,

  addMessage: (conversationId, message) =>
    set(state => withMessages(state, [{ ...message, conversationId }])),
  addMessages: messages => set(state => withMessages(state, messages)),

  updateMessageStatus: (messageId, status) =>
    set(state => withChanged(state, messageId, message => ({ ...message, status }))),

  async markRecalled(messageId, text = RECALLED_TEXT) {
    set(state =>
      withChanged(state, messageId, message => ({
        ...message,
        type: 'action',
        content: text,
      })),
    );
    try {
      await messageDAO.markRecalled(messageId);
    } catch (error) {
      logWarn(`[messageStore] persist recall failed: ${messageId}`, error);
    }
  },

  deleteMessage: (conversationId, messageId) =>
    set(({ messages, conversations }) => {
      const left = (messages[conversationId] ?? []).filter(message => message.id !== messageId);
      return {
        messages: { ...messages, [conversationId]: left },
        conversations: conversations.map(conversation =>
          conversation.id === conversationId && conversation.lastMessage?.id === messageId
            ? { ...conversation, lastMessage: left[0] }
            : conversation,
        ),
      };
    }),
  removeSelectedMessages(conversationId, messageIds) {
    const held = get().messages[conversationId];
    const left = held?.filter(({ id }) => !messageIds.includes(id));
    if (left) get().loadMessages(conversationId, left);
  },
  loadMessages: (conversationId, list) =>
    set(({ messages }) => ({ messages: { ...messages, [conversationId]: list } })),
  clearMessages: conversationId =>
    set(({ messages: { [conversationId]: _, ...messages } }) => ({ messages })),

  setConversations: conversations => set({ conversations }),
  addConversation: conversation =>
    set(({ conversations }) =>
      conversations.some(({ id }) => id === conversation.id)
        ? {}
        : { conversations: latestFirst([...conversations, conversation]) },
    ),
  updateConversation: (conversationId, patch) =>
    set(({ conversations }) => ({
      conversations: conversations.map(conversation =>
        conversation.id === conversationId ? { ...conversation, ...patch } : conversation,
      ),
    })),
  setCurrentConversation: currentConversationId => set({ currentConversationId }),
  markAsRead: conversationId => get().updateConversation(conversationId, { unreadCount: 0 }),

  enterMultiSelect: messageId =>
    set({
      multiSelectMode: true,
      selectedIds: messageId ? [messageId] : [],
      lastClickedId: messageId ?? null,
    }),
  exitMultiSelect: () => set(NOTHING_SELECTED),
  toggleSelect(messageId) {
    const held = get().selectedIds;
    const selectedIds = held.includes(messageId)
      ? held.filter(id => id !== messageId)
      : [...held, messageId];
    if (selectedIds.length <= MAX_SELECTED) set({ selectedIds, lastClickedId: messageId });
  },
  selectRange(messageId, shownIds) {
    const ends = [get().lastClickedId ?? '', messageId].map(id => shownIds.indexOf(id));
    if (ends.includes(-1)) return;
    get().selectMultiple(shownIds.slice(Math.min(...ends), Math.max(...ends) + 1));
  },
  selectMultiple: messageIds =>
    set(({ selectedIds }) => ({
      selectedIds: [...new Set([...selectedIds, ...messageIds])].slice(0, MAX_SELECTED),
    })),

  setUploadProgress: (messageId, fraction) =>
    set(({ uploadProgress }) => ({ uploadProgress: { ...uploadProgress, [messageId]: fraction } })),
  clearUploadProgress: messageId =>
    set(({ uploadProgress: { [messageId]: _, ...uploadProgress } }) => ({ uploadProgress })),

  reset: () => set(INITIAL),
}));

/** Muted conversations don't count. */
export const totalUnreadCount = ({ conversations }: MessageState) =>
  conversations.reduce((sum, { mute, unreadCount }) => sum + (mute === 1 ? 0 : unreadCount), 0);

registerSignOutStep('消息', () => useMessageStore.getState().reset());

/** The state with new messages; the same state when there are none among them. */
function withMessages(state: MessageState, added: readonly ChatMessage[]): MessageState {
  const messages = { ...state.messages };
  const conversations = new Map(state.conversations.map(item => [item.id, item]));
  const own = ownUserId();
  let isChanged = false;
  for (const message of added) {
    const id = message.conversationId;
    const held = messages[id] ?? [];
    if (held.some(other => isSame(other, message))) continue;
    isChanged = true;

    // Within one moment the order of arrival counts.
    const newer = held.filter(other => other.timestamp > message.timestamp);
    messages[id] = [...newer, message, ...held.slice(newer.length)];

    const isUnread =
      id !== state.currentConversationId &&
      extractPureUserId(message.senderId) !== own &&
      !isKnownCall(message.extra, own);
    const conversation = conversations.get(id) ?? conversationOf(message);
    conversations.set(id, {
      ...conversation,
      lastMessage: message,
      updatedAt: message.timestamp,
      unreadCount: conversation.unreadCount + (isUnread ? 1 : 0),
    });
  }
  if (!isChanged) return state;
  return { ...state, messages, conversations: latestFirst(conversations.values()) };
}

const latestFirst = (conversations: Iterable<Conversation>) =>
  [...conversations].sort((a, b) => b.updatedAt - a.updatedAt);

const isSame = (one: ChatMessage, other: ChatMessage) =>
  one.id === other.id || (one.fp !== undefined && one.fp === other.fp);

/** Stands in until the conversation list is read from the database again. */
const conversationOf = (message: ChatMessage): Conversation => ({
  id: message.conversationId,
  type: message.isGroup ? 'group' : 'single',
  name: message.senderId,
  unreadCount: 0,
  updatedAt: message.timestamp,
  participants: [message.senderId, message.receiverId],
});

/** Only the list with the message becomes a new one: other screens aren't drawn again. */
function withChanged(
  state: MessageState,
  messageId: string,
  change: (message: ChatMessage) => ChatMessage,
): MessageState {
  const isMeant = (message: ChatMessage) => message.id === messageId || message.fp === messageId;
  const changed = Object.entries(state.messages)
    .filter(([, list]) => list.some(isMeant))
    .map(([id, list]) => [id, list.map(message => (isMeant(message) ? change(message) : message))]);
  if (changed.length === 0) return state;
  return { ...state, messages: { ...state.messages, ...Object.fromEntries(changed) } };
}
