/** Delta sync: asks for the changes since the stored cursor, page by page, until there are no more. */
import { compareDecimal } from '../../core/ids';
import type { SnapshotContinuation, SyncEvent, SyncPage } from './syncEnvelope';

export interface SyncDependencies {
  getCursor(): Promise<string>;
  requestPage(
    afterSyncSeq: string,
    limit: number,
    continuation?: SnapshotContinuation,
  ): Promise<SyncPage>;
  /** Stores the events together with the cursor behind them. */
  applyPage(events: readonly SyncEvent[], nextSyncSeq: string): Promise<void>;
}

const PAGE_LIMIT = 200;

export class SyncEngine {
  private inFlight: Promise<void> | undefined;
  private rerunRequested = false;

  constructor(private readonly dependencies: SyncDependencies) {}

  /** A call during a run joins it: one more pass follows, whatever the number of calls. */
  run(): Promise<void> {
    if (this.inFlight) this.rerunRequested = true;
    else this.inFlight = this.passes();
    return this.inFlight;
  }

  private async passes(): Promise<void> {
    try {
      do {
        this.rerunRequested = false;
        await this.pass();
      } while (this.rerunRequested);
    } finally {
      // In the same moment as the last look at the mark: a call in between would be forgotten.
      this.inFlight = undefined;
    }
  }

  private async pass(): Promise<void> {
    const received = new ReceivedPages(this.dependencies);
    let question: Question | undefined = { after: await this.dependencies.getCursor() };
    try {
      while (question) {
        const { after, continuation } = question;
        const page = await this.dependencies.requestPage(after, PAGE_LIMIT, continuation);
        // The cursor stays where it was until a snapshot is complete.
        const isPartOfSnapshot = page.fullResyncRequired && page.hasMore;
        await received.add({
          events: page.events,
          cursor: isPartOfSnapshot ? after : page.nextSyncSeq,
        });
        question = questionBehind(page, question);
      }
    } finally {
      await received.store();
    }
  }
}

interface ReceivedPage {
  events: readonly SyncEvent[];
  cursor: string;
}

/** Events in one transaction: a screen that reads meanwhile waits for some tens of milliseconds. */
const MOST_EVENTS = 3000;
/** Milliseconds that a page may wait for others. */
const LONGEST_WAIT = 100;

/** A transaction costs as much as hundreds of rows, so pages that come quickly share one. */
class ReceivedPages {
  private pages: ReceivedPage[] = [];
  private since = Date.now();

  constructor(private readonly database: Pick<SyncDependencies, 'applyPage'>) {}

  async add(page: ReceivedPage): Promise<void> {
    this.pages.push(page);
    const count = this.pages.reduce((sum, { events }) => sum + events.length, 0);
    if (count >= MOST_EVENTS || Date.now() - this.since >= LONGEST_WAIT) await this.store();
  }

  async store(): Promise<void> {
    const pages = this.pages.splice(0);
    const last = pages.at(-1);
    if (!last) return;
    try {
      await this.database.applyPage(
        pages.flatMap(page => page.events),
        last.cursor,
      );
    } catch (error) {
      if (pages.length === 1) throw error;
      // A bad page must not take those before it along.
      for (const { events, cursor } of pages) await this.database.applyPage(events, cursor);
    }
    this.since = Date.now();
  }
}

interface Question {
  after: string;
  /** While a snapshot is read. */
  continuation?: SnapshotContinuation;
}

/** Undefined when the account has caught up, or when the server does not move on. */
function questionBehind(page: SyncPage, asked: Question): Question | undefined {
  const { nextSyncSeq, serverSyncSeq, hasMore, fullResyncRequired } = page;
  if (fullResyncRequired && hasMore) {
    return { after: asked.after, continuation: continuationOf(page) };
  }
  const hasCaughtUp =
    !fullResyncRequired && !hasMore && compareDecimal(serverSyncSeq, nextSyncSeq) <= 0;
  if (hasCaughtUp || compareDecimal(nextSyncSeq, asked.after) <= 0) return undefined;
  return { after: nextSyncSeq, continuation: fullResyncRequired ? undefined : asked.continuation };
}

function continuationOf(page: SyncPage): SnapshotContinuation {
  const { snapshotSyncSeq, snapshotPhase, snapshotAfterId, snapshotChunkIndex = 0 } = page;
  if (!snapshotSyncSeq || !snapshotPhase || snapshotAfterId === undefined) {
    throw new Error('paged snapshot response is missing continuation fields');
  }
  return { snapshotSyncSeq, snapshotPhase, snapshotAfterId, snapshotChunkIndex };
}
