/**
 * A machine's clock may be set back. Whether its agent works, how full its context is and what it plans goes by time, so
 * that all news would count as outdated until the clock has caught up. What was told before is therefore dated back.
 */
import { withEntry } from '@/utils/mapEntries';
import { storage } from '../../store/storage';
import type { PersistedRow } from './persistedRows';

type Row = Pick<PersistedRow, 'seq' | 'createdAt'>;

/** The times of rows, the oldest first: what was written before the clock was set back gets times before that. */
export function risingTimes(rows: readonly Row[]): number[] {
  const times = rows.map(({ createdAt }) => createdAt);
  for (let index = times.length - 2; index >= 0; index--) {
    const next = times[index + 1] ?? 0;
    if ((times[index] ?? 0) > next) times[index] = next - 1;
  }
  return times;
}

/** @param rows what the agent wrote last, the oldest first */
export function followMachineClock(sessionId: string, rows: readonly Row[]): void {
  const [first, last] = [rows[0], rows.at(-1)];
  if (!first || !last) return;
  const latest = rows.reduce(
    (time, { createdAt }) => Math.max(time, createdAt),
    timeBefore(sessionId, first.seq),
  );
  if (last.createdAt >= latest) return;
  const times = risingTimes(rows);
  // What these rows have told keeps its place among them: a turn that streams would otherwise seem to start again.
  dateBack(sessionId, (at) => {
    const told = times[rows.findIndex(({ createdAt }) => createdAt === at)];
    return told ?? (at > last.createdAt ? (times[0] ?? 0) - 1 : at);
  });
}

/** When the agent wrote the message that the rows follow. */
function timeBefore(sessionId: string, firstSeq: number | undefined): number {
  if (firstSeq === undefined) return 0;
  const messages = storage.getState().sessionMessages.get(sessionId)?.messages;
  const before = messages?.findLast(
    ({ kind, seq }) => kind !== 'user-text' && seq !== undefined && seq < firstSeq,
  );
  return before?.createdAt ?? 0;
}

function dateBack(sessionId: string, datedBack: (at: number) => number): void {
  const { sessions, sessionMessages } = storage.getState();
  const session = sessions.get(sessionId);
  const thinkingAt = datedBack(session?.thinkingAt ?? 0);
  if (session && session.thinkingAt !== thinkingAt) {
    storage.setState({ sessions: withEntry(sessions, sessionId, { ...session, thinkingAt }) });
  }
  const { latestUsage, latestTodos } = sessionMessages.get(sessionId)?.reducerState ?? {};
  for (const told of [latestUsage, latestTodos]) {
    if (told) told.timestamp = datedBack(told.timestamp);
  }
}
