const FAILURES_ALLOWED = 5;
const LOCKED_FOR = 30_000;

/** Makes guessing the token too slow: an address that keeps failing must pause. */
export class AddressLocks {
  private readonly failures = new Map<string, { count: number; lockedUntil: number }>();

  isLocked(address: string): boolean {
    return (this.failures.get(address)?.lockedUntil ?? 0) > Date.now();
  }

  recordFailure(address: string): void {
    const count = (this.failures.get(address)?.count ?? 0) + 1;
    this.failures.set(
      address,
      count < FAILURES_ALLOWED
        ? { count, lockedUntil: 0 }
        : { count: 0, lockedUntil: Date.now() + LOCKED_FOR },
    );
  }

  forgive(address: string): void {
    this.failures.delete(address);
  }
}
