/** Writes a loaded page into a session's resident transcript. */
import type { SyncMembers } from '../engine/syncMembers';
import { EMPTY_SUBMISSIONS } from '../store/emptyRecords';
import { storage } from '../store/storage';
import { canonicalIdsOf } from '../transcript/items/timelineWindow';
import {
  type PageKind,
  planPagePublication,
  viewportOnLoadOlder,
  viewportOnOpenSession,
} from '../transcript/loadRules/pagePlanning';
import { residentNewestAt } from '../transcript/loadRules/transcriptFreshness';
import { normalizePersistedSessionMessages } from '../transcript/records/replayPersistedRows';
import type { LivePlan } from '../transcript/reducer/reducerTypes';
import type { GatheredRecords } from './gatherRecords';
import { isCutAtOlderEnd, joinOlderEnds } from './olderEnd';
import { residentTranscript } from './pagePlan';

export type TranscriptPage = GatheredRecords & {
  sessionId: string;
  kind: PageKind;
  /** The rows that are shown, from the newest on. The others come again with the next older page. */
  shownCount: number;
  resetViewport: boolean;
  /** Nobody asked to see the page: it may not take the place of older messages that the user has gone back to. */
  isUnasked: boolean;
  /** The plan that was known when the page was asked for. */
  planAtRequestStart: LivePlan | null;
  beforePublish?: () => void;
};

export type PublishedPage = {
  /** The cursor goes on from here; null leaves it where it is. */
  revision: number | null;
  /** The page took the place of live messages that came after its machine had answered. */
  isOutrun: boolean;
};

export function publishTranscriptPage(
  { applySessions, optimisticDelivery }: Pick<SyncMembers, 'applySessions' | 'optimisticDelivery'>,
  page: TranscriptPage,
): PublishedPage {
  const { sessionId, kind, rows, shownCount, window, resetViewport } = page;
  const store = storage.getState();
  const resident = residentTranscript(sessionId);
  // Nothing is expected of the newest window, so that its machine can't tell that the resident one is outdated.
  const isOtherEpoch = resident.ledgerEpoch !== null && resident.ledgerEpoch !== window?.ledgerEpoch;
  const epochReset = window !== null && (window.epochReset || (kind === 'tail' && isOtherEpoch));
  const { adoptRevision, replaceResident } = planPagePublication({
    kind,
    resetViewport,
    epochReset,
    residentCanonicalIds: new Set(canonicalIdsOf(resident.messages)),
    pageRowIds: rows.map(({ id }) => id),
    residentIsPlaceholder: resident.isCachePlaceholder,
  });
  const revision = adoptRevision ? page.rev : null;

  const replayed = normalizePersistedSessionMessages(sessionId, rows, applySessions, {
    fromHistory: kind !== 'tail' && !epochReset,
  });
  const cutIds = new Set(rows.slice(shownCount).map(({ id }) => id));
  const messages = replayed.filter(({ id }) => !cutIds.has(id));
  if (page.isUnasked && replaceResident && resident.hasNewerMessages && !epochReset) {
    optimisticDelivery.onUpsert(sessionId, messages);
    return { revision, isOutrun: false };
  }

  page.beforePublish?.();
  if (resetViewport || epochReset) store.updateMessagesPagination(sessionId, viewportOnOpenSession());
  else if (kind === 'older') store.updateMessagesPagination(sessionId, viewportOnLoadOlder());

  const pageEnd = {
    hasOlderMessages: page.hasMore || cutIds.size > 0,
    nextBeforeSeq: window?.nextBeforeSeq ?? null,
    deliveredRowCount: page.offset + shownCount,
  };
  const olderEnd =
    kind === 'tail' && !replaceResident
      ? joinOlderEnds(resident, pageEnd, new Set(rows.map(({ id }) => id)))
      : pageEnd;

  optimisticDelivery.onUpsert(sessionId, messages);
  store.upsertSessionMessages(sessionId, messages, {
    source: 'network',
    isFirstPage: replaceResident,
    pageBoundary: true,
    plan: page.plan,
    planAtRequestStart: page.planAtRequestStart,
  });
  const written = storage.getState();
  if (kind !== 'older' || epochReset) {
    // The page may have taken the bubbles of messages on their way.
    const submissions = written.sessionSubmissions.get(sessionId) ?? EMPTY_SUBMISSIONS;
    optimisticDelivery.projectSubmissions(sessionId, submissions);
  }
  const transcript = written.sessionMessages.get(sessionId);
  store.updateMessagesPagination(sessionId, {
    ...olderEnd,
    hasOlderMessages: olderEnd.hasOlderMessages || (transcript !== undefined && isCutAtOlderEnd(transcript)),
    isLoadingOlder: false,
    ...(window && { ledgerEpoch: window.ledgerEpoch }),
    ...(kind === 'anchor' && { hasNewerMessages: page.hasNewer, windowDirection: 'older' }),
  });
  const newestAt = rows[0]?.createdAt ?? 0;
  return {
    revision,
    isOutrun: kind === 'tail' && replaceResident && residentNewestAt(resident.messages) > newestAt,
  };
}
