import { clamp } from '../../core/clamp';
import { endRecording } from '../../platform/audio/oneRecording';
import { openPlayer } from '../../platform/audio/pcm';
import type { PcmPlayer, PlayerKind } from '../../platform/audio/pcm.types';

/** The sound of one call or conversation: once stopped, it stays silent. */
export class AudioPlaybackService {
  private isStopped = false;
  private starting?: Promise<void>;
  private player?: PcmPlayer;

  constructor(private readonly kind: PlayerKind) {}

  /** Starts once, however often it is asked; after a failure it tries again. */
  start(): Promise<void> {
    this.starting ??= this.open().catch(error => {
      this.starting = undefined;
      throw error;
    });
    return this.starting;
  }

  /** What comes before the start is lost. */
  enqueue(frame: Uint8Array): void {
    this.player?.enqueue(frame);
  }

  clear(): void {
    this.player?.clear();
  }

  /** From 0 to 1. */
  setVolume(volume: number): void {
    this.player?.setVolume(clamp(volume, 0, 1));
  }

  setSpeakerPhoneOn(isOn: boolean): void {
    this.player?.setLoudspeaker(isOn);
  }

  stop(): void {
    this.isStopped = true;
    this.player?.close();
    this.player = undefined;
  }

  private async open(): Promise<void> {
    if (this.isStopped) return;
    this.player = await openPlayer(this.kind);
    // Only now: what ends before would take an iPhone's audio session along.
    endRecording();
    if (this.isStopped) this.stop();
  }
}
