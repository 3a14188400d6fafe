/**
 * The room of one video call. Sound and pictures go straight to the other phone over WebRTC; the
 * service only passes on what the two need to find each other.
 */
import { deferred } from '../../core/async/deferred';
import { APP_CONFIG } from '../../core/config';
import { onReturnToForeground } from '../../core/device/foreground';
import { logWarn } from '../../core/log';
import { asFields, asNumber, asOneOf, asText, type Fields } from '../../core/read';
import { endRecording } from '../../platform/audio/oneRecording';
import {
  mediaDevices,
  PeerConnection,
  regainCamera,
  routeSoundForVideo,
  type Stream,
  stopStream,
} from '../../platform/video/rtc';
import { FrameSocket } from '../audio/FrameSocket';
import { RETRIES } from '../callMedia';
import { useVideoStreams } from './videoStreams';

/** For entering, and again for reaching the other phone: without a way there, nothing fails. */
const TIMEOUT = 10_000;
const PICTURE = { width: 640, height: 360, frameRate: 15 };
const MAX_BITRATE = 600_000;

type Sender = ReturnType<InstanceType<typeof PeerConnection>['addTrack']>;
export type Camera = 'user' | 'environment' | 'off';

interface Listeners {
  /** At any time but while the room is being entered. */
  onFatal(reason: string): void;
  onRemoteVideo(isAvailable: boolean): void;
  /** Another program has taken it, or it was unplugged: the call goes on without. */
  onCameraLost(): void;
}

export class VideoRoom {
  private readonly peer = new PeerConnection({ iceServers: APP_CONFIG.voice.call.iceServers });
  private readonly socket: FrameSocket;
  private readonly entry = deferred();
  private readonly devices = deferred();
  private state: 'outside' | 'entering' | 'inside' | 'left' = 'outside';
  private microphone?: Stream;
  private camera?: Stream;
  private facing: Camera = 'user';
  private pictureSender?: Sender;
  private restoreSound?: () => void;
  private readonly stopWatching = onReturnToForeground(
    () => this.camera && regainCamera(this.camera),
  );
  private deadline?: ReturnType<typeof setTimeout>;
  /** One step after the other, so that no candidate overtakes its description. None without a camera. */
  private steps: Promise<unknown> = this.devices.promise;

  constructor(
    address: () => Promise<string>,
    private readonly listeners: Listeners,
  ) {
    const { peer } = this;
    this.socket = new FrameSocket({
      address,
      ...RETRIES,
      onControl: signal => this.inTurn(() => this.hear(signal)),
      onLost: () => this.fail('视频通话中断'),
    });
    peer.addEventListener('icecandidate', ({ candidate }) => {
      if (candidate) this.socket.sendControl({ type: 'candidate', candidate });
    });
    peer.addEventListener('track', ({ streams: [remote] }) => {
      if (this.state !== 'left') useVideoStreams.setState({ remote });
    });
    peer.addEventListener('connectionstatechange', () => {
      if (peer.connectionState === 'connected') clearTimeout(this.deadline);
      if (peer.connectionState === 'failed') this.fail('视频通话中断');
    });
  }

  /** To the service, a caller without a socket has gone. Never rejects. */
  wait = () => this.socket.connect().catch(() => {});

  async enter(): Promise<void> {
    this.state = 'entering';
    this.restoreSound = routeSoundForVideo();
    endRecording();
    // First of all: a browser tells its real addresses only to a page that has these.
    this.microphone = await this.open({ audio: true });
    this.camera = await this.openCamera();
    // In one stream, so that lips and words stay together.
    for (const track of this.microphone.getTracks()) {
      this.keepHeard(this.peer.addTrack(track, this.microphone));
    }
    for (const track of this.camera.getTracks()) {
      this.pictureSender = this.peer.addTrack(track, this.microphone);
    }
    this.devices.resolve();
    this.waitAtMost();
    await Promise.all([this.socket.connect(), this.entry.promise]);
  }

  setMuted(isMuted: boolean): void {
    for (const track of this.microphone?.getTracks() ?? []) track.enabled = !isMuted;
  }

  /** Off is off: the camera is given back, and its light goes out. */
  setCamera(facing: Camera): void {
    this.inTurn(async () => {
      if (facing === this.facing) return;
      this.facing = facing;
      // A phone runs one camera at a time.
      this.closeCamera();
      if (facing !== 'off') this.camera = await this.openCamera().catch(() => undefined);
      await this.pictureSender?.replaceTrack(this.camera?.getTracks()[0] ?? null);
      this.tellOfCamera();
      if (facing !== 'off' && !this.camera) this.listeners.onCameraLost();
    });
  }

  leave(): void {
    if (this.state === 'left') return;
    this.state = 'left';
    clearTimeout(this.deadline);
    this.stopWatching();
    this.entry.reject(new Error('The room was left'));
    this.socket.disconnect();
    this.peer.close();
    this.closeCamera();
    if (this.microphone) stopStream(this.microphone);
    this.restoreSound?.();
    useVideoStreams.setState({ remote: undefined });
  }

  private async hear(signal: Fields): Promise<void> {
    const { peer } = this;
    switch (signal.type) {
      case 'entered':
        clearTimeout(this.deadline);
        this.state = 'inside';
        this.socket.sendControl({ type: 'ready' });
        return this.entry.resolve();
      case 'peer':
        if (peer.connectionState !== 'connected') this.waitAtMost();
        this.tellOfCamera();
        // The service asks only one of the two, so offers never cross.
        return signal.offer === true ? this.offer() : this.dropOffer();
      case 'description': {
        const type = asOneOf(signal.kind, ['offer', 'answer']);
        if (type) await peer.setRemoteDescription({ type, sdp: asText(signal.sdp) ?? '' });
        return type === 'offer' ? this.describe() : undefined;
      }
      case 'candidate':
        // Another one may do.
        return peer.addIceCandidate(readCandidate(signal.candidate)).catch(() => {});
      case 'camera':
        return this.listeners.onRemoteVideo(signal.isOn === true);
      default:
        return;
    }
  }

  /** Comes again with each socket: what broke the last may have moved a phone to another network. */
  private async offer(): Promise<void> {
    await this.dropOffer();
    if (this.peer.connectionState !== 'new') this.peer.restartIce();
    await this.describe();
  }

  /** Of an earlier socket, which the answer has not reached. */
  private async dropOffer(): Promise<void> {
    if (this.peer.signalingState !== 'have-local-offer') return;
    await this.peer.setLocalDescription({ type: 'rollback', sdp: '' });
  }

  /** Sends the offer or the answer, whichever is due. */
  private async describe(): Promise<void> {
    await this.peer.setLocalDescription();
    const { type: kind, sdp } = this.peer.localDescription ?? {};
    this.socket.sendControl({ type: 'description', kind, sdp });
    const parameters = this.pictureSender?.getParameters();
    if (!parameters) return;
    for (const encoding of parameters.encodings) encoding.maxBitrate = MAX_BITRATE;
    await this.pictureSender?.setParameters(parameters).catch(() => {});
  }

  /** The other side can't tell a camera that is off from a picture that stands still. */
  private tellOfCamera(): void {
    this.socket.sendControl({ type: 'camera', isOn: this.camera !== undefined });
  }

  /** A headset that is taken off ends its microphone. There is another by then, or when it is put on again. */
  private keepHeard(sender: Sender): void {
    const replace = async () => {
      if (this.state === 'left') return;
      try {
        const microphone = await this.open({ audio: true });
        this.microphone = microphone;
        for (const track of microphone.getTracks()) {
          track.enabled = sender.track?.enabled ?? true;
          await sender.replaceTrack(track);
        }
        this.keepHeard(sender);
      } catch {
        mediaDevices.addEventListener('devicechange', replace, { once: true });
      }
    };
    // Not in turn: the browser may ask first, and the other phone's signals can't wait for that.
    sender.track?.addEventListener('ended', replace);
  }

  private async openCamera(): Promise<Stream> {
    const own = await this.open({ video: { ...PICTURE, facingMode: this.facing } });
    useVideoStreams.setState({ own });
    for (const track of own.getTracks())
      track.addEventListener('ended', this.listeners.onCameraLost);
    return own;
  }

  private closeCamera(): void {
    if (this.camera) stopStream(this.camera);
    this.camera = undefined;
    useVideoStreams.setState({ own: undefined });
  }

  private async open(wanted: Parameters<typeof mediaDevices.getUserMedia>[0]): Promise<Stream> {
    const stream = await mediaDevices.getUserMedia(wanted);
    if (this.state !== 'left') return stream;
    stopStream(stream);
    throw new Error('The room was left');
  }

  private inTurn(step: () => Promise<void>): void {
    this.steps = this.steps
      .then(() => (this.state === 'left' ? undefined : step()))
      .catch(error => {
        logWarn('[useCall] Video room failed:', error);
        this.fail();
      });
  }

  private waitAtMost(): void {
    clearTimeout(this.deadline);
    this.deadline = setTimeout(() => this.fail(), TIMEOUT);
  }

  private fail(reason = '视频通话连接异常'): void {
    if (this.state === 'entering') this.entry.reject(new Error('视频房间连接失败'));
    else this.listeners.onFatal(reason);
  }
}

function readCandidate(value: unknown) {
  const { candidate, sdpMid, sdpMLineIndex } = asFields(value);
  return {
    candidate: asText(candidate) ?? '',
    sdpMid: asText(sdpMid) ?? null,
    sdpMLineIndex: asNumber(sdpMLineIndex) ?? null,
  };
}
