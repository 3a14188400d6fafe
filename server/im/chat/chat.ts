/** Messages on their way: stored, counted and told to everybody in the conversation. */

import { withEmojiCharacters } from '../../../src/core/messages/content';
import { MsgTypeCode } from '../../../src/core/messages/kinds';
import { isKnownCall } from '../../../src/core/messages/preview';
import { TypeuEnum } from '../../../src/im/connection/protocol';
import type { Context, OutgoingMessage, Place } from '../../context';
import { groupsOf } from '../../groups/groups';
import { isAssistant, isPersona, nameOf } from '../../people/people';
import type { Delivery } from '../connection/delivery';
import { type Conversations, keyOf, shortPreview } from '../conversations/conversations';
import { createMessages, type StoredMessage } from './messages';

export type Chat = ReturnType<typeof createChat>;

export function createChat(
  context: Context,
  conversations: Conversations,
  delivery: Pick<Delivery, 'push' | 'withdraw'>,
) {
  const { nextId, now } = context;
  const groups = groupsOf(context);
  const messages = createMessages(context.database);

  /** Stores a message without asking whether its sender may write, and returns its sequence. */
  function post(message: OutgoingMessage): string {
    const { from, to, kind = MsgTypeCode.text, content, ext, login } = message;
    const groupId = 'groupId' in to ? to.groupId : null;
    const seq = nextId();
    messages.add({
      seq,
      conversation: keyOf(from, to),
      fingerprint: message.fingerprint ?? crypto.randomUUID(),
      sender: from,
      receiver: 'groupId' in to ? to.groupId : to.friendId,
      groupId,
      kind,
      content,
      ext: extText(ext),
      sentAt: now(),
    });
    const audience = audienceOf(from, to);
    for (const userId of audience) {
      const isRead = userId === from || isKnownCall(ext, userId);
      conversations.receive(userId, placeFor(userId, from, to), seq, { isRead });
    }
    const typeu = groupId === null ? TypeuEnum.SINGLE_CHAT : TypeuEnum.GROUP_CHAT;
    delivery.push(audience, typeu, messages.liveJson(seq, login?.loginId ?? from), {
      id: seq,
      except: login,
    });
    notifyAbsent(audience, message);
    return seq;
  }

  function audienceOf(from: string, to: Place): string[] {
    if ('groupId' in to) return groups.memberIds(to.groupId);
    return [...new Set([from, to.friendId])].filter(
      userId => !isAssistant(userId) && !isPersona(context.accounts.byId(userId)),
    );
  }

  function notifyAbsent(audience: string[], message: OutgoingMessage) {
    const { from, to, kind = 0, content, ext } = message;
    if (kind === MsgTypeCode.action) return;
    context.changes.afterwards(() => {
      const absent = audience.filter(id => id !== from && !context.im.isOnline(id));
      if (absent.length === 0) return;
      const senderName = message.senderName ?? nameOf(context.accounts, from);
      const preview = withEmojiCharacters(
        shortPreview({ content, msgType: kind, extra: extText(ext) }),
      );
      // A call's last line comes when the group may have been dissolved.
      const groupName = 'groupId' in to && groups.looks(to.groupId).name;
      for (const userId of absent) {
        const place = placeFor(userId, from, to);
        if (conversations.isMuted(userId, place)) continue;
        const isGroup = 'groupId' in place;
        const title = conversations.remarkOf(userId, place) || groupName || senderName;
        context.push.notify(userId, {
          title,
          content: isGroup ? `${senderName}: ${preview}` : preview,
          extras: {
            type: 'chat',
            conversationId: isGroup ? place.groupId : place.friendId,
            senderName: title,
            isGroup: String(isGroup),
          },
        });
      }
    });
  }

  return {
    messages,
    post,

    recall({ seq, fingerprint, sender, receiver, groupId, conversation }: StoredMessage): void {
      messages.recall(seq);
      const audience = audienceOf(sender, groupId ? { groupId } : { friendId: receiver });
      for (const id of audience) {
        conversations.log(id, 'MESSAGE_RECALL', seq);
        conversations.recallMessage(id, conversation, seq);
      }
      // Whoever has not received it yet must not receive it any more.
      delivery.withdraw(seq);
      delivery.push(audience, TypeuEnum.MESSAGE_RECALL, JSON.stringify({ fp: fingerprint }));
    },

    /** Only own messages: those of others are deleted on the phone alone. */
    deleteOwn(userId: string, fingerprint: string): void {
      const message = messages.find(fingerprint);
      if (message?.sender !== userId) return;
      messages.deleteFor(userId, message.seq);
      conversations.dropMessage(userId, message.conversation);
    },
  };
}

/** The same conversation as another person in it names it. */
function placeFor(userId: string, from: string, to: Place): Place {
  return 'friendId' in to && userId !== from ? { friendId: from } : to;
}

export function extText(ext: unknown): string | null {
  if (ext === undefined || ext === null) return null;
  return typeof ext === 'string' ? ext : JSON.stringify(ext);
}
