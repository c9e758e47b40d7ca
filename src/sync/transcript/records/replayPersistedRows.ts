/** Takes in the rows of a transcript, a page or a single new one: their messages and what they tell of the session. */
import type { NormalizedMessage } from './normalizedMessage';
import {
  type ApplySessions,
  applyPersistedSessionEffects,
  flushPersistedReplayEffects,
  startReplay,
} from './persistedEffects';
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
   * The page was reached by going back or by a jump: it doesn't end at the transcript's newest row. Its tasks, artifacts
   * and usage are still news; whether the agent works, what it suggests and what it streams is left as it is.
   */
  fromHistory?: boolean;
};

/** Gives the messages of a page, the oldest first. */
export function normalizePersistedSessionMessages(
  sessionId: string,
  rows: readonly PersistedRow[],
  applySessions: ApplySessions,
  { inputOrder = 'newest-first', applyEffects = true, fromHistory = false }: ReplayOptions = {},
): NormalizedMessage[] {
  const parsed = parsedChronological(rows, inputOrder);
  if (applyEffects) {
    const gathered = startReplay(sessionId, fromHistory);
    for (const { message, rawRecord } of parsed) {
      if (rawRecord) {
        applyPersistedSessionEffects(sessionId, rawRecord, message.createdAt, applySessions, gathered);
      }
    }
    flushPersistedReplayEffects(sessionId, gathered, applySessions);
  }
  return normalizedOf(parsed);
}

/** False when the value is no row: what it told then has to be read from the transcript. */
export function applyAppendedPersistedSessionMessage(
  sessionId: string,
  value: unknown,
  applySessions: ApplySessions,
  upsert: (sessionId: string, messages: NormalizedMessage[]) => void,
): boolean {
  const row = parseAppendedLocalSessionMessage(value);
  if (!row) return false;
  const { rawRecord, normalized } = parsePersistedRow(row);
  if (rawRecord) applyPersistedSessionEffects(sessionId, rawRecord, row.createdAt, applySessions);
  if (normalized) upsert(sessionId, [normalized]);
  return true;
}
