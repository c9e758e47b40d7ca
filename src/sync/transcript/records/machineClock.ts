/**
 * A machine's clock may be set back. The agent's activity, context usage and plan are compared by time, so that all
 * updates would count as outdated until the clock has caught up. The times of earlier ones are therefore moved back.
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
  // Times that come from these rows keep their order among them: otherwise a streaming turn would seem to start again.
  dateBack(sessionId, (at) => {
    const time = times[rows.findIndex(({ createdAt }) => createdAt === at)];
    return time ?? (at > last.createdAt ? (times[0] ?? 0) - 1 : at);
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
  for (const snapshot of [latestUsage, latestTodos]) {
    if (snapshot) snapshot.timestamp = datedBack(snapshot.timestamp);
  }
}
