import type { Identify } from '../platform/network/tcpServer.types';
import type { MigrationCallbacks } from './reports';
import { MigrationSource } from './source';
import { MigrationTarget } from './target';

/** One attempt to move a history, on either phone. Another attempt takes another coordinator. */
export class MigrationCoordinator {
  private source?: MigrationSource;
  private target?: MigrationTarget;

  constructor(
    private readonly accountId: string,
    private readonly callbacks: MigrationCallbacks,
  ) {}

  /** Rejects when this phone can't listen. */
  startAsSource(identify: Identify): Promise<{ qrContent: string; token: string }> {
    this.source = new MigrationSource(this.accountId, this.callbacks);
    return this.source.start(identify);
  }

  startAsTarget(qrText: string): void {
    this.target = new MigrationTarget(this.accountId, this.callbacks);
    this.target.start(qrText);
  }

  /** The person's answer to the overview. Only the first counts. */
  confirmImport(includeFiles: boolean): void {
    this.target?.confirmImport(includeFiles);
  }

  /** Reports nothing. Resolves when nothing is being written any more. */
  async cancel(): Promise<void> {
    this.source?.cancel();
    await this.target?.cancel();
  }
}
