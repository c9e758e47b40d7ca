/**
 * Counts how many rows on screen the gathered part of a transcript makes, while more of it is being fetched. The rows
 * run through the whole pipeline, but not into the store, and again only once their number has doubled, which keeps the
 * work of an opening within a small multiple of its last run.
 */
import { mergeDisplayMessages } from '../items/mergeMessages';
import { stripCompletedToolDetails } from '../items/toolDetails';
import { probeVisibleBubblePage } from '../items/visibleBubblePage';
import { createReducer, reducer } from '../reducer/messageReducer';
import type { DisplayMessage } from '../reducer/reducerTypes';
import type { NormalizedMessage } from './normalizedMessage';
import { normalizedOf, openPageParseStats, type PersistedRow, parsedChronological } from './persistedRows';

/** Both lists have the oldest first. */
export type OpenPageProjection = { normalized: NormalizedMessage[]; display: readonly DisplayMessage[] };

/**
 * Each opening of a transcript needs its own projector. Its rows are sorted newest first, and the caller only ever adds
 * to them.
 */
export class OpenPageProjector {
  #last: { rowCount: number; projection: OpenPageProjection } | null = null;

  /** The bubbles that the rows add to the resident messages; 0 also means that nothing was measured this time. */
  probe(rows: readonly PersistedRow[], target: number, resident: readonly DisplayMessage[]): number {
    if (this.#last && rows.length < Math.max(1, 2 * this.#last.rowCount)) return 0;
    const projection = project(rows);
    this.#last = { rowCount: rows.length, projection };
    return probeVisibleBubblePage(projection.display, target, resident).visibleBubbles;
  }

  final(rows: readonly PersistedRow[]): OpenPageProjection {
    return this.#last?.rowCount === rows.length ? this.#last.projection : project(rows);
  }
}

function project(rows: readonly PersistedRow[]): OpenPageProjection {
  const normalized = normalizedOf(parsedChronological(rows, 'newest-first'));
  openPageParseStats.projections++;
  openPageParseStats.reducerInputRows += normalized.length;
  const { messages } = reducer(createReducer(), normalized);
  return { normalized, display: mergeDisplayMessages([], stripCompletedToolDetails(messages)) };
}
