import { logError } from '../log';

type Listener<Args extends unknown[]> = (...args: Args) => void;

/**
 * Publish and subscribe by name. Everybody who is subscribed when an event is announced hears it
 * once, also when a listener before them unsubscribes or fails.
 */
export class Emitter<E extends { [Name in keyof E]: unknown[] }> {
  private readonly listeners = new Map<keyof E, Set<Listener<never>>>();

  /** Returns the function that ends this subscription. */
  on<Name extends keyof E>(name: Name, listener: Listener<E[Name]>): () => void {
    const listeners = this.listeners.get(name) ?? new Set();
    listeners.add(listener as Listener<never>);
    this.listeners.set(name, listeners);
    return () => this.off(name, listener);
  }

  off<Name extends keyof E>(name: Name, listener: Listener<E[Name]>): void {
    this.listeners.get(name)?.delete(listener as Listener<never>);
  }

  /** False when a listener failed; the failure is logged. */
  emit<Name extends keyof E>(name: Name, ...args: E[Name]): boolean {
    let delivered = true;
    for (const listener of [...(this.listeners.get(name) ?? [])]) {
      try {
        (listener as unknown as Listener<E[Name]>)(...args);
      } catch (error) {
        delivered = false;
        logError(`[events] listener of "${String(name)}" failed:`, error);
      }
    }
    return delivered;
  }

  listenerCount(name: keyof E): number {
    return this.listeners.get(name)?.size ?? 0;
  }

  clear(): void {
    this.listeners.clear();
  }
}
