/**
 * Chat messages that arrive. What comes in one turn is handled together: into the store at once,
 * then into the database, and what is new there is announced.
 */

import { ownUserId } from '../../auth/ownUser';
import { oneAtATime } from '../../core/async/oneAtATime';
import { useSettingsStore } from '../../core/device/settings';
import { syncEmitter } from '../../core/events';
import { extractPureUserId, generateCombineId } from '../../core/ids';
import { logError, logWarn } from '../../core/log';
import { RECALLED_TEXT } from '../../core/messages/content';
import { isMessageKind, MsgTypeCode, mapTypeToMsgType } from '../../core/messages/kinds';
import { formatSessionPreview, isKnownCall } from '../../core/messages/preview';
import { getCurrentRouteSnapshot, type RouteSnapshot } from '../../core/navigation/navigation';
import { asOneOf, isFields } from '../../core/read';
import { beijingTime } from '../../core/time/beijingTime';
import { MessageLocalStatus, messageDAO, sessionDAO } from '../../storage';
import {
  type ReceivedMessage,
  storeReceivedMessages,
} from '../../storage/messages/receivedMessages';
import type { TCPConnectionManager } from '../connection/connection';
import { type ChatMessage, MESSAGE_STATUSES } from '../connection/types';
import { isViewingConversation, presentForegroundMessageBanner } from '../messages/banner';
import { tellWhenFull } from '../messages/fullDevice';
import { isCurrentUserMentioned } from '../messages/mentions';
import { useMessageStore } from '../messages/messageStore';
import { playSound } from '../messages/notificationSounds';
import { findSession, messagesWith, peerOf } from '../messages/peer';
import { useFriendStore } from '../people/friendStore';

export function createMessageHandler(manager: Pick<TCPConnectionManager, 'syncSessions'>) {
  let arrived: ChatMessage[] = [];
  /** A recall must find the message that came before it. */
  const inTurn = oneAtATime();
  const inOrder = (work: () => Promise<void>, problem: string) =>
    void inTurn(work).catch(error => {
      logError(problem, error);
      tellWhenFull(error);
    });

  function handleArrived(): void {
    const messages = arrived;
    arrived = [];
    const surroundings = currentSurroundings();
    useMessageStore.getState().addMessages(messages);
    const sounds = messages.map(message => soundOf(message, surroundings));
    playSound(sounds.findLast(sound => sound !== 'none') ?? 'none');
    inOrder(async () => {
      if (await storeAndAnnounce(messages, surroundings)) manager.syncSessions('0');
    }, '[TCP] Failed to save incoming message to SQLite:');
  }

  return {
    receive(message: unknown): void {
      if (!isPersistableChatMessage(message)) {
        logWarn('[TCP] Ignoring invalid chat message payload');
      } else if (arrived.push(message) === 1) {
        queueMicrotask(handleArrived);
      }
    },

    recall(fingerprint: string): void {
      queueMicrotask(() =>
        inOrder(() => applyRecall(fingerprint), '[TCP] MESSAGE_RECALL session update failed:'),
      );
    },

    /** Resolves when everything that has arrived so far is stored. */
    settled: () =>
      new Promise<void>(resolve => queueMicrotask(() => resolve(inTurn(async () => {})))),
  };
}

/** Pushes without an event of their own arrive by the same way as messages. */
export function isPersistableChatMessage(value: unknown): value is ChatMessage {
  if (!isFields(value)) return false;
  const { id, senderId, receiverId, conversationId, type, content, timestamp } = value;
  const { status, isGroup = false, fp, extra } = value;
  return (
    [id, senderId, receiverId, conversationId].every(isFilled) &&
    isMessageKind(type) &&
    typeof content === 'string' &&
    Number.isFinite(timestamp) &&
    asOneOf(status, MESSAGE_STATUSES) !== undefined &&
    typeof isGroup === 'boolean' &&
    (fp === undefined || isFilled(fp)) &&
    (extra === undefined || isFields(extra))
  );
}

const isFilled = (value: unknown) => typeof value === 'string' && value.trim() !== '';

/** What the user does and has set at the moment when messages arrive. */
interface Surroundings {
  ownId: string;
  route: RouteSnapshot | undefined;
  sounds: {
    notificationSound: string;
    mentionSound: string;
    specialSound: string;
  };
  mutedConversations: ReadonlySet<string>;
  starredFriends: ReadonlySet<string>;
}

function currentSurroundings(): Surroundings {
  const { conversations } = useMessageStore.getState();
  const { friends } = useFriendStore.getState();
  return {
    ownId: ownUserId(),
    route: getCurrentRouteSnapshot(),
    sounds: useSettingsStore.getState(),
    mutedConversations: new Set(conversations.filter(item => item.mute === 1).map(item => item.id)),
    starredFriends: new Set(
      friends.filter(friend => friend.starMark === 1).map(friend => friend.userId),
    ),
  };
}

/** The user wrote the message, on another device, was in its call or is looking at its conversation. */
const isRead = (message: ChatMessage, { ownId, route }: Pick<Surroundings, 'ownId' | 'route'>) =>
  extractPureUserId(message.senderId) === ownId ||
  isKnownCall(message.extra, ownId) ||
  isViewingConversation(route, message.conversationId);

/** Exactly one setting decides: "none" there is silence, also when another would sound. */
function soundOf(message: ChatMessage, surroundings: Surroundings): string {
  const { ownId, sounds, mutedConversations, starredFriends } = surroundings;
  const isSilent = isRead(message, surroundings) || mutedConversations.has(message.conversationId);
  if (isSilent) return 'none';
  if (!message.isGroup && starredFriends.has(message.senderId)) return sounds.specialSound;
  if (message.isGroup && isCurrentUserMentioned(message.extra, ownId)) return sounds.mentionSound;
  return sounds.notificationSound;
}

/** False when all of them were known already. */
async function storeAndAnnounce(
  messages: readonly ChatMessage[],
  surroundings: Surroundings,
): Promise<boolean> {
  const { ownId } = surroundings;
  // Signed out meanwhile: the server keeps the messages for the next sign-in.
  if (!ownId) return false;
  const stored = await storeReceivedMessages(
    messages.map(message => ({ ...rowsOf(message, ownId), isRead: isRead(message, surroundings) })),
  );
  if (stored.size === 0) return false;
  syncEmitter.emit('messagesChanged');
  const unread = messages.filter(
    message => stored.has(message.fp ?? message.id) && !isRead(message, surroundings),
  );
  await showBanner(unread, ownId);
  syncEmitter.emit('sessionsChanged');
  return true;
}

/** For the latest of the messages that may have one. */
async function showBanner(messages: readonly ChatMessage[], ownId: string): Promise<void> {
  const byConversation = new Map(messages.map(message => [message.conversationId, message]));
  for (const { conversationId, senderId, isGroup } of [...byConversation.values()].reverse()) {
    const session = await findSession({ id: conversationId, isGroup }, ownId);
    const announced = { conversationId, senderId, isGroup, currentUserId: ownId };
    if (session && presentForegroundMessageBanner({ ...announced, session })) return;
  }
}

/** The message's row, and what its conversation shows of it. */
function rowsOf(message: ChatMessage, ownId: string): Omit<ReceivedMessage, 'isRead'> {
  const { conversationId, isGroup, content, timestamp, extra } = message;
  const msgType = mapTypeToMsgType(message.type);
  const ext = extra ? JSON.stringify(extra) : null;
  const isMine = extractPureUserId(message.senderId) === ownId;
  // Without a sequence the time stands in until a page brings it.
  const msgSeq = message.msgSeq ?? String(timestamp);
  return {
    row: {
      msg_from: message.senderId,
      msg_to: message.receiverId,
      group_id: isGroup ? conversationId : null,
      combine_id: isGroup ? null : generateCombineId(ownId, conversationId),
      msg_seq: msgSeq,
      seq_local: message.msgSeq ? 0 : 1,
      msg_content: content,
      msg_type: msgType,
      ext,
      finger_print: message.fp ?? message.id,
      server_id: message.serverId,
      send_time: beijingTime(timestamp),
      local_status: MessageLocalStatus.COMPLETED,
    },
    conversation: {
      userId: ownId,
      friendId: isGroup ? null : conversationId,
      groupId: isGroup ? conversationId : null,
      content: formatSessionPreview({ content, msgType, extra, isMine }),
      msgType,
      msgSeq,
      extra: ext,
    },
    time: timestamp,
  };
}

/** The message becomes a notice, and its conversation says so where it is the last one. */
export async function applyRecall(fingerprint: string): Promise<void> {
  await useMessageStore.getState().markRecalled(fingerprint);
  syncEmitter.emit('messagesChanged');
  const row = await messageDAO.getMessageByFingerprint(fingerprint);
  const userId = ownUserId();
  if (!row || !userId) return;
  const peer = peerOf(row, userId);
  const session = await findSession(peer, userId);
  const [newest] = await messageDAO.getNewestMessages(messagesWith(peer, userId), 1);
  if (session && newest?.finger_print === fingerprint) {
    await sessionDAO.updateLastMessage(session.id, {
      content: RECALLED_TEXT,
      msgType: MsgTypeCode.action,
      msgSeq: session.msg_seq ?? '0',
      // Its place in the list stays: it has to be the same on every device.
      time: Date.parse(session.updated_at ?? '') || undefined,
    });
  }
  syncEmitter.emit('sessionsChanged');
}
