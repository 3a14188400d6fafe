/** Runs the one call, whichever screen is open: callMachine.ts decides, this does it. */
import { create } from 'zustand';
import { registerSignOutStep } from '../auth/signOut';
import { RefusedError } from '../core/errors';
import { logDebug, logWarn } from '../core/log';
import { openRouteWhenReady } from '../core/navigation/navigation';
import type { ScreenProps } from '../core/navigation/routes';
import { getGlobalTCPManager, stayConnected } from '../im/connection/coordinator';
import { onIncomingCall } from '../im/handlers/calls';
import { coverDialogs, dialogsSettled } from '../platform/dialogs/turns';
import { keepAwake } from '../platform/screen/keepAwake';
import { uuid } from '../platform/system/crypto';
import { showToast } from '../ui/overlays/showToast';
import { relayMedia } from './audio/relayMedia';
import {
  type Call,
  type CallEvent,
  type CallInfo,
  type Effect,
  isActive,
  NO_CALL,
  type Switches,
  step,
} from './callMachine';
import { CallFailure, type CallMedia } from './callMedia';
import { readSignal, sendInvites, sendSignal } from './signals';
import { videoMedia } from './video/videoMedia';

/** Only this file writes it. */
export const useCallStore = create<Call>()(() => NO_CALL);

/** Ids. The server repeats an invitation whose receipt was lost, perhaps when its call is over. */
const pastCalls = new Set<string>();

/** Lets calls ring, until the returned function is called. */
export function watchCalls(): () => void {
  const stopRinging = onIncomingCall(call => {
    if (!pastCalls.has(call.callId)) dispatch({ type: 'ring', call });
  });
  const stopListening = getGlobalTCPManager().on('callSignal', signal => {
    logDebug('[useCall] Received callSignal:', signal.type);
    const event = readSignal(signal);
    if (event) dispatch(event);
  });
  return () => {
    stopRinging();
    stopListening();
    resetCall();
  };
}

type Wanted = ScreenProps<'CallScreen'> & { remoteUserId: string };

/** False when another call is running. */
export function startCall(wanted: Wanted): boolean {
  if (isActive(useCallStore.getState())) return false;
  dispatch({ type: 'place', call: outgoingCall(wanted) });
  return true;
}

export const acceptCall = () => dispatch({ type: 'answer' });
/** Declines a call that is ringing. */
export const hangup = () => dispatch({ type: 'hangUp' });
export const toggle = (name: keyof Switches) => dispatch({ type: 'toggle', name });
/** Lets go of everything and tells nobody. */
export const resetCall = () => dispatch({ type: 'reset' });

registerSignOutStep('通话', resetCall, 'first');

function outgoingCall(wanted: Wanted): CallInfo {
  const { remoteUserId, remoteUserName = '', participantIds = [] } = wanted;
  const isGroup = wanted.callMode === 'group';
  return {
    ...wanted,
    callId: uuid(),
    remoteUserName,
    isIncoming: false,
    callMode: isGroup ? 'group' : 'single',
    callType: isGroup ? 'audio' : (wanted.callType ?? 'audio'),
    groupId: isGroup ? (wanted.groupId ?? remoteUserId) : undefined,
    participantIds: isGroup && participantIds.length > 0 ? participantIds : [remoteUserId],
    signalTargetId: remoteUserId,
  };
}

let running: RunningCall | undefined;

function dispatch(event: CallEvent): void {
  const [state, ...effects] = step(useCallStore.getState(), event, Date.now());
  if (isActive(state)) running ??= new RunningCall();
  useCallStore.setState(state);
  if (event.type === 'toggle') running?.media?.apply(state);
  for (const effect of effects) perform(effect, state.currentCall);
}

function perform(effect: Effect, call: CallInfo | null): void {
  if (effect.type === 'send') {
    // Whatever is sent ends a call, perhaps another than the current one, which kept the line busy.
    pastCalls.add(effect.callId);
    sendSignal(effect.signal, effect.callId, effect.details).catch(error =>
      logWarn(`[useCall] ${effect.signal} was not stored:`, error),
    );
  } else if (effect.type === 'show') {
    void dialogsSettled().then(() => openRouteWhenReady('CallScreen'));
  } else if (effect.type === 'release') {
    if (call) pastCalls.add(call.callId);
    running?.release();
    running = undefined;
  } else if (running && call) {
    if (effect.type === 'awaitAnswer') running.awaitAnswer(effect.timeout);
    else void running.begin(effect.type, call);
  }
}

/** All that a call holds. Once released, what is still under way opens nothing and reports nothing. */
class RunningCall {
  media?: CallMedia;
  private isOver = false;
  private ringTimer?: ReturnType<typeof setTimeout>;
  private readonly clock = setInterval(() => this.report({ type: 'tick' }), 500);
  private readonly holds = [keepAwake('call'), stayConnected(), coverDialogs()];

  awaitAnswer(timeout: number): void {
    this.ringTimer = setTimeout(() => this.report({ type: 'ringTimeout' }), timeout);
  }

  async begin(task: 'invite' | 'accept' | 'join', call: CallInfo): Promise<void> {
    this.media ??= this.createMedia(call);
    try {
      await this[task](this.media, call);
    } catch (error) {
      const reason = error instanceof CallFailure ? error.message : '连接失败，通话结束';
      // What fails on the way to the invitations has rung nobody.
      this.report({ type: 'failed', reason, isSilent: task === 'invite' });
    }
  }

  release(): void {
    this.isOver = true;
    clearTimeout(this.ringTimer);
    clearInterval(this.clock);
    this.media?.close();
    for (const letGo of this.holds) letGo();
  }

  private async invite(media: CallMedia, call: CallInfo): Promise<void> {
    const manager = getGlobalTCPManager();
    // Who has just come back to the app may call before the connection has.
    await manager.connect().catch(() => {});
    await media.prepare?.();
    if (this.isOver) return;
    const unreached = await sendInvites(call);
    if (unreached.length < call.participantIds.length && !this.isOver) await media.warmUp?.();
    this.report({ type: 'invited', unreached });
  }

  private async accept(media: CallMedia, { callId }: CallInfo): Promise<void> {
    const manager = getGlobalTCPManager();
    let isSent = false;
    try {
      // After a break its next attempt may come too late for an answer.
      await manager.connect();
      await manager.waitUntilLoggedIn();
      if (this.isOver) return;
      isSent = true;
      await sendSignal('accept', callId);
    } catch (error) {
      logWarn('[useCall] sendCallAccept failed:', error);
      // Only what may have arrived is taken back: the user may have answered on another phone.
      const isSilent = !isSent || error instanceof RefusedError;
      return this.report({ type: 'failed', reason: '接听失败', isSilent });
    }
    if (!this.isOver) await this.join(media);
  }

  private async join(media: CallMedia): Promise<void> {
    await media.join();
    this.report({ type: 'joined' });
  }

  private createMedia({ callId, callType }: CallInfo): CallMedia {
    if (callType === 'audio') return relayMedia(callId, () => this.report({ type: 'relayLost' }));
    return videoMedia(callId, {
      onFatal: reason => this.report({ type: 'failed', reason }),
      onRemoteVideo: isAvailable => this.report({ type: 'remoteVideo', isAvailable }),
      onCameraLost: () => {
        if (this.isOver || !useCallStore.getState().isCameraEnabled) return;
        showToast('摄像头不可用');
        this.report({ type: 'toggle', name: 'isCameraEnabled' });
      },
    });
  }

  private report(event: CallEvent): void {
    if (!this.isOver) dispatch(event);
  }
}
