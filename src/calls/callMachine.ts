/** The rules of the one call: state + event → state + what is to be done. callService.ts does it. */
import { APP_CONFIG } from '../core/config';

export type CallState = 'idle' | 'calling' | 'ringing' | 'connecting' | 'connected' | 'ended';
type CallType = 'audio' | 'video';

export interface CallInfo {
  callId: string;
  /** The other person, or the group. */
  remoteUserId: string;
  remoteUserName: string;
  remoteUserAvatar?: string;
  isIncoming: boolean;
  callType: CallType;
  callMode: 'single' | 'group';
  groupId?: string;
  /** Who is rung. */
  participantIds: string[];
  participantNames?: string[];
  /** The caller of an incoming call. */
  signalTargetId: string;
}

export interface Switches {
  isMuted: boolean;
  isSpeaker: boolean;
  isCameraEnabled: boolean;
  isFrontCamera: boolean;
}

export interface Call extends Switches {
  callState: CallState;
  /** Stays while the end is shown. */
  currentCall: CallInfo | null;
  /** Whole seconds. */
  callDuration: number;
  /** Epoch milliseconds. */
  connectedAt: number;
  isRemoteVideoAvailable: boolean;
  endReason: string | null;
  /** The caller's: who has not left. */
  callees: Readonly<Record<string, 'ringing' | 'joined'>>;
}

export const NO_CALL: Call = {
  callState: 'idle',
  currentCall: null,
  callDuration: 0,
  connectedAt: 0,
  isMuted: false,
  isSpeaker: false,
  isCameraEnabled: true,
  isFrontCamera: true,
  isRemoteVideoAvailable: true,
  endReason: null,
  callees: {},
};

export interface Signal {
  type: 'accept' | 'reject' | 'hangup' | 'cancel';
  senderId?: string;
  reason?: string;
  duration?: number;
}

/** An event that names another call than the current one changes nothing. */
export type CallEvent = { callId?: string } & (
  | { type: 'place' | 'ring'; call: CallInfo }
  | { type: 'signal'; signal: Signal }
  | { type: 'invited'; unreached: string[] }
  | { type: 'toggle'; name: keyof Switches }
  | { type: 'remoteVideo'; isAvailable: boolean }
  /** Unless `isSilent`, the others are told. */
  | { type: 'failed'; reason: string; isSilent?: boolean }
  | { type: 'answer' | 'hangUp' | 'joined' | 'relayLost' | 'ringTimeout' | 'tick' | 'reset' }
);

export type Effect =
  | { type: 'invite' | 'accept' | 'join' | 'show' | 'release' }
  | { type: 'awaitAnswer'; timeout: number }
  | { type: 'send'; signal: 'reject' | 'hangup' | 'cancel'; callId: string; details?: object };

export type Step = [state: Call, ...effects: Effect[]];

const RING_TIMEOUT = APP_CONFIG.voice.call.ringTimeoutMs + 2000;
/** For when the caller's phone has died before it could cancel. */
const RINGING_AT_MOST = RING_TIMEOUT + 13_000;

export const isActive = ({ callState }: Call) => callState !== 'idle' && callState !== 'ended';

export function step(state: Call, event: CallEvent, now: number): Step {
  const call = isActive(state) ? state.currentCall : null;
  if (event.type === 'place') return call ? [state] : place(event.call);
  if (event.type === 'ring') return ring(state, call, event.call);
  if (event.type === 'reset') return [NO_CALL, { type: 'release' }];
  if (!call || (event.callId ?? call.callId) !== call.callId) return [state];
  const isConnected = state.callState === 'connected';
  const callDuration = isConnected ? Math.floor((now - state.connectedAt) / 1000) : 0;
  // A tick within the same second changes nothing, and draws nothing.
  const current = callDuration === state.callDuration ? state : { ...state, callDuration };
  return stepActive(current, call, event, now);
}

function stepActive(state: Call, call: CallInfo, event: CallEvent, now: number): Step {
  const { callState } = state;
  switch (event.type) {
    case 'invited':
      return invited(state, call, event.unreached);
    case 'answer':
      if (callState !== 'ringing') return [state];
      return [{ ...state, callState: 'connecting' }, { type: 'accept' }];
    case 'joined':
      return [{ ...state, callState: 'connected', connectedAt: now }];
    case 'signal':
      return call.isIncoming
        ? calleeHears(state, call, event.signal)
        : callerHears(state, call, event.signal);
    case 'hangUp':
      if (callState !== 'ringing') return end(state, null, farewells(state, call));
      return end(state, '已拒绝', [reject(call, 'decline')]);
    case 'failed':
      return end(state, event.reason, event.isSilent ? [] : farewells(state, call));
    case 'relayLost': {
      const reason = callState === 'connected' ? '通话中断' : '连接失败，通话结束';
      return end(state, reason, farewells(state, call));
    }
    case 'ringTimeout':
      return ringTimeout(state, call);
    case 'toggle':
      return [{ ...state, [event.name]: !state[event.name] }];
    case 'remoteVideo':
      return [{ ...state, isRemoteVideoAvailable: event.isAvailable }];
    default:
      return [state];
  }
}

function place(call: CallInfo): Step {
  const callees = Object.fromEntries(call.participantIds.map(id => [id, 'ringing' as const]));
  return [{ ...NO_CALL, callState: 'calling', currentCall: call, callees }, { type: 'invite' }];
}

function ring(state: Call, current: CallInfo | null, call: CallInfo): Step {
  if (!current) {
    return [
      { ...NO_CALL, callState: 'ringing', currentCall: call },
      { type: 'show' },
      { type: 'awaitAnswer', timeout: RINGING_AT_MOST },
    ];
  }
  if (call.callId !== current.callId) return [state, reject(call, 'busy')];
  // Once the user has answered, nobody turns on their camera.
  const mayChange = state.callState === 'ringing' && call.signalTargetId === current.signalTargetId;
  return [mayChange ? { ...state, currentCall: { ...current, callType: call.callType } } : state];
}

function invited(state: Call, call: CallInfo, unreached: string[]): Step {
  const next = without(state, unreached);
  // Where only the receipt was lost, a phone rings.
  if (isAlone(next)) return end(state, '发送邀请失败', farewells(state, call));
  return [next, { type: 'awaitAnswer', timeout: RING_TIMEOUT }];
}

function callerHears(state: Call, call: CallInfo, signal: Signal): Step {
  const sender = call.callMode === 'group' ? signal.senderId : call.remoteUserId;
  if (signal.type === 'accept') {
    const next: Call = {
      ...state,
      callees: { ...state.callees, ...(sender && { [sender]: 'joined' }) },
    };
    if (state.callState !== 'calling') return [next];
    return [{ ...next, callState: 'connecting' }, { type: 'join' }];
  }
  if (call.callMode === 'single') return endAsTold(state, signal);
  const next = without(state, sender ? [sender] : Object.keys(state.callees));
  if (!isAlone(next)) return [next];
  return state.callState === 'calling' ? endAsTold(state, signal) : end(state, null);
}

function calleeHears(state: Call, call: CallInfo, signal: Signal): Step {
  const isFromCaller = (signal.senderId ?? call.signalTargetId) === call.signalTargetId;
  if (isFromCaller) return signal.type === 'accept' ? [state] : endAsTold(state, signal);
  // The user has answered on another phone, or declined there.
  const isCalledOff = signal.type === 'cancel' && state.callState === 'ringing';
  return isCalledOff ? end(state, '已在其他设备处理') : [state];
}

function ringTimeout(state: Call, call: CallInfo): Step {
  if (call.isIncoming) return state.callState === 'ringing' ? end(state, '对方已取消') : [state];
  const next = without(state, stillRinging(state));
  const isUnanswered = state.callState === 'calling';
  if (!isAlone(next)) return [next];
  return end(state, isUnanswered ? '对方无应答' : null, cancels(state, call));
}

function endAsTold(state: Call, { type, reason, duration = 0 }: Signal): Step {
  if (type === 'hangup') return end({ ...state, callDuration: duration }, null);
  if (type === 'cancel') return end(state, '对方已取消');
  if (reason === 'busy') return end(state, '对方忙线中');
  return end(state, reason === 'offline' ? '对方不在线' : '对方拒绝接听');
}

/** The only way out of a call, so that none leaves the microphone on. */
const end = (
  { currentCall, callDuration }: Call,
  endReason: string | null,
  signals: Effect[] = [],
): Step => [
  { ...NO_CALL, callState: 'ended', currentCall, callDuration, endReason },
  { type: 'release' },
  ...signals,
];

/** A hang-up for each of the others; who was left ringing beside a running call also gets a cancel. */
function farewells(state: Call, call: CallInfo): Effect[] {
  const { callId, isIncoming } = call;
  const details = { duration: state.callDuration };
  const hangup: Effect = { type: 'send', signal: 'hangup', callId, details };
  if (isIncoming) return [hangup];
  const hangups = Object.keys(state.callees).map(() => hangup);
  return state.callState === 'calling' ? hangups : [...hangups, ...cancels(state, call)];
}

const cancels = (state: Call, { callId }: CallInfo) =>
  stillRinging(state).map((): Effect => ({ type: 'send', signal: 'cancel', callId }));

const reject = ({ callId }: CallInfo, reason: 'decline' | 'busy'): Effect => ({
  type: 'send',
  signal: 'reject',
  callId,
  details: { reason },
});

const stillRinging = ({ callees }: Call) =>
  Object.keys(callees).filter(id => callees[id] === 'ringing');

const isAlone = ({ callees }: Call) => Object.keys(callees).length === 0;

const without = (state: Call, ids: readonly string[]): Call => ({
  ...state,
  callees: Object.fromEntries(Object.entries(state.callees).filter(([id]) => !ids.includes(id))),
});
