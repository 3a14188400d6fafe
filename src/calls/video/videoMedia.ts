/** A video call: its credentials, its room, and the sign of life that the server expects. */
import { permissions } from '../../core/device/permissions';
import { logWarn } from '../../core/log';
import { roomAddress } from '../addresses';
import { CallFailure, type CallMedia } from '../callMedia';
import { sendSignal } from '../signals';
import { type RtcConfig, rtcApi } from './rtcApi';
import { VideoRoom } from './VideoRoom';

const ACTIVITY_INTERVAL = 30_000;

export function videoMedia(
  callId: string,
  listeners: ConstructorParameters<typeof VideoRoom>[1],
): CallMedia {
  let config: RtcConfig | undefined;
  let room: VideoRoom | undefined;
  let activity: ReturnType<typeof setInterval> | undefined;
  let isClosed = false;

  /** A signature lasts some minutes, and a call longer: each serves for one socket. */
  async function address(): Promise<string> {
    const { enabled, sdkAppId, userId, userSig } = config ?? (await rtcApi.getConfig());
    config = undefined;
    if (!enabled || !sdkAppId || !userId || !userSig) throw new Error('视频通话暂未启用');
    return roomAddress(callId, { userId, userSig });
  }

  const openRoom = () => {
    room ??= new VideoRoom(address, listeners);
    return room;
  };

  async function enterRoom(): Promise<void> {
    const answers = await permissions.requestMultiple(['RECORD_AUDIO', 'CAMERA']);
    if (Object.values(answers).some(answer => answer !== 'granted')) {
      throw new Error('相机或麦克风权限未开启');
    }
    if (isClosed) return;
    await openRoom().enter();
    if (isClosed) return;
    const showLife = () => sendSignal('activity', callId).catch(() => {});
    activity = setInterval(showLife, ACTIVITY_INTERVAL);
    void showLife();
  }

  return {
    async prepare() {
      config = await rtcApi.getConfig().catch(() => undefined);
      if (!config) throw new CallFailure('视频通话暂不可用');
      if (!config.enabled) throw new CallFailure('视频通话暂未启用');
    },
    warmUp: () => openRoom().wait(),
    join: () =>
      enterRoom().catch(error => {
        logWarn('[useCall] Video room was not entered:', error);
        throw new CallFailure('视频连接失败，通话结束');
      }),
    apply({ isMuted, isCameraEnabled, isFrontCamera }) {
      const facing = isFrontCamera ? 'user' : 'environment';
      room?.setMuted(isMuted);
      room?.setCamera(isCameraEnabled ? facing : 'off');
    },
    close() {
      isClosed = true;
      clearInterval(activity);
      room?.leave();
    },
  };
}
