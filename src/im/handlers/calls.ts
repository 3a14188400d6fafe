/** Calls that come in. What becomes of them is decided by the feature that holds the calls. */

import { isOwnId } from '../../auth/ownUser';
import { registerSignOutStep } from '../../auth/signOut';
import { extractPureUserId } from '../../core/ids';
import { logDebug } from '../../core/log';
import { asList, asText, asTexts, type Fields } from '../../core/read';
import type { CallSignalEvent } from '../connection/types';
import { findFriend } from '../people/friendStore';

/** A call as its screen shows it. */
export interface IncomingCall {
  callId: string;
  /** The caller, or the group that is called. */
  remoteUserId: string;
  remoteUserName: string;
  remoteUserAvatar: string;
  isIncoming: true;
  callType: 'audio' | 'video';
  callMode: 'single' | 'group';
  groupId?: string;
  participantIds: string[];
  participantNames?: string[];
  /** Who gets the answer. */
  signalTargetId: string;
}

let ring: ((call: IncomingCall) => void) | undefined;
/** The connection may be up before the listener has loaded. */
let early: IncomingCall | undefined;

registerSignOutStep('来电', () => {
  early = undefined;
});

/** The listener lets the call ring, or leaves it when another one is under way. Returns its end. */
export function onIncomingCall(listener: (call: IncomingCall) => void): () => void {
  ring = listener;
  if (early) listener(early);
  early = undefined;
  return () => {
    ring = undefined;
  };
}

export function handleCallSignal({ type, data }: CallSignalEvent): void {
  if (type !== 'invite') {
    if (data.callId === early?.callId) early = undefined;
    return;
  }
  const call = readIncomingCall(data);
  // The user's own call, placed on another device.
  if (!call || isOwnId(call.signalTargetId)) return;
  logDebug('[TCP] Incoming call invite:', call.callId);
  if (ring) ring(call);
  else early ??= call;
}

/** Null without a call or a caller: nobody could be answered. */
function readIncomingCall(invite: Fields): IncomingCall | null {
  const { callId, callerName, callerAvatar, groupName } = asTexts(
    invite,
    'callId',
    'callerName',
    'callerAvatar',
    'groupName',
  );
  const callerId = extractPureUserId(asText(invite.callerId));
  if (!callId || !callerId) return null;
  const isGroup = invite.callMode === 'group';
  const groupId = asText(invite.groupId);
  return {
    callId,
    remoteUserId: isGroup ? (groupId ?? callerId) : callerId,
    remoteUserName: isGroup
      ? groupName || '群语音聊天'
      : findFriend(callerId)?.remark || callerName,
    remoteUserAvatar: callerAvatar,
    isIncoming: true,
    callType: invite.callType === 'video' || invite.call_type === 'video' ? 'video' : 'audio',
    callMode: isGroup ? 'group' : 'single',
    groupId,
    participantIds: asList(invite.calleeIds).flatMap(id => asText(id) ?? []),
    participantNames: isGroup ? [callerName] : undefined,
    signalTargetId: callerId,
  };
}
