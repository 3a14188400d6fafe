/** Every packet that the client writes. A field that is undefined is not sent. */

import { buildMsgContent } from '../../core/messages/content';
import { mapTypeToMsgType } from '../../core/messages/kinds';
import { beijingTime } from '../../core/time/beijingTime';
import { CommandType, type ProtocolPacket, SERVER, TypeuEnum } from './protocol';
import type { ChatMessage, PageDirection } from './types';

/** Holds the access token: never log it. */
export const loginPacket = (login: {
  loginUserId: string;
  token: string;
  now: number;
}): ProtocolPacket => ({
  type: CommandType.LOGIN,
  dataContent: JSON.stringify({
    loginUserId: login.loginUserId,
    loginToken: login.token,
    extra: '',
    firstLoginTime: login.now,
  }),
});

export const HEARTBEAT: ProtocolPacket = { type: CommandType.HEARTBEAT };

export const receivedPacket = ({ fp, from, to }: ProtocolPacket): ProtocolPacket => ({
  type: CommandType.RECEIVED,
  dataContent: fp,
  from: to,
  to: from,
});

export type DataPacket = ProtocolPacket & { fp: string };

export const dataPacket = (data: {
  typeu: TypeuEnum;
  payload: object;
  fp: string;
  from: string | undefined;
}): DataPacket => ({
  type: CommandType.COMMON_DATA,
  dataContent: JSON.stringify(data.payload),
  from: data.from,
  to: SERVER,
  fp: data.fp,
  typeu: data.typeu,
  QoS: true,
});

/** Without a fingerprint: nothing acknowledges it, and it is not sent again. */
export const noticePacket = (payload: object): ProtocolPacket => ({
  type: CommandType.COMMON_DATA,
  dataContent: JSON.stringify(payload),
  QoS: true,
});

export function chatPacket(
  message: ChatMessage,
  at: { fp: string; from: string; now: number },
): DataPacket {
  const { receiverId, isGroup, extra } = message;
  const payload = {
    to: receiverId,
    groupId: isGroup ? receiverId : null,
    msgType: mapTypeToMsgType(message.type),
    msgContent: buildMsgContent(message),
    sendTime: beijingTime(at.now),
    ext: extra ? JSON.stringify(extra) : null,
  };
  const typeu = isGroup ? TypeuEnum.GROUP_CHAT : TypeuEnum.SINGLE_CHAT;
  return dataPacket({ typeu, payload, fp: at.fp, from: at.from });
}

/** `chatType` 1 is a group. */
export const buildMessageSyncPayload = (
  direction: PageDirection,
  cursorMsgSeq: string | null,
  limit: number,
  id: string,
  chatType: number,
) => ({
  direction,
  limit,
  ...(cursorMsgSeq && { cursorMsgSeq }),
  ...(chatType === 1 ? { groupId: id } : { friendId: id }),
});
