/** What an attempt tells its owner. After its completion or its error it tells nothing more. */
import type { MigrationStats, readOffer } from './wire/packets';

export interface MigrationProgress {
  phase: 'connecting' | 'overview' | 'transferring' | 'complete';
  completedSessions: number;
  totalSessions: number;
  /** The conversation's name. */
  currentSession?: string;
  /** The address of the file that is being sent. */
  currentFile?: string;
  /** 0 to 100. */
  currentFileProgress?: number;
}

/** What the source offers, and the bytes that are free on the target. */
export type MigrationOverview = ReturnType<typeof readOffer> & { freeSpace: number };

export interface MigrationResult extends MigrationStats {
  /** Those of the skipped files that the target still lacks: too large, or damaged on the way. */
  discardedFiles: number;
}

export interface MigrationCallbacks {
  onProgress(progress: MigrationProgress): void;
  onComplete(result: MigrationResult): void;
  onError(code: string, message: string): void;
  onHandshakeReceived(overview: MigrationOverview): void;
}

export const textOf = (error: unknown) => (error instanceof Error ? error.message : String(error));
