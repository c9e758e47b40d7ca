/** Groups the conversations of the history by the day on which the user last wrote in them. */
import type { Session } from '@/sync/store/types';
import { t } from '@/text';

const DAY_MS = 86_400_000;

type Dated = Pick<Session, 'lastUserMessageAt' | 'updatedAt'>;

export type HistoryRow<Entry extends Dated> =
  | { type: 'date-header'; date: string }
  | { type: 'session'; session: Entry; isFirst: boolean; isLast: boolean };

export function groupSessionsByDate<Entry extends Dated>(
  sessions: readonly Entry[],
  now = new Date(),
): HistoryRow<Entry>[] {
  const usedAt = ({ lastUserMessageAt, updatedAt }: Dated) => lastUserMessageAt ?? updatedAt;
  const days = new Map<number, Entry[]>();
  for (const session of [...sessions].sort((a, b) => usedAt(b) - usedAt(a))) {
    const day = midnightOf(new Date(usedAt(session)));
    const sameDay = days.get(day);
    if (sameDay) sameDay.push(session);
    else days.set(day, [session]);
  }
  return [...days].flatMap(([day, ofDay]): HistoryRow<Entry>[] => [
    { type: 'date-header', date: formatDateHeader(new Date(day), now) },
    ...ofDay.map((session, index) => ({
      type: 'session' as const,
      session,
      isFirst: index === 0,
      isLast: index === ofDay.length - 1,
    })),
  ]);
}

export function formatDateHeader(date: Date, now = new Date()): string {
  // Rounded, since a day has 23 or 25 hours when the clocks change.
  const days = Math.round((midnightOf(now) - midnightOf(date)) / DAY_MS);
  if (days === 0) return t('sessionHistory.today');
  if (days === 1) return t('sessionHistory.yesterday');
  // Some languages write this text in lower case, for use within a sentence.
  const daysAgo = t('sessionHistory.daysAgo', { count: days });
  return daysAgo.charAt(0).toUpperCase() + daysAgo.slice(1);
}

function midnightOf(date: Date): number {
  return new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();
}
