/** The messages that an event was made from, as a record to read. */
import { useAuthStore } from '../../auth/authStore';
import { logAndThrow, logWarn } from '../../core/log';
import type { MergeForwardItem } from '../../core/messages/cards';
import { readStoredMessage } from '../../core/messages/content';
import { MsgTypeCode } from '../../core/messages/kinds';
import { timeOfStored } from '../../core/time/beijingTime';
import { type GroupMember, useGroupStore } from '../../im/groups/groupStore';
import { loadGroupMembers } from '../../im/groups/groupSync';
import { findFriend } from '../../im/people/friendStore';
import { nameOf } from '../../people/person';
import { type MessageRow, messageDAO } from '../../storage';

interface TranscriptContext {
  myIds: readonly string[];
  myName: string;
  myAvatar: string;
  /** For whoever is neither the user nor a known member. */
  sessionName: string;
  sessionAvatar: string;
  groupMembers: readonly GroupMember[];
}

/** Those that this device holds. */
export async function loadTranscript(messageIds: readonly string[]): Promise<MergeForwardItem[]> {
  const rows = await messageDAO
    .getMessagesByFingerprints(messageIds)
    .catch(logAndThrow('[ScheduleDetail] load source messages failed'));
  const { user } = useAuthStore.getState();
  const groupId = rows.find(row => row.group_id)?.group_id;
  const [partner] = groupId ? [] : rows.flatMap(row => findFriend(senderOf(row)) ?? []);
  return buildTranscript(rows, {
    myIds: [user?.id, user?.username, user?.phone].flatMap(id => id || []),
    myName: user?.nickname || user?.name || '我',
    myAvatar: user?.avatar ?? '',
    sessionName: partner ? nameOf(partner) : '',
    sessionAvatar: partner?.avatar ?? '',
    groupMembers: groupId ? await membersOf(groupId) : [],
  });
}

export const buildTranscript = (rows: readonly MessageRow[], context: TranscriptContext) =>
  rows.map((row): MergeForwardItem => {
    const senderId = senderOf(row);
    const isMine = context.myIds.includes(senderId);
    const member = context.groupMembers.find(({ userId }) => userId === senderId);
    const { type, content } = readStoredMessage(row);
    // A recalled one is a line of text, whatever it was.
    const msgType = row.is_recall === 1 ? MsgTypeCode.text : row.msg_type;
    return {
      senderId,
      senderName: isMine ? context.myName : member?.userNickname || context.sessionName || '用户',
      senderAvatar: isMine ? context.myAvatar : member?.userAvatar || context.sessionAvatar,
      // A card has the number of a place, and would be called one.
      msgType: type === 'custom' ? MsgTypeCode.text : msgType,
      // The two lowest codes are texts.
      content: msgType <= 1 ? content : (STAND_INS.get(msgType) ?? '[消息]'),
      sendTime: timeOfStored(row.send_time),
      msgContent: null,
      ext: null,
    };
  });

const senderOf = ({ msg_from }: MessageRow) => msg_from.replace(/-\d+$/, '').replace(/\.0+$/, '');

const STAND_INS = new Map<number, string>([
  [MsgTypeCode.image, '[图片]'],
  [MsgTypeCode.voice, '[语音]'],
  [MsgTypeCode.video, '[视频]'],
  [MsgTypeCode.file, '[文件]'],
]);

/** The messages are worth reading without their names too. */
async function membersOf(groupId: string): Promise<readonly GroupMember[]> {
  const known = useGroupStore.getState().groupMembers[groupId];
  if (known?.length) return known;
  return loadGroupMembers(groupId).catch(error => {
    logWarn('[ScheduleDetail] load group members failed', error);
    return [];
  });
}
