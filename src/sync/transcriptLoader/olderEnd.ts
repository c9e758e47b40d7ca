/** The older end of a transcript's resident window: where the next older page begins, and what a new page makes of it. */
import type { OlderEnd, SessionMessages } from '../store/types';
import { canonicalIdsOf } from '../transcript/items/timelineWindow';
import type { RowMark } from './transcriptAnswers';

export function olderEndOf(transcript: SessionMessages): OlderEnd {
  const { hasOlderMessages, oldestRowId, nextBeforeSeq, deliveredRowCount } = transcript;
  return { hasOlderMessages, oldestRowId, nextBeforeSeq, deliveredRowCount };
}

/** The end of a page whose oldest row is this one. Its offset counts the rows that are newer. */
export function olderEndAt({ id, seq }: RowMark, offset: number, hasOlderMessages: boolean): OlderEnd {
  return {
    hasOlderMessages,
    oldestRowId: id,
    nextBeforeSeq: hasOlderMessages ? (seq ?? null) : null,
    deliveredRowCount: offset + 1,
  };
}

/** The older end after the newest page has joined a window: that of whichever reaches further back. */
export function mergeMessagePagination(
  resident: SessionMessages,
  page: OlderEnd,
  pageRowIds: readonly string[],
): OlderEnd {
  const [oldest] = canonicalIdsOf(resident.messages);
  if (oldest === undefined || pageRowIds.includes(oldest)) return page;
  return olderEndOf(resident);
}
