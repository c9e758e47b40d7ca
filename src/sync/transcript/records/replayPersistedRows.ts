/**
 * Processes the rows of a transcript, a page or a single new one: returns their messages, and applies their effects on
 * the session.
 */
import type { NormalizedMessage } from './normalizedMessage';
import { applyPersistedSessionEffects, flushPersistedReplayEffects, startReplay } from './persistedEffects';
import {
  normalizedOf,
  type PersistedRow,
  parsedChronological,
  parsePersistedRow,
  type RowOrder,
} from './persistedRows';
import { parseAppendedLocalSessionMessage } from './recordReaders';

export type ReplayOptions = {
  inputOrder?: RowOrder;
  /** False where single messages are read again for their details. */
  applyEffects?: boolean;
  /**
   * The page was reached by going back or by a jump: it doesn't end at the transcript's newest row. Its tasks,
   * artifacts and usage are applied; the agent's activity, suggestions and live stream stay as they are.
   */
  fromHistory?: boolean;
};

/** Returns the messages of a page, oldest first. */
export function normalizePersistedSessionMessages(
  sessionId: string,
  rows: readonly PersistedRow[],
  { inputOrder = 'newest-first', applyEffects = true, fromHistory = false }: ReplayOptions = {},
): NormalizedMessage[] {
  const parsed = parsedChronological(rows, inputOrder);
  if (applyEffects) {
    const gathered = startReplay(sessionId, fromHistory);
    for (const { rawRecord, message } of parsed) {
      if (rawRecord) applyPersistedSessionEffects(sessionId, rawRecord, message.createdAt, gathered);
    }
    flushPersistedReplayEffects(sessionId, gathered);
  }
  return normalizedOf(parsed);
}

/** Returns false if the value is not a row: the transcript must then be read for what it contained. */
export function applyAppendedPersistedSessionMessage(
  sessionId: string,
  value: unknown,
  upsert: (sessionId: string, messages: NormalizedMessage[]) => void,
): boolean {
  const row = parseAppendedLocalSessionMessage(value);
  if (!row) return false;
  const { rawRecord, normalized } = parsePersistedRow(row);
  if (rawRecord) applyPersistedSessionEffects(sessionId, rawRecord, row.createdAt);
  if (normalized) upsert(sessionId, [normalized]);
  return true;
}
