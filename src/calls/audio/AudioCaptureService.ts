import { permissions } from '../../core/device/permissions';
import { logDebug, logError } from '../../core/log';
import { openMicrophone } from '../../platform/audio/pcm';
import { PermissionRefusedError } from '../../platform/privacy/permissions.types';
import { CaptureDiagnostics } from './diagnostics';

const FIRST_FRAME_TIMEOUT = 5000;
const RATIONALE = {
  title: '麦克风权限',
  message: '语音通话需要使用麦克风采集通话声音，仅用于当前通话。',
};

/** The microphone of one call or conversation: once stopped, it stays off. */
export class AudioCaptureService {
  private isMuted = false;
  private isStopped = false;
  private close?: () => void;
  private firstFrame?: ReturnType<typeof setTimeout>;

  /** Ends quietly when `stop` comes in between. A refusal is a `PermissionRefusedError`. */
  async start(onFrame: (frame: Uint8Array) => void): Promise<void> {
    if (this.isStopped) return;
    const answer = await permissions.request('RECORD_AUDIO', RATIONALE);
    if (this.isStopped) return;
    if (answer !== 'granted') throw new PermissionRefusedError();
    this.firstFrame = setTimeout(
      () => this.close && logError('[AudioCapture] No PCM frames captured within 5 seconds'),
      FIRST_FRAME_TIMEOUT,
    );
    // A finished app's log has no reader, and going through every sample costs a phone power.
    const diagnostics = __DEV__ ? new CaptureDiagnostics() : undefined;
    const closeMicrophone = await openMicrophone(frame => {
      clearTimeout(this.firstFrame);
      if (this.isMuted || this.isStopped) return;
      diagnostics?.note(frame);
      onFrame(frame);
    });
    logDebug('[AudioCapture] started');
    this.close = () => {
      closeMicrophone();
      diagnostics?.finish();
    };
    if (this.isStopped) this.stop();
  }

  mute(): void {
    this.isMuted = true;
  }

  unmute(): void {
    this.isMuted = false;
  }

  stop(): void {
    this.isStopped = true;
    clearTimeout(this.firstFrame);
    this.close?.();
    this.close = undefined;
  }
}
