/** The older end of a transcript's resident window: where the next older page begins, and what a new page makes of it. */
import type { SessionMessages } from '../store/types';
import { canonicalIdsOf } from '../transcript/items/timelineWindow';
import { nextOlderOffset } from '../transcript/loadRules/pagePlanning';

export type OlderEnd = Pick<SessionMessages, 'hasOlderMessages' | 'nextBeforeSeq' | 'deliveredRowCount'>;

/**
 * A window that follows the newest messages loses its oldest ones in the end. What the last page told of the older end
 * then leaves a gap: only the store's own count leads on from where the window was cut.
 */
export function isCutAtOlderEnd({
  canonicalIdTally,
  messages,
}: Pick<SessionMessages, 'canonicalIdTally' | 'messages'>): boolean {
  const [oldestSeen] = canonicalIdTally;
  return oldestSeen !== undefined && !messages.some(({ realID }) => realID === oldestSeen);
}

/** Without a sequence number the page is asked for by its offset, which every machine understands. */
export function olderPageStart(transcript: SessionMessages): { offset: number; beforeSeq: number | null } {
  return isCutAtOlderEnd(transcript)
    ? { offset: transcript.oldestSeq, beforeSeq: null }
    : { offset: nextOlderOffset(transcript), beforeSeq: transcript.nextBeforeSeq };
}

/** Of a window and the newest page that joins it, the one that reaches further back tells what is older. */
export function joinOlderEnds(
  resident: SessionMessages,
  page: OlderEnd,
  pageRowIds: ReadonlySet<string>,
): OlderEnd {
  const [oldest] = canonicalIdsOf(resident.messages);
  if (oldest === undefined || pageRowIds.has(oldest)) return page;
  const { hasOlderMessages, nextBeforeSeq } = resident;
  const deliveredRowCount = Math.max(resident.deliveredRowCount, page.deliveredRowCount);
  return { hasOlderMessages, nextBeforeSeq, deliveredRowCount };
}
