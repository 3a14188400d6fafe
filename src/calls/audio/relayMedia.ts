/** An audio call: microphone → relay → the others' loudspeakers. */
import { logDebug, logError, logWarn } from '../../core/log';
import { PermissionRefusedError } from '../../platform/privacy/permissions.types';
import { relayAddress } from '../addresses';
import { CallFailure, type CallMedia, RETRIES } from '../callMedia';
import { AudioCaptureService } from './AudioCaptureService';
import { AudioPlaybackService } from './AudioPlaybackService';
import { relayDiagnostics } from './diagnostics';
import { FrameSocket } from './FrameSocket';

export function relayMedia(callId: string, onLost: () => void): CallMedia {
  const capture = new AudioCaptureService();
  const playback = new AudioPlaybackService('call');
  const relay: FrameSocket = new FrameSocket({
    address: () => relayAddress(callId),
    ...RETRIES,
    queue: { limit: 25, whileOpening: true },
    pongTimeout: 10_000,
    isPongOptional: true,
    onAudio(frame) {
      diagnostics.count('received');
      playback.enqueue(frame);
    },
    onLost,
  });
  const diagnostics = relayDiagnostics(() => relay.isOpen);

  function send(frame: Uint8Array): void {
    diagnostics.count(relay.isOpen ? 'sent' : 'dropped');
    relay.sendAudioFrame(frame);
  }

  async function connect(): Promise<boolean> {
    if (!relay.isOpen) logDebug('[useCall] Connecting relay:', callId);
    try {
      await Promise.all([relay.connect(), playback.start()]);
      return true;
    } catch (error) {
      logWarn('[useCall] Relay or audio playback setup failed:', error);
      return false;
    }
  }

  return {
    warmUp: async () => void (await connect()),
    async join() {
      if (!(await connect())) throw new CallFailure('连接失败，通话结束');
      try {
        await capture.start(send);
      } catch (error) {
        if (error instanceof PermissionRefusedError) {
          logWarn('[useCall] RECORD_AUDIO permission denied');
          throw new CallFailure('麦克风权限未开启');
        }
        logError('[useCall] Audio capture start failed:', error);
        throw new CallFailure('音频采集启动失败');
      }
    },
    apply({ isMuted, isSpeaker }) {
      if (isMuted) capture.mute();
      else capture.unmute();
      playback.setSpeakerPhoneOn(isSpeaker);
    },
    close() {
      capture.stop();
      playback.stop();
      relay.disconnect();
      diagnostics.stop();
    },
  };
}
