import type { RecordStore } from '../../contract';
import type { RowDraft, TranscriptRow } from './rows';

/** The first part of a ready-made transcript, whose rows are computed when they are read. */
export type ReadyRows = {
  count: number;
  row(index: number): TranscriptRow;
  /** The row's index, or -1. */
  indexOf(id: string): number;
};

/** Stored only for a transcript that was cut, so that the sequence numbers of the old epoch are never used again. */
type Rewrite = { epoch: number; nextSeq: number; readyCount: number };

const SEQ_DIGITS = 10;

/** The ledger of one session: its rows in order, each written once with a rising sequence number. */
export class Transcript {
  epoch: number;
  #readyCount: number;
  #nextSeq: number;
  #rows: TranscriptRow[];
  #indexes = new Map<string, number>();
  /** The time on the clock when the last row was written. */
  #writtenAt = 0;

  constructor(
    private readonly store: RecordStore,
    private readonly sessionId: string,
    private readonly ready: ReadyRows | null,
  ) {
    const rewrite = store.get<Rewrite>(this.#rewriteKey);
    this.epoch = rewrite?.epoch ?? 1;
    this.#readyCount = rewrite?.readyCount ?? ready?.count ?? 0;
    this.#rows = store.entries<TranscriptRow>(this.#rowPrefix).map(([, row]) => row);
    this.#rows.sort((a, b) => a.seq - b.seq);
    this.#rows.forEach((row, index) => {
      this.#indexes.set(row.id, index);
    });
    this.#nextSeq = Math.max(rewrite?.nextSeq ?? 1, (this.#rows.at(-1)?.seq ?? this.#readyCount) + 1);
  }

  get count(): number {
    return this.#readyCount + this.#rows.length;
  }

  get headSeq(): number {
    return this.at(this.count - 1)?.seq ?? 0;
  }

  at(index: number): TranscriptRow | undefined {
    if (index < 0) return undefined;
    return index < this.#readyCount ? this.ready?.row(index) : this.#rows[index - this.#readyCount];
  }

  /** The row's index from the oldest, or -1. */
  indexOf(id: string): number {
    const own = this.#indexes.get(id);
    if (own !== undefined) return this.#readyCount + own;
    const ready = this.ready?.indexOf(id) ?? -1;
    return ready < this.#readyCount ? ready : -1;
  }

  /** The index of the first row after a sequence number. */
  indexAfter(seq: number): number {
    let low = 0;
    let high = this.count;
    while (low < high) {
      const middle = (low + high) >> 1;
      if ((this.at(middle)?.seq ?? 0) > seq) high = middle;
      else low = middle + 1;
    }
    return low;
  }

  /** Writes nothing and returns null when a row with this id exists. */
  append(draft: RowDraft, now: number): TranscriptRow | null {
    if (this.indexOf(draft.id) >= 0) return null;
    const newestAt = this.at(this.count - 1)?.createdAt ?? 0;
    // Rows that are written at the same time get rising times. When the clock is set back, later rows follow the clock.
    const createdAt = now < this.#writtenAt ? now : Math.max(now, newestAt + 1);
    const row: TranscriptRow = { ...draft, seq: this.#nextSeq, createdAt };
    this.#writtenAt = now;
    this.#nextSeq += 1;
    this.#indexes.set(row.id, this.#rows.length);
    this.#rows.push(row);
    this.store.set(this.#rowKey(row.seq), row);
    return row;
  }

  /** Removes a row and all that follow, which begins a new epoch. Returns the number of removed rows. */
  cutFrom(id: string): number {
    const index = this.indexOf(id);
    if (index < 0) return 0;
    const removed = this.count - index;
    for (const row of this.#rows.splice(Math.max(0, index - this.#readyCount))) {
      this.#indexes.delete(row.id);
      this.store.delete(this.#rowKey(row.seq));
    }
    this.#readyCount = Math.min(this.#readyCount, index);
    this.epoch += 1;
    const rewrite: Rewrite = { epoch: this.epoch, nextSeq: this.#nextSeq, readyCount: this.#readyCount };
    this.store.set(this.#rewriteKey, rewrite);
    return removed;
  }

  erase(): void {
    for (const row of this.#rows) this.store.delete(this.#rowKey(row.seq));
    this.store.delete(this.#rewriteKey);
  }

  get #rewriteKey(): string {
    return `machine/rewrite/${this.sessionId}`;
  }

  get #rowPrefix(): string {
    return `machine/rows/${this.sessionId}/`;
  }

  #rowKey(seq: number): string {
    return `${this.#rowPrefix}${String(seq).padStart(SEQ_DIGITS, '0')}`;
  }
}
