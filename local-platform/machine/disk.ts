/** The machine's disk, as the storage clean-up sees it. Its sizes are made up, but what is deleted stays deleted. */
import { randomUUID } from 'node:crypto';
import { type MachineCondition, OperationError, type RecordStore } from '../contract';

type Level = NonNullable<MachineCondition['disk']>;
/**
 * Kept pieces count towards the totals but survive every clean-up.
 */
type Piece = { category: string; bytes: number; isKept?: boolean };
type Heap = 'logs' | 'legacy';

const MB = 1e6;
const GB = 1e9;
const TOTAL_BYTES = 500 * GB;
const BUDGET_BYTES = 10 * GB;
/**
 * Each amount must fall into its own level by LEVELS_BELOW: 7.5 GB is below 10 but not below 5,
 * hence urgent.
 */
const FREE_BYTES: Record<Level, number> = {
  ok: 200 * GB,
  notice: 18 * GB,
  urgent: 7.5 * GB,
  critical: 1.2 * GB,
};
/**
 * Ordered from the smallest limit up, because pressure takes the first match. 1.2 GB is below all
 * three and must come out as critical.
 */
const LEVELS_BELOW: [Level, number][] = [
  ['critical', 5 * GB],
  ['urgent', 10 * GB],
  ['notice', 20 * GB],
];

/**
 * Together 21.058 GB, of which 20.7 GB can be cleaned up.
 */
const LOGS: Piece[] = [
  { category: 'runs', bytes: 9.4 * GB },
  { category: 'runs', bytes: 5.2 * GB },
  // This run is still active.
  { category: 'runs', bytes: 48 * MB, isKept: true },
  { category: 'pluginLogs', bytes: 6.1 * GB },
  { category: 'indexes', bytes: 310 * MB, isKept: true },
];

const LEGACY: Piece[] = [
  { category: 'legacyTranscripts', bytes: 140 * MB },
  { category: 'legacyTranscripts', bytes: 12 * MB, isKept: true },
  { category: 'legacyRuntimeStore', bytes: 86 * MB },
];

const FREE_KEY = 'machine/disk/free';
const heapKey = (heap: Heap) => `machine/disk/${heap}`;

/**
 * Keeps the free space and the remaining pieces in the store, so deletions outlast a restart. The
 * plans are in memory, so a preview has to be fetched again after one.
 */
export class Disk {
  /** The newest clean-up plan of each kind. Older ones are no longer valid. */
  #plans = new Map<Heap, string>();
  #onChange: () => void = () => {};

  constructor(
    private readonly store: RecordStore,
    private readonly homeDir: string,
    private readonly now: () => number,
    /** How full the disk is reported unless a test overrides it. */
    private readonly ownLevel: Level | undefined,
  ) {}

  set onChange(listener: () => void) {
    this.#onChange = listener;
  }

  /** Null while there is nothing to report. */
  pressure() {
    // A stored amount, from pretend or a clean-up, wins over the level given at construction. With
    // neither, nothing is reported.
    const freeBytes = this.store.get<number>(FREE_KEY) ?? (this.ownLevel && FREE_BYTES[this.ownLevel]);
    if (freeBytes === undefined) return null;
    // The limits are exclusive: exactly 20 GB is still ok.
    const level = LEVELS_BELOW.find(([, below]) => freeBytes < below)?.[0] ?? 'ok';
    const worst = { label: 'Home', path: this.homeDir, freeBytes, totalBytes: TOTAL_BYTES };
    return { level, worst, volumes: [{ ...worst, role: 'home', level }], simulated: true };
  }

  /** Fills the disk up to this level with logs that can be cleaned up. */
  pretend(level: Level | undefined): void {
    if (level) {
      this.store.set(FREE_KEY, FREE_BYTES[level]);
      // Without a stored list, #pieces returns the full LOGS again, so there is something to clean
      // up.
      this.store.delete(heapKey('logs'));
    } else this.store.delete(FREE_KEY);
    this.#onChange();
  }

  cleanupPreview() {
    const pieces = this.#pieces('logs');
    // Each preview issues a new plan, which makes the plan of the preview before it invalid.
    return {
      ...this.#plan('logs'),
      freeBytes: this.#free(),
      managedBytes: sum(pieces),
      cleanableBytes: sum(pieces.filter(isCleanable)),
      budgetBytes: BUDGET_BYTES,
      lowDisk: (this.pressure()?.level ?? 'ok') !== 'ok',
      warnings: [],
      categories: categoriesOf(pieces).map(({ id, all, cleanable }) => ({
        id,
        bytes: sum(all),
        cleanableBytes: sum(cleanable),
        protected: cleanable.length === 0 && all.length > 0,
      })),
    };
  }

  legacyPreview() {
    const pieces = this.#pieces('legacy');
    return {
      ...this.#plan('legacy'),
      totalBytes: sum(pieces),
      reclaimableBytes: sum(pieces.filter(isCleanable)),
      warnings: [],
      categories: categoriesOf(pieces).map(({ id, all, cleanable }) => ({
        id,
        bytes: sum(all),
        reclaimableBytes: sum(cleanable),
        protectedItems: all.length - cleanable.length,
      })),
    };
  }

  delete(heap: Heap, planId: string) {
    // Deletes only what the newest preview has shown. The plan is used up at once, so repeating
    // the request fails.
    if (this.#plans.get(heap) !== planId) throw new OperationError('This plan is out of date. Look again.');
    this.#plans.delete(heap);
    const pieces = this.#pieces(heap);
    const deleted = sum(pieces.filter(isCleanable));
    // What stays is stored even if it is an empty list, which #pieces does not replace with the
    // defaults.
    this.store.set(
      heapKey(heap),
      pieces.filter((piece) => !isCleanable(piece)),
    );
    // Skipped while nothing is reported, as a stored amount would switch the reporting on. From
    // urgent, deleting all cleanable logs gives 7.5 + 20.7 = 28.2 GB, and the level becomes ok.
    if (this.pressure()) this.store.set(FREE_KEY, this.#free() + deleted);
    this.#onChange();
    return { deletedLogicalBytes: deleted, observedFreeSpaceIncreaseBytes: deleted, failures: [] };
  }

  #plan(heap: Heap) {
    const planId = randomUUID();
    this.#plans.set(heap, planId);
    return { planId, planIssuedAtMs: this.now() };
  }

  #free(): number {
    return this.pressure()?.worst.freeBytes ?? FREE_BYTES.ok;
  }

  #pieces(heap: Heap): Piece[] {
    return this.store.get<Piece[]>(heapKey(heap)) ?? (heap === 'logs' ? LOGS : LEGACY);
  }
}

const isCleanable = ({ isKept }: Piece) => !isKept;

const sum = (pieces: readonly Piece[]) => pieces.reduce((bytes, piece) => bytes + piece.bytes, 0);

function categoriesOf(pieces: readonly Piece[]) {
  // A set keeps the order of first appearance, so the logs are listed as runs, pluginLogs,
  // indexes. A category without pieces is left out.
  return [...new Set(pieces.map(({ category }) => category))].map((id) => {
    const all = pieces.filter(({ category }) => category === id);
    return { id, all, cleanable: all.filter(isCleanable) };
  });
}
