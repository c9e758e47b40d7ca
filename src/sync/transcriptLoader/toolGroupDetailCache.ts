/**
 * Loads the full rows of opened tool groups, which the resident transcript contains only in short form. They are cached
 * while somebody looks at them, and for a minute after that.
 */
import { type Clock, systemClock } from '@/utils/clock';
import { inLedgerOrder } from '@/utils/ledgerOrder';
import type { SyncMembers } from '../engine/syncMembers';
import type { PersistedMessageUnit } from '../transcript/items/toolGroup';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import { createReducer, reducer } from '../transcript/reducer/messageReducer';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import {
  TOOL_GROUP_DETAIL_CACHE_BYTE_LIMIT,
  TOOL_GROUP_DETAIL_ENTRY_BYTE_LIMIT,
  TOOL_GROUP_DETAIL_IDLE_TTL_MS,
  TOOL_GROUP_DETAIL_ROW_CACHE_LIMIT,
} from '../transcript/transcriptLimits';
import { estimateMessageTextBytes } from './messageWeight';

type LoadRows = SyncMembers['loadSessionMessageDetails'];
export type ToolGroupUnit = Pick<PersistedMessageUnit, 'dependencyIds'>;
type Entry = { messages: readonly DisplayMessage[]; estimatedBytes: number; lastAccessedAt: number };

/** A single read silently ignores further ids. */
const READ_MAX_IDS = 500;

/**
 * A unit's key is in `loads` while its request runs. Afterwards it is in `entries`, if all its
 * rows came and it is within the size limit for one entry.
 */
export class ToolGroupDetailCache {
  /** In the order in which they were stored. */
  private readonly entries = new Map<string, Entry>();
  /** Not an `InflightDedupe`: one request is stored under the keys of all the units that it loads. */
  private readonly loads = new Map<string, Promise<void>>();
  private cancelIdlePrune = () => {};

  constructor(
    private readonly loadRows: LoadRows,
    private readonly clock: Clock = systemClock,
  ) {}

  async load(sessionId: string, units: readonly ToolGroupUnit[]): Promise<DisplayMessage[]> {
    if (units.length === 0) return [];
    const unitByKey = new Map(units.map((unit) => [keyOf(sessionId, unit), unit]));
    // `read` also renews the access time, so a unit that is cached already starts a new idle
    // period while the others load.
    const missing = [...unitByKey].filter(([key]) => !this.read(key) && !this.loads.has(key));
    if (missing.length > 0) {
      // Also runs after a failure: a key that stayed in `loads` would hand the old rejection to
      // later callers instead of starting a new request.
      const load = this.loadUnits(sessionId, missing).finally(() => {
        for (const [key] of missing) this.loads.delete(key);
      });
      for (const [key] of missing) this.loads.set(key, load);
    }
    // Includes requests that an earlier call started. A cached key has no promise here and gives
    // undefined, which doesn't hold up the others. One failed request rejects the whole call.
    await Promise.all([...unitByKey.keys()].map((key) => this.loads.get(key)));
    this.scheduleIdlePrune();
    return this.loaded(sessionId, units);
  }

  /**
   * A unit without an entry adds nothing, so the result can be shorter than what was asked for.
   */
  loaded(sessionId: string, units: readonly ToolGroupUnit[]): DisplayMessage[] {
    return units.flatMap((unit) => this.read(keyOf(sessionId, unit))?.messages ?? []);
  }

  release(): void {
    this.prune();
    this.scheduleIdlePrune();
  }

  clearSession(sessionId: string): void {
    for (const key of this.entries.keys()) {
      // The prefix ends with the separator, so clearing session `a` leaves the entries of `ab`
      // alone.
      if (key.startsWith(keyOf(sessionId))) this.entries.delete(key);
    }
  }

  private read(key: string): Entry | undefined {
    const entry = this.entries.get(key);
    if (entry) entry.lastAccessedAt = this.clock.now();
    return entry;
  }

  private async loadUnits(sessionId: string, units: readonly [string, ToolGroupUnit][]): Promise<void> {
    const rows = await this.loadAllRows(sessionId, new Set(units.flatMap(([, unit]) => unit.dependencyIds)));
    for (const [key, { dependencyIds }] of units) {
      // A missing row may come the next time, so the unit must not be cached without it.
      if (!dependencyIds.every((id) => rows.has(id))) continue;
      // A new reducer state for each unit keeps its messages independent of the other units in the
      // request.
      const { messages } = reducer(
        createReducer(),
        dependencyIds.flatMap((id) => rows.get(id) ?? []),
      );
      messages.sort(inLedgerOrder);
      const estimatedBytes = messages.reduce((sum, message) => sum + estimateMessageTextBytes(message), 0);
      if (estimatedBytes > TOOL_GROUP_DETAIL_ENTRY_BYTE_LIMIT) continue;
      this.entries.set(key, { messages, estimatedBytes, lastAccessedAt: this.clock.now() });
    }
    this.release();
  }

  private async loadAllRows(
    sessionId: string,
    ids: ReadonlySet<string>,
  ): Promise<Map<string, NormalizedMessage[]>> {
    const rows = new Map<string, NormalizedMessage[]>();
    const waiting = [...ids];
    // 1200 ids make three requests, of 500, 500 and 200, one after the other. `splice` shortens
    // the list, which ends the loop.
    while (waiting.length > 0) {
      for (const row of await this.loadRows(sessionId, waiting.splice(0, READ_MAX_IDS))) {
        rows.set(row.id, [...(rows.get(row.id) ?? []), row]);
      }
    }
    return rows;
  }

  private prune(): void {
    const idleSince = this.clock.now() - TOOL_GROUP_DETAIL_IDLE_TTL_MS;
    for (const [key, { lastAccessedAt }] of this.entries) {
      // With a limit of 60,000 ms, a timer set at 10,000 fires at 70,000, and an entry last read
      // at 10,000 is exactly on the border. `<=` drops it; `<` would keep it for another round.
      if (lastAccessedAt <= idleSince) this.entries.delete(key);
    }
    let bytes = 0;
    for (const { estimatedBytes } of this.entries.values()) bytes += estimatedBytes;
    // Those stored first go first, however recently they were read, since a read doesn't move an
    // entry in the map.
    for (const [key, { estimatedBytes }] of this.entries) {
      const isFull =
        this.entries.size > TOOL_GROUP_DETAIL_ROW_CACHE_LIMIT || bytes > TOOL_GROUP_DETAIL_CACHE_BYTE_LIMIT;
      if (!isFull) return;
      this.entries.delete(key);
      bytes -= estimatedBytes;
    }
  }

  /**
   * There is one timer at most, as each call replaces the last one. It calls `release`, which sets
   * the next, until the cache is empty.
   */
  private scheduleIdlePrune(): void {
    this.cancelIdlePrune();
    if (this.entries.size === 0) return;
    this.cancelIdlePrune = this.clock.after(TOOL_GROUP_DETAIL_IDLE_TTL_MS, () => this.release());
  }
}

/**
 * Without a unit, this is the prefix of all the session's keys. The order of the ids counts.
 */
function keyOf(sessionId: string, unit?: ToolGroupUnit): string {
  return `${sessionId}\u0000${unit?.dependencyIds.join('\u0001') ?? ''}`;
}
