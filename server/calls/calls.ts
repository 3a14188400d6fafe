/** Who takes part in which call, how it ends, and the line that it leaves in the conversation. */
import type { WebSocket } from 'ws';
import { CLOSED_FOR_GOOD } from '../../src/calls/audio/frameCodec';
import { CustomMsgType, MsgTypeCode } from '../../src/core/messages/kinds';
import type { CallResultMeta } from '../../src/core/messages/preview';
import { TypeuEnum } from '../../src/im/connection/protocol';
import type { Context } from '../context';
import { sendAway } from '../frames';
import { groupsOf } from '../groups/groups';
import type { Login } from '../im/connection/logins';
import { collection } from '../records/collection';
import { timed } from '../ticking';

const { CALL_REJECT, CALL_HANGUP, CALL_CANCEL } = TypeuEnum;

/** How long somebody without a socket counts as part of a call: phones die without a word. */
const PATIENCE = {
  /** Longer than phones ring. */
  beforeJoining: 80_000,
  /** Longer than phones try to come back. */
  afterLoss: 8000,
  /** For the hang-up, which comes by another way. */
  afterClosing: 2000,
};
/** The close codes of whoever hung up, left the page or was signed out. Any other comes back. */
const GOODBYES = [1000, 1001, CLOSED_FOR_GOOD];

export interface Call {
  id: string;
  caller: string;
  groupId: string | null;
  callType: 'audio' | 'video';
  /** Whoever has missed it was rung, and neither answered nor declined. */
  parties: Record<string, 'ringing' | 'talking' | 'left' | 'missed'>;
  answeredAt?: number;
}

export interface Leaving {
  typeu: TypeuEnum;
  reason?: string;
  /** Seconds, as the phone counted them. */
  duration?: number;
  /** The phone that said it. */
  login?: Login;
}

export type Calls = ReturnType<typeof createCalls>;

export function createCalls(context: Context) {
  const { database, changes, im, now } = context;
  const calls = collection<Call>(database, 'calls');
  /** Both by `keyOf`. Whoever has left has no socket here, though theirs stays open a moment longer. */
  const sockets = new Map<string, WebSocket>();
  const deadlines = new Map<string, NodeJS.Timeout>();
  let isStopped = false;

  function waitFor(callId: string, userId: string, patience = PATIENCE.beforeJoining): void {
    const key = keyOf(callId, userId);
    clearTimeout(deadlines.get(key));
    if (isStopped || sockets.has(key)) return;
    const giveUp = () => {
      deadlines.delete(key);
      const call = calls.get(callId);
      if (call) changes.run(() => leave(callId, userId, leavingInSilence(call, userId)));
    };
    deadlines.set(key, setTimeout(timed(context, giveUp), patience).unref());
  }

  /** A call lives while its caller and one more are left. */
  function leave(callId: string, userId: string, { typeu, login, ...details }: Leaving): void {
    const call = calls.get(callId);
    const before = call?.parties[userId];
    if (!call || (before !== 'ringing' && before !== 'talking')) return;
    if (typeu === CALL_HANGUP) details.duration ??= secondsOf(call);
    const signal = { callId, senderId: userId, ...details, timestamp: now() };
    const hasMissed = before === 'ringing' && details.reason !== 'decline';
    call.parties[userId] = hasMissed ? 'missed' : 'left';
    // The user's other phones stop ringing.
    if (before === 'ringing') im.send([userId], CALL_CANCEL, signal, { except: login });
    if (userId === call.caller) {
      im.send(whoIs('talking', call), typeu, signal);
      im.send(whoIs('ringing', call), call.answeredAt ? CALL_CANCEL : typeu, signal);
    } else {
      im.send([call.caller], typeu, signal);
    }

    const remaining = [...whoIs('talking', call), ...whoIs('ringing', call)];
    const goesOn = userId !== call.caller && remaining.length > 1;
    if (goesOn) calls.put(call);
    else end(call, { typeu, ...details });
    for (const id of goesOn ? [userId] : [userId, ...remaining]) {
      // The signal gets a head start: to a phone, a socket that closes first is a broken call.
      const socket = sockets.get(keyOf(callId, id));
      if (socket) setTimeout(sendAway, PATIENCE.afterClosing, socket, '通话已结束').unref();
      sockets.delete(keyOf(callId, id));
    }
  }

  function end(call: Call, leaving: Leaving): void {
    const { id, caller, groupId, callType, parties, answeredAt } = call;
    calls.remove(id);
    const friendId = Object.keys(parties).find(party => party !== caller) ?? caller;
    im.post({
      from: caller,
      to: groupId ? { groupId } : { friendId },
      kind: MsgTypeCode.custom,
      content: callType === 'video' ? '[视频通话]' : '[语音通话]',
      ext: {
        customType: CustomMsgType.CALL_RESULT,
        knownTo: [...whoIs('talking', call), ...whoIs('left', call)],
        callType,
        result: answeredAt ? 'completed' : unansweredResult(leaving),
        // In a group the last to leave may have come late.
        duration: groupId || !answeredAt ? secondsOf(call) : (leaving.duration ?? secondsOf(call)),
      },
    });
  }

  const secondsOf = ({ answeredAt = now() }: Call) => Math.floor((now() - answeredAt) / 1000);

  // A call is heard by members only, whether it still rings for them or they talk.
  groupsOf(context).onLeave((groupId, userId) => {
    for (const call of calls.find(running => running.groupId === groupId)) {
      leave(call.id, userId, leavingInSilence(call, userId));
    }
  });

  // Those from before a restart.
  for (const { id, parties } of calls.find()) {
    for (const userId of Object.keys(parties)) waitFor(id, userId);
  }

  return {
    get: calls.get,
    leave,

    /** The time of those named begins anew. */
    save(call: Call, awaited: readonly string[]): void {
      calls.put(call);
      for (const userId of awaited) waitFor(call.id, userId);
    },

    /** False, and the socket is sent away, unless the user has placed or answered this call. */
    admit(socket: WebSocket, callId: string, userId: string, callType: Call['callType']): boolean {
      const call = calls.get(callId);
      if (call?.parties[userId] !== 'talking' || call.callType !== callType) {
        sendAway(socket, '通话已结束');
        return false;
      }
      const key = keyOf(callId, userId);
      const earlier = sockets.get(key);
      if (earlier) sendAway(earlier, '通话已在别处继续');
      sockets.set(key, socket);
      clearTimeout(deadlines.get(key));
      socket.on('close', code => {
        if (sockets.get(key) !== socket) return;
        sockets.delete(key);
        const patience = GOODBYES.includes(code) ? PATIENCE.afterClosing : PATIENCE.afterLoss;
        waitFor(callId, userId, patience);
      });
      return true;
    },

    /** Asked for each frame of sound, so it reads no record. */
    takesPart: (socket: WebSocket, callId: string, userId: string) =>
      sockets.get(keyOf(callId, userId)) === socket,

    stop(): void {
      isStopped = true;
      for (const deadline of deadlines.values()) clearTimeout(deadline);
    },
  };
}

const keyOf = (callId: string, userId: string) => `${userId} ${callId}`;

const whoIs = (state: Call['parties'][string], { parties }: Call) =>
  Object.keys(parties).filter(id => parties[id] === state);

/**
 * What is said for a phone that says nothing. A caller whose ringing has timed out closes its socket
 * at once, while its cancel first has to be stored: a busy phone's may come too late to count.
 */
function leavingInSilence({ parties, answeredAt }: Call, userId: string): Leaving {
  if (parties[userId] === 'ringing') return { typeu: CALL_REJECT, reason: 'offline' };
  return { typeu: answeredAt ? CALL_HANGUP : CALL_CANCEL };
}

function unansweredResult({ typeu, reason }: Leaving): CallResultMeta['result'] {
  if (typeu === CALL_CANCEL) return 'no_answer';
  if (typeu === CALL_HANGUP) return 'cancelled';
  return reason === 'busy' || reason === 'offline' ? reason : 'declined';
}
