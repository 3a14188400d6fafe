/** What phones say about calls. Who says it is known from the login, never from the signal. */

import { extractPureUserId } from '../../src/core/ids';
import { asInteger, asText, asTextList } from '../../src/core/read';
import { TypeuEnum } from '../../src/im/connection/protocol';
import type { Context } from '../context';
import { friendshipsOf } from '../friends/friendships';
import { groupsOf } from '../groups/groups';
import type { Command, Handlers } from '../im/connection/commands';
import { Refusal } from '../replies';
import type { Call, Calls } from './calls';

/** Seconds: a week. */
const LONGEST_CALL = 7 * 24 * 60 * 60;

export function callHandlers(context: Context, calls: Calls): Handlers {
  const { accounts, im, now } = context;
  const friendships = friendshipsOf(context);
  const groups = groupsOf(context);

  /** One for each callee: a group call rings its members one by one. */
  function invite(command: Command): void {
    const { userId, fields, typeu } = command;
    const id = asText(fields.callId);
    const callee = extractPureUserId(asText(fields.calleeId));
    const groupId = fields.callMode === 'group' ? (asText(fields.groupId) ?? null) : null;
    if (!id || !callee || callee === userId) throw new Refusal('400', '缺少通话信息');
    const reason = refusalToRing(userId, callee, groupId);
    if (reason) throw new Refusal('403', reason);
    const call = calls.get(id) ?? begin(command, { id, groupId, callee });
    if (call.caller !== userId || call.groupId !== groupId || !call.parties[callee]) {
      throw new Refusal('403', '通话不属于你');
    }
    // A group's others are rung; who has blocked the caller just doesn't answer.
    if (!im.isOnline(callee) || friendships.hasBlocked(callee, userId)) {
      calls.leave(id, callee, { typeu: TypeuEnum.CALL_REJECT, reason: 'offline' });
      return;
    }
    // Who calls, and from which group, is not for the caller to say.
    const { nickname, avatar } = accounts.byId(userId) ?? {};
    im.send([callee], typeu, {
      ...fields,
      callerId: userId,
      callerName: nickname,
      callerAvatar: avatar,
      callType: call.callType,
      ...(groupId ? { groupName: groups.find(groupId).name } : { callMode: 'single' }),
    });
  }

  /** With all its callees at once, so that the first refusal does not look like the last. */
  function begin(
    { userId, fields }: Command,
    { id, groupId, callee }: Pick<Call, 'id' | 'groupId'> & { callee: string },
  ): Call {
    const named = new Set(asTextList(fields.calleeIds).map(extractPureUserId));
    const others = groupId ? groups.memberIds(groupId).filter(member => named.has(member)) : [];
    const ringing = Object.fromEntries(
      [callee, ...others].map(party => [party, 'ringing' as const]),
    );
    const callType = fields.callType === 'video' && !groupId ? 'video' : 'audio';
    const parties: Call['parties'] = { ...ringing, [userId]: 'talking' };
    const call: Call = { id, caller: userId, groupId, callType, parties };
    calls.save(call, Object.keys(parties));
    return call;
  }

  function refusalToRing(caller: string, callee: string, groupId: string | null) {
    if (!groupId) return friendships.refusalToWrite(caller, callee);
    const isMember = groups.memberIds(groupId).includes(callee);
    return groups.refusalToWrite(groupId, caller) ?? (isMember ? undefined : '对方不在该群聊中');
  }

  function accept({ userId, fields, typeu, login }: Command): void {
    const call = calls.get(asText(fields.callId) ?? '');
    if (call?.parties[userId] !== 'ringing') throw new Refusal('404', '通话已结束');
    call.parties[userId] = 'talking';
    call.answeredAt ??= now();
    calls.save(call, [userId]);
    const signal = { callId: call.id, senderId: userId, timestamp: now() };
    im.send([call.caller], typeu, signal);
    // The user's other phones stop ringing.
    im.send([userId], TypeuEnum.CALL_CANCEL, signal, { except: login });
  }

  function leave({ userId, fields, typeu, login }: Command): void {
    const callId = asText(fields.callId) ?? '';
    // From another phone of somebody who has answered meanwhile.
    if (typeu === TypeuEnum.CALL_REJECT && calls.get(callId)?.parties[userId] !== 'ringing') return;
    const [reason, duration] = [asText(fields.reason), asInteger(fields.duration, 0, LONGEST_CALL)];
    calls.leave(callId, userId, { typeu, login, reason, duration });
  }

  return {
    [TypeuEnum.CALL_INVITE]: invite,
    [TypeuEnum.CALL_ACCEPT]: accept,
    [TypeuEnum.CALL_REJECT]: leave,
    [TypeuEnum.CALL_HANGUP]: leave,
    [TypeuEnum.CALL_CANCEL]: leave,
    // Says only that a video call goes on, which its socket shows as well.
    [TypeuEnum.CALL_ACTIVITY]: () => {},
  };
}
