/** What people do with messages: send, take back, share and read them. */

import {
  decodeMsgContent,
  RECALL_WINDOW,
  readStoredMessage,
} from '../../../src/core/messages/content';
import { MsgTypeCode } from '../../../src/core/messages/kinds';
import { isMadeByService } from '../../../src/core/messages/origin';
import { asNumber, asText } from '../../../src/core/read';
import { LONGEST_MESSAGE } from '../../../src/core/textLimits';
import { TypeuEnum } from '../../../src/im/connection/protocol';
import { isWithin, MESSAGE } from '../../bounds';
import { invitationCard } from '../../company/invitationCard';
import type { Context, OutgoingMessage, Place } from '../../context';
import type { DirectMessage } from '../../feature';
import { friendshipsOf } from '../../friends/friendships';
import { groupsOf } from '../../groups/groups';
import { exactId } from '../../people/people';
import { readCount } from '../../records/paging';
import { Refusal, toJson } from '../../replies';
import { answer, type Command, type CommandHandlers } from '../connection/commands';
import { keyOf, readPlace, readSequence } from '../conversations/conversations';
import { type Chat, extText } from './chat';
import type { PageRequest } from './messages';

/** As the phones count it, and some time for the way. */
const LATEST_RECALL = RECALL_WINDOW + 10_000;
const LONGEST_PAGE = 200;
const LARGEST_KIND = 255;

export function chatHandlers(
  context: Context,
  chat: Chat,
  onDirectMessage: (message: DirectMessage) => void,
): CommandHandlers {
  const { accounts, now } = context;
  const friendships = friendshipsOf(context);
  const groups = groupsOf(context);

  function postChecked(message: OutgoingMessage): string {
    const { from, to } = message;
    const invitation = invitationCard(context, message);
    if (!invitation) refuseUnlessSound(message);
    const reason =
      'groupId' in to
        ? groups.refusalToWrite(to.groupId, from)
        : friendships.refusalToWrite(from, to.friendId);
    if (reason) throw new Refusal('403', reason);
    return chat.post(invitation ?? message);
  }

  /** A repeated fingerprint is the same message: answered again, stored once. */
  function send(command: Command): void {
    const { userId, fp } = command;
    const to = readReceiver(command);
    const known = chat.messages.find(fp);
    if (known && known.sender !== userId) throw new Refusal('409', '消息标识重复');
    const seq = known?.seq ?? accept(command, to);
    if ('friendId' in to) command.sequence = seq;
  }

  function accept({ userId, fields, fp, login }: Command, to: Place): string {
    const content = asText(fields.msgContent) ?? '';
    const kind = asNumber(fields.msgType) ?? MsgTypeCode.text;
    const message = { from: userId, to, kind, content, ext: fields.ext, fingerprint: fp, login };
    const seq = postChecked(message);
    if ('friendId' in to) onDirectMessage({ from: userId, to: to.friendId, kind, content });
    return seq;
  }

  function recall({ fields, userId }: Command): void {
    const message = chat.messages.find(asText(fields.fp) ?? '');
    if (message?.sender !== userId) throw new Refusal('403', '只能撤回自己发送的消息');
    if (now() - message.sentAt > LATEST_RECALL) throw new Refusal('403', '已超过2分钟，无法撤回');
    chat.recall(message);
  }

  function share({ fields, userId }: Command): void {
    const [fp, to] = [asText(fields.fp), asText(fields.to)];
    const json = fp && chat.messages.shownTo(userId, fp);
    const { msgType, msgContent, ext, isRecall } = JSON.parse(json || '{"isRecall":1}');
    if (isRecall || !to) throw new Refusal('404', '消息不存在或已撤回');
    const place = accounts.byId(to) ? { friendId: to } : { groupId: to };
    postChecked({ from: userId, to: place, kind: msgType, content: msgContent, ext });
  }

  /** Answered in any case: the phone waits for it. */
  function sendPage(command: Command): void {
    const { fields, userId } = command;
    const place = readPlace(fields);
    const request: PageRequest = {
      userId,
      conversation: keyOf(userId, place),
      direction: readDirection(fields.direction),
      cursor: readSequence(fields.cursorMsgSeq),
      limit: readCount(fields.limit, 30, LONGEST_PAGE),
    };
    const text = pageText(place, request, chat.messages.page(request));
    answer(command, TypeuEnum.SESSION_MESSAGE_PAGE, text);
  }

  return {
    repeatable: {
      [TypeuEnum.SINGLE_CHAT]: send,
      [TypeuEnum.GROUP_CHAT]: send,
      [TypeuEnum.SESSION_MESSAGE_PAGE]: sendPage,
    },
    once: {
      [TypeuEnum.MESSAGE_RECALL]: recall,
      [TypeuEnum.SHARE_MESSAGE]: share,
    },
  };
}

function refuseUnlessSound({ kind = 0, content, ext, fingerprint = '' }: OutgoingMessage): void {
  const extra = extText(ext);
  if (content.length + (extra?.length ?? 0) + fingerprint.length > LONGEST_MESSAGE) {
    throw new Refusal('413', '消息内容过长');
  }
  if (!Number.isInteger(kind) || kind < 0 || kind > LARGEST_KIND) {
    throw new Refusal('400', '不支持的消息类型');
  }
  // As the receivers will read it: an extra may also stand behind the content.
  const read = readStoredMessage({ msg_type: kind, msg_content: content, ext: extra });
  // An open chat compares messages by their JSON, which can't be written of any depth.
  if (!isWithin(read.extra, MESSAGE)) throw new Refusal('400', '消息内容层级过深');
  if (isMadeByService(read) || isMadeByService({ ...read, ...decodeMsgContent(content) })) {
    throw new Refusal('403', '该类型的消息不能发送或转发');
  }
}

function readReceiver({ typeu, fields }: Command): Place {
  const to = asText(fields.to);
  if (!to) throw new Refusal('400', '缺少接收者');
  return typeu === TypeuEnum.GROUP_CHAT
    ? { groupId: asText(fields.groupId) ?? to }
    : { friendId: to };
}

const readDirection = (value: unknown): PageRequest['direction'] =>
  value === 'BEFORE' || value === 'AFTER' ? value : 'LATEST';

/** Put together as text: the messages are JSON already. */
function pageText(
  place: Place,
  { direction }: PageRequest,
  { messages, more }: { messages: { seq: string; json: string }[]; more: boolean },
): string {
  const [oldest, newest] = [messages[0]?.seq, messages.at(-1)?.seq];
  const rest = toJson({
    ...('groupId' in place
      ? { groupId: exactId(place.groupId) }
      : { friendId: exactId(place.friendId) }),
    ...(oldest && newest && { oldestMsgSeq: BigInt(oldest), newestMsgSeq: BigInt(newest) }),
    direction,
    hasMoreBefore: direction === 'AFTER' || more,
    hasMoreAfter: direction === 'BEFORE' || (direction === 'AFTER' && more),
  });
  return `{"value":{"data":[${messages.map(({ json }) => json).join()}],${rest.slice(1)}}`;
}
