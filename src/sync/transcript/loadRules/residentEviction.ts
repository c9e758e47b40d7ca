/** Selects the transcripts that may be evicted from memory: the least recently touched ones. */
import type { SessionMessages } from '../../store/types';

/** Transcripts that stay in memory beside the protected ones. */
export const RESIDENT_TRANSCRIPT_LIMIT = 8;

type ResidentTranscript = Pick<SessionMessages, 'messages' | 'lastTouchedAt' | 'inflightFetches'>;

export function selectEvictableSessions(
  entries: ReadonlyMap<string, ResidentTranscript>,
  protectedIds: ReadonlySet<string>,
  limit = RESIDENT_TRANSCRIPT_LIMIT,
): string[] {
  return [...entries]
    .filter(
      ([id, entry]) => entry.messages.length > 0 && !protectedIds.has(id) && entry.inflightFetches === 0,
    )
    .sort(([a, left], [b, right]) => right.lastTouchedAt - left.lastTouchedAt || (a < b ? -1 : 1))
    .slice(limit)
    .map(([id]) => id);
}
