/** A call's signals on the IM connection. They name the call; the server knows who takes part. */
import { useAuthStore } from '../auth/authStore';
import { ownUserId } from '../auth/ownUser';
import { extractPureUserId } from '../core/ids';
import { logWarn } from '../core/log';
import { asNumber, asText } from '../core/read';
import { getGlobalTCPManager } from '../im/connection/coordinator';
import type { CallSignalEvent } from '../im/connection/types';
import { findGroup } from '../im/groups/groupStore';
import type { CallEvent, CallInfo } from './callMachine';

const SENDERS = {
  accept: 'sendCallAccept',
  reject: 'sendCallReject',
  hangup: 'sendCallHangup',
  cancel: 'sendCallCancel',
} as const;

/** Accept and activity wait for the server; the ends of a call are stored and go out when they can. */
export function sendSignal(
  type: keyof typeof SENDERS | 'activity',
  callId: string,
  details?: object,
): Promise<void> {
  const manager = getGlobalTCPManager();
  const payload = { callId, senderId: ownUserId(), ...details, timestamp: Date.now() };
  return type === 'activity'
    ? manager.sendCallActivity(payload)
    : manager[SENDERS[type]]('', payload);
}

/** Rings all at once. Resolves with those whose invitation the server has not taken. */
export async function sendInvites(call: CallInfo): Promise<string[]> {
  const { callId, callMode, callType, groupId, participantIds } = call;
  const { user } = useAuthStore.getState();
  const invite = {
    callId,
    callerId: ownUserId(),
    callerName: user?.nickname || user?.name || ownUserId(),
    callerAvatar: user?.avatar,
    ...(callMode === 'group' && {
      calleeIds: participantIds,
      groupId,
      // The caller may have a name of their own for it.
      groupName: findGroup(call.remoteUserId)?.groupName || call.remoteUserName,
    }),
    callMode,
    callType,
    timestamp: Date.now(),
  };
  const unreached: string[] = [];
  const ring = (calleeId: string) =>
    getGlobalTCPManager()
      .sendCallInvite(calleeId, { ...invite, calleeId })
      .catch(error => {
        logWarn('[useCall] sendCallInvite failed:', error);
        unreached.push(calleeId);
      });
  await Promise.all(participantIds.map(ring));
  return unreached;
}

/** Invitations come through `onIncomingCall`. */
export function readSignal({ type, data }: CallSignalEvent): CallEvent | null {
  if (type === 'invite') return null;
  const signal = {
    type,
    senderId: extractPureUserId(asText(data.senderId)) || undefined,
    reason: asText(data.reason),
    duration: Math.max(0, Math.floor(asNumber(data.duration) ?? 0)),
  };
  return { type: 'signal', callId: asText(data.callId), signal };
}
