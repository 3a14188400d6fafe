/**
 * Call signals on their way. They name only the call, so the service knows who takes part, and
 * writes into the conversation how it ended.
 */

import { extractPureUserId } from '../../src/core/ids';
import { CustomMsgType, MsgTypeCode } from '../../src/core/messages/kinds';
import { asNumber, asText } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import type { Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import { groupsOf } from '../groups/groups';
import type { Command, Handlers } from '../im/commands';
import { Refusal } from '../replies';

type Party = 'ringing' | 'talking' | 'left';

interface Call {
  id: string;
  caller: string;
  groupId: string | null;
  video: boolean;
  parties: Record<string, Party>;
}

export function callHandlers(context: Context): Handlers {
  const { database, accounts, im } = context;
  const friendships = friendshipsOf(context);
  const groups = groupsOf(context);
  database.exec(`
    CREATE TABLE IF NOT EXISTS im_call (
      id TEXT PRIMARY KEY,
      caller TEXT NOT NULL,
      group_id TEXT,
      video INTEGER NOT NULL,
      /** JSON: who is "ringing", "talking" or has "left". */
      parties TEXT NOT NULL
    ) WITHOUT ROWID;`);
  const find = database.prepare('SELECT * FROM im_call WHERE id = ?');
  const save = database.prepare('INSERT OR REPLACE INTO im_call VALUES (?, ?, ?, ?, ?)');
  const remove = database.prepare('DELETE FROM im_call WHERE id = ?');

  function read(id: string): Call | undefined {
    const row = find.get(id);
    return (
      row && {
        id,
        caller: String(row.caller),
        groupId: row.group_id === null ? null : String(row.group_id),
        video: row.video === 1,
        parties: JSON.parse(String(row.parties)),
      }
    );
  }

  const write = ({ id, caller, groupId, video, parties }: Call) =>
    void save.run(id, caller, groupId, Number(video), JSON.stringify(parties));

  /** One for each callee: a group call rings its members one by one. */
  function invite({ userId, fields, typeu }: Command): void {
    const id = asText(fields.callId);
    const callee = extractPureUserId(asText(fields.calleeId));
    const groupId = fields.callMode === 'group' ? (asText(fields.groupId) ?? null) : null;
    if (!id || !callee) throw new Refusal('400', '缺少通话信息');
    const reason = refusalToRing(userId, callee, groupId);
    if (reason) throw new Refusal('403', reason);
    const call = read(id) ?? {
      ...{ id, caller: userId, groupId, video: fields.callType === 'video' },
      parties: { [userId]: 'talking' },
    };
    if (call.caller !== userId || call.groupId !== groupId)
      throw new Refusal('403', '通话不属于你');
    call.parties[callee] = 'ringing';
    write(call);
    // Who calls, and from which group, is not for the caller to say.
    const { nickname, avatar } = accounts.byId(userId) ?? {};
    im.send([callee], typeu, {
      ...fields,
      ...{ callerId: userId, callerName: nickname, callerAvatar: avatar },
      ...(groupId ? { groupName: groups.find(groupId).name } : { callMode: 'single' }),
    });
  }

  function refusalToRing(caller: string, callee: string, groupId: string | null) {
    if (!groupId) return friendships.refusalToWrite(caller, callee);
    const members = groups.memberIds(groupId);
    if (!members.includes(caller)) return '你不在该群聊中';
    return members.includes(callee) ? undefined : '对方不在该群聊中';
  }

  function accept({ userId, fields, content, typeu, login }: Command): void {
    const call = read(asText(fields.callId) ?? '');
    if (call?.parties[userId] !== 'ringing') throw new Refusal('404', '通话已结束');
    call.parties[userId] = 'talking';
    write(call);
    im.send([call.caller], typeu, content);
    // The user's other phones stop ringing.
    im.send([userId], TypeuEnum.CALL_CANCEL, content, { except: login });
  }

  /** Somebody declines, hangs up or gives up. The call lives while two are left to talk. */
  function leave(command: Command): void {
    const { userId, fields, content, typeu, login } = command;
    const call = read(asText(fields.callId) ?? '');
    const before = call?.parties[userId];
    if (!call || !before || before === 'left') return;
    if (before === 'ringing') im.send([userId], TypeuEnum.CALL_CANCEL, content, { except: login });
    call.parties[userId] = 'left';
    const others = Object.keys(call.parties).filter(id => call.parties[id] !== 'left');
    const talking = others.filter(id => call.parties[id] === 'talking');
    const callerWaits = talking.includes(call.caller) && others.length > talking.length;
    if (talking.length >= 2 || callerWaits) {
      write(call);
      return;
    }
    im.send(others, typeu, content);
    remove.run(call.id);
    if (!call.groupId)
      recordResult(call, command, { wasAnswered: before === 'talking' && talking.length > 0 });
  }

  function recordResult(
    { caller, video, parties }: Call,
    { typeu, fields }: Command,
    { wasAnswered }: { wasAnswered: boolean },
  ): void {
    const callee = Object.keys(parties).find(id => id !== caller) ?? caller;
    const ext = {
      customType: CustomMsgType.CALL_RESULT,
      callType: video ? 'video' : 'audio',
      result: wasAnswered ? 'completed' : unansweredResult(typeu, fields.reason),
      duration: wasAnswered ? (asNumber(fields.duration) ?? 0) : 0,
    };
    const content = video ? '[视频通话]' : '[语音通话]';
    im.post({ from: caller, to: { friendId: callee }, kind: MsgTypeCode.custom, content, ext });
  }

  return {
    [TypeuEnum.CALL_INVITE]: invite,
    [TypeuEnum.CALL_ACCEPT]: accept,
    [TypeuEnum.CALL_REJECT]: leave,
    [TypeuEnum.CALL_HANGUP]: leave,
    [TypeuEnum.CALL_CANCEL]: leave,
    // Says only that a video call goes on.
    [TypeuEnum.CALL_ACTIVITY]: () => {},
  };
}

function unansweredResult(typeu: TypeuEnum, reason: unknown): string {
  if (typeu === TypeuEnum.CALL_CANCEL) return 'no_answer';
  if (typeu === TypeuEnum.CALL_REJECT) return reason === 'busy' ? 'busy' : 'declined';
  return 'cancelled';
}
