/**
 * One spoken conversation with a persona. The server listens, answers and speaks; this streams the
 * microphone, plays what comes back, and keeps the robot from hearing itself.
 */
import { createStore } from 'zustand';
import { asNumber, type Fields } from '../../core/read';
import { FRAME_MS } from '../../platform/audio/pcm.types';
import { PermissionRefusedError } from '../../platform/privacy/permissions.types';
import { appActivity } from '../../platform/system/activity';
import { conversationAddress } from '../addresses';
import { AudioCaptureService } from '../audio/AudioCaptureService';
import { AudioPlaybackService } from '../audio/AudioPlaybackService';
import { FrameSocket } from '../audio/FrameSocket';
import { type Conversation, hear, isMuted, OPENING, rest } from './conversationState';

/** The echo of an interruption must not pass for its end. */
const BARGE_IN_GUARD = 200;
/** From the robot's last word until the room is quiet. */
const ECHO = 1500;
/** A robot that sends no sound for this long has stopped without saying so. */
const STALLED = 3000;
const ERROR_IS_SHOWN = 3000;
const RETRY_DELAYS = [1000, 2000, 4000, 8000, 16_000];
/** What is said between the attempts is kept. */
const ALL_DELAYS = RETRY_DELAYS.reduce((sum, delay) => sum + delay);

/** What one attempt holds. */
interface Line {
  socket: FrameSocket;
  capture: AudioCaptureService;
  playback: AudioPlaybackService;
}

export class VoiceConversation {
  readonly store = createStore<Conversation>()(() => OPENING);
  private line?: Line;
  /** Epoch milliseconds. */
  private interruptedAt = 0;
  private speechBeganAt = 0;
  /** Of all that has come. It may come much faster than it plays. */
  private soundEndsAt = 0;
  private reopening?: ReturnType<typeof setInterval>;
  private errorTimer?: ReturnType<typeof setTimeout>;

  constructor(private readonly personaUsername: string) {}

  /** Never rejects: a failure is shown. */
  async connect(): Promise<void> {
    this.disconnect();
    const line = this.createLine();
    this.line = line;
    this.update({ state: 'connecting', error: null, isBrokenOff: false, isMutedForEcho: false });
    try {
      // First of all: the robot may begin.
      await line.playback.start();
      await line.socket.connect();
      await line.capture.start(frame => {
        // Nobody sees there that it listens.
        if (appActivity.current() !== 'background') line.socket.sendAudioFrame(frame);
      });
      if (this.line === line) this.update({ state: 'idle' });
    } catch (error) {
      if (this.line === line) this.breakOff(describe(error));
    }
  }

  disconnect(): void {
    clearInterval(this.reopening);
    clearTimeout(this.errorTimer);
    this.line?.capture.stop();
    this.line?.playback.stop();
    this.line?.socket.disconnect();
    this.line = undefined;
    this.soundEndsAt = 0;
  }

  /** Ends it and says why. */
  breakOff(error: string): void {
    this.disconnect();
    this.update({ state: 'error', error, isBrokenOff: true, isMutedForEcho: false });
  }

  mute(): void {
    this.update({ isMutedByUser: true });
  }

  /** Also while the robot speaks: so the user gets a word in. */
  unmute(): void {
    this.update({ isMutedByUser: false, isMutedForEcho: false });
  }

  private createLine(): Line {
    const playback = new AudioPlaybackService('speech');
    const socket = new FrameSocket({
      address: () => conversationAddress(this.personaUsername),
      retryDelays: RETRY_DELAYS,
      queue: { limit: ALL_DELAYS / FRAME_MS, whileOpening: false },
      pongTimeout: 10_000,
      onAudio: frame => {
        this.soundEndsAt = Math.max(this.soundEndsAt, Date.now()) + FRAME_MS;
        playback.enqueue(frame);
      },
      onControl: message => this.handle(message),
      onLost: refusal => this.breakOff(refusal || '连接失败'),
    });
    return { socket, playback, capture: new AudioCaptureService() };
  }

  private handle(message: Fields): void {
    const before = this.store.getState();
    const isGuarded = Date.now() - this.interruptedAt < BARGE_IN_GUARD;
    const isSpeaking = before.state === 'speaking' || Date.now() < this.soundEndsAt;
    if (message.type === 'vad_end' && isGuarded) return;
    this.update(hear(before, message));

    if (message.type === 'vad_start' && isSpeaking && !isGuarded) {
      this.interruptedAt = Date.now();
      this.soundEndsAt = 0;
      this.line?.playback.clear();
      this.line?.socket.sendControl({ type: 'interrupt' });
    } else if (message.type === 'tts_active') {
      this.speechBeganAt = Date.now();
      this.reopenAt(() => Math.max(this.speechBeganAt, this.soundEndsAt) + STALLED);
    } else if (message.type === 'tts_done') {
      const length = (asNumber(message.frames) ?? 0) * FRAME_MS;
      const spokenAt = length > 0 ? this.speechBeganAt + length : 0;
      this.reopenAt(() => Math.max(spokenAt, this.soundEndsAt) + ECHO);
    } else if (message.type === 'error') {
      clearTimeout(this.errorTimer);
      this.errorTimer = setTimeout(() => {
        const now = this.store.getState();
        this.update({ error: null, ...(now.state === 'error' && rest(now)) });
      }, ERROR_IS_SHOWN);
    }
  }

  /** Takes the place of the plan before, so that an earlier answer's end never opens into this one. */
  private reopenAt(due: () => number): void {
    const check = () => {
      if (Date.now() < due()) return;
      clearInterval(this.reopening);
      this.update({ isMutedForEcho: false });
    };
    clearInterval(this.reopening);
    this.reopening = setInterval(check, 500);
    check();
  }

  private update(changes: Partial<Conversation>): void {
    this.store.setState(changes);
    if (isMuted(this.store.getState())) this.line?.capture.mute();
    else this.line?.capture.unmute();
  }
}

function describe(error: unknown): string {
  if (error instanceof PermissionRefusedError) return '麦克风权限未开启';
  return (error instanceof Error && error.message) || '连接失败';
}
