/**
 * Requests that the server answers with a push: nobody waits for their acknowledgement. While
 * logged out they wait for the next login.
 */
import type { Dependencies } from './dependencies';
import type { Link } from './link';
import { dataPacket } from './payloads';
import { type ProtocolPacket, TypeuEnum } from './protocol';

const SESSIONS_COOLDOWN = 30_000;
/** After the last page, when the list is known to have changed: others can change it all the time. */
const SESSIONS_PAUSE = 1_000;

export class Requests {
  private waiting: ProtocolPacket[] = [];
  private lastSessionsAt = Number.NEGATIVE_INFINITY;
  private cancelNextSessions: (() => void) | undefined;

  constructor(
    private readonly dependencies: Dependencies,
    private readonly link: Link,
  ) {}

  send(
    typeu: TypeuEnum,
    payload: object,
    { fp = this.dependencies.uuid(), keepWhileOffline = true } = {},
  ): void {
    const packet = dataPacket({ typeu, payload, fp, from: this.link.login?.loginUserId });
    if (this.link.isLoggedIn) this.link.tryWrite(packet, 'Failed to send request');
    else if (keepWhileOffline) this.waiting.push(packet);
  }

  /** Now or never. */
  tell(packet: ProtocolPacket): void {
    if (this.link.isLoggedIn) this.link.tryWrite(packet, 'Failed to send notice');
  }

  askForSessions(
    page: { pageNo: number; pageSize: number; msgSeq: string },
    { force }: { force: boolean },
  ): void {
    const { clock } = this.dependencies;
    const pause = force ? SESSIONS_PAUSE : SESSIONS_COOLDOWN;
    const wait = page.pageNo > 1 ? 0 : this.lastSessionsAt + pause - clock.now();
    if (wait <= 0) {
      this.lastSessionsAt = clock.now();
      this.send(TypeuEnum.SESSION_PAGE, page);
    } else if (force) {
      this.cancelNextSessions ??= clock.after(wait, () => {
        this.cancelNextSessions = undefined;
        this.askForSessions(page, { force });
      });
    }
  }

  flush(): void {
    const packets = this.waiting;
    this.waiting = [];
    for (const packet of packets) {
      const own = { ...packet, from: this.link.login?.loginUserId };
      this.link.tryWrite(own, 'Failed to flush queued sync');
    }
  }

  purge(): void {
    this.waiting = [];
    this.lastSessionsAt = Number.NEGATIVE_INFINITY;
    this.cancelNextSessions?.();
    this.cancelNextSessions = undefined;
  }
}
