/**
 * An immutable list of ascending sequence numbers without duplicates. One that grows at its end shares its storage with
 * the shorter one, which still sees only its own part, so that an append costs the same however long the list is.
 */
export class SeqList implements Iterable<number> {
  private constructor(
    private readonly storage: number[],
    readonly length = storage.length,
  ) {}

  static of(seqs: Iterable<number>): SeqList {
    return new SeqList([...new Set(seqs)].sort((a, b) => a - b));
  }

  /** 0 in an empty list. */
  get lowest(): number {
    return this.length === 0 ? 0 : (this.storage[0] ?? 0);
  }

  /** 0 in an empty list. */
  get highest(): number {
    return this.storage[this.length - 1] ?? 0;
  }

  /** Numbers up to the highest one are ignored. */
  append(seq: number): SeqList {
    if (seq <= this.highest) return this;
    const hasGrownBefore = this.storage.length > this.length;
    const storage = hasGrownBefore ? [...this] : this.storage;
    storage.push(seq);
    return new SeqList(storage);
  }

  *[Symbol.iterator](): Iterator<number> {
    yield* this.storage.slice(0, this.length);
  }
}
