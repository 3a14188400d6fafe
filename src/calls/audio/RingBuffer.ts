/** A queue of a fixed size: when it is full, the oldest item makes way. */
export class RingBuffer<Item> {
  private readonly slots: (Item | null)[];
  private head = 0;
  private count = 0;

  constructor(private readonly capacity: number) {
    this.slots = Array.from({ length: capacity }, () => null);
  }

  enqueue(item: Item): void {
    if (this.isFull()) this.dequeue();
    this.slots[(this.head + this.count) % this.capacity] = item;
    this.count += 1;
  }

  /** The oldest; null when there is none. */
  dequeue(): Item | null {
    if (this.isEmpty()) return null;
    const item = this.slots[this.head] ?? null;
    this.slots[this.head] = null;
    this.head = (this.head + 1) % this.capacity;
    this.count -= 1;
    return item;
  }

  clear(): void {
    this.slots.fill(null);
    this.count = 0;
  }

  size = () => this.count;
  isEmpty = () => this.count === 0;
  isFull = () => this.count === this.capacity;
}
