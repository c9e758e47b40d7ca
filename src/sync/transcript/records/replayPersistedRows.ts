/** Takes in the rows of a transcript, a page or a single new one: their messages and what they tell of the session. */
import { followMachineClock, risingTimes } from './machineClock';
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
    const records = parsed.flatMap(({ rawRecord }) => rawRecord ?? []);
    const written = parsed.flatMap(({ rawRecord, message }) => (rawRecord ? message : []));
    if (!fromHistory) followMachineClock(sessionId, written);
    const gathered = startReplay(sessionId, fromHistory);
    const times = risingTimes(written);
    for (const [index, record] of records.entries()) {
      applyPersistedSessionEffects(sessionId, record, times[index] ?? 0, applySessions, gathered);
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
  if (rawRecord) {
    followMachineClock(sessionId, [row]);
    applyPersistedSessionEffects(sessionId, rawRecord, row.createdAt, applySessions);
  }
  if (normalized) upsert(sessionId, [normalized]);
  return true;
}
