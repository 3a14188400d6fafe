import { FileCacheType } from './fileCacheDAO';

const AT_ONCE = 3;

/** What is small and waited for goes first. */
const PRIORITIES: Record<FileCacheType, number> = {
  [FileCacheType.AVATAR]: 100,
  [FileCacheType.VOICE]: 80,
  [FileCacheType.IMAGE]: 60,
  [FileCacheType.VIDEO]: 40,
  [FileCacheType.FILE]: 20,
};

/** Runs a few downloads at a time: by the kind's priority, then in the order of arrival. */
export class DownloadQueue {
  private readonly waiting: { priority: number; start(): void }[] = [];
  private running = 0;

  async run<Result>(kind: FileCacheType, download: () => Promise<Result>): Promise<Result> {
    await new Promise<void>(start => {
      const priority = PRIORITIES[kind] ?? 50;
      const behind = this.waiting.findLastIndex(entry => entry.priority >= priority);
      this.waiting.splice(behind + 1, 0, { priority, start });
      this.startNext();
    });
    try {
      return await download();
    } finally {
      this.running -= 1;
      this.startNext();
    }
  }

  private startNext(): void {
    const next = this.running < AT_ONCE && this.waiting.shift();
    if (!next) return;
    this.running += 1;
    next.start();
  }
}
