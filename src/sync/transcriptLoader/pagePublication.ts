/** Writes a loaded page into a session's resident transcript. */
import { inLedgerOrder } from '@/utils/ledgerOrder';
import type { SyncMembers } from '../engine/syncMembers';
import { EMPTY_SUBMISSIONS } from '../store/emptyRecords';
import { storage } from '../store/storage';
import type { OlderEnd, SessionMessages } from '../store/types';
import { canonicalIdsOf, isStoredMessage } from '../transcript/items/timelineWindow';
import { isReadFurtherUp } from '../transcript/loadRules/liveSubscription';
import {
  lacksLoadedMessages,
  type PageKind,
  planPagePublication,
  viewportOnLoadOlder,
  viewportOnOpenSession,
} from '../transcript/loadRules/pagePlanning';
import { normalizePersistedSessionMessages } from '../transcript/records/replayPersistedRows';
import type { LivePlan } from '../transcript/reducer/reducerTypes';
import type { GatheredRecords } from './gatherRecords';
import { mergeMessagePagination } from './olderEnd';
import { residentTranscript } from './pagePlan';

export type TranscriptPage = GatheredRecords & {
  sessionId: string;
  kind: PageKind;
  /** How many rows are shown, from the newest on. The others come again with the next older page. */
  shownCount: number;
  shownEnd: OlderEnd;
  /** The resident transcript as it was when the page was requested. */
  residentAtRequestStart: SessionMessages;
  resetViewport: boolean;
  /** The user did not request the page: it may not replace older messages that they have gone back to. */
  isUnasked: boolean;
  /** The plan that was known when the page was requested. */
  planAtRequestStart: LivePlan | null;
  beforePublish?: () => void;
};

export type PublishedPage = {
  /** The cursor continues from here; null leaves it where it is. */
  revision: number | null;
  /** The page has replaced or continued the window, which now reaches the transcript's newest row. */
  isNewTail: boolean;
  /** The replaced window may have contained live rows that came after the machine had answered. */
  isOutrun: boolean;
};

export function publishTranscriptPage(
  { optimisticDelivery }: Pick<SyncMembers, 'optimisticDelivery'>,
  page: TranscriptPage,
): PublishedPage {
  const { sessionId, kind, rows, shownCount, window, resetViewport } = page;
  const store = storage.getState();
  const resident = residentTranscript(sessionId);
  const epochReset = isRewritten(page, resident);
  const shownIds = rows.slice(0, shownCount).map(({ id }) => id);
  const { adoptRevision, replaceResident } = planPagePublication({
    kind,
    resetViewport,
    epochReset,
    residentCanonicalIds: new Set(canonicalIdsOf(resident.messages)),
    pageRowIds: shownIds,
    residentIsPlaceholder: resident.isCachePlaceholder,
    residentHasNewer: resident.hasNewerMessages,
  });
  const revision = adoptRevision ? page.rev : null;

  const replayed = normalizePersistedSessionMessages(sessionId, rows, {
    fromHistory: kind !== 'tail' && !epochReset,
  });
  const cutIds = new Set(rows.slice(shownCount).map(({ id }) => id));
  const messages = replayed.filter(({ id }) => !cutIds.has(id));
  const isReadElsewhere =
    resident.hasNewerMessages || (isReadFurtherUp(sessionId) && !resident.isCachePlaceholder);
  if (page.isUnasked && replaceResident && isReadElsewhere && !epochReset) {
    store.updateMessagesPagination(sessionId, { hasNewerMessages: true });
    optimisticDelivery.onUpsert(sessionId, messages);
    return { revision, isNewTail: false, isOutrun: false };
  }

  page.beforePublish?.();
  const isNewer = kind === 'newer';
  if (resetViewport || epochReset || isNewer)
    store.updateMessagesPagination(sessionId, viewportOnOpenSession());
  else if (kind === 'older') store.updateMessagesPagination(sessionId, viewportOnLoadOlder());

  const joinsTail = (kind === 'tail' || isNewer) && !replaceResident;
  optimisticDelivery.onUpsert(sessionId, messages);
  store.upsertSessionMessages(sessionId, messages, {
    source: 'network',
    isFirstPage: replaceResident,
    pageBoundary: true,
    olderEnd: joinsTail ? mergeMessagePagination(resident, page.shownEnd, shownIds) : page.shownEnd,
    plan: page.plan,
    planAtRequestStart: page.planAtRequestStart,
  });
  const written = storage.getState();
  if (kind !== 'older' || epochReset) {
    // The page may have removed the bubbles of messages on their way.
    const submissions = written.sessionSubmissions.get(sessionId) ?? EMPTY_SUBMISSIONS;
    optimisticDelivery.projectSubmissions(sessionId, submissions);
  }
  store.updateMessagesPagination(sessionId, {
    isLoadingOlder: false,
    // An older page by offset joins the window even when messages behind it were rewound.
    ...((window || kind !== 'older') && { ledgerEpoch: page.ledgerEpoch ?? resident.ledgerEpoch }),
    // A window that may not grow at its end, since somebody reads at its start, has lost the page's newest rows.
    ...(isNewer && { hasNewerMessages: page.hasNewer || residentTranscript(sessionId).hasNewerMessages }),
    ...(kind === 'anchor' && { hasNewerMessages: page.hasNewer, windowDirection: 'older' }),
  });
  const isNewTail = (replaceResident || isNewer) && !residentTranscript(sessionId).hasNewerMessages;
  return { revision, isNewTail, isOutrun: isNewTail && mayLackLiveRows(page, resident) };
}

/** Whether the page is the newest one of another transcript than the resident window shows. */
function isRewritten(
  { kind, window, residentAtRequestStart, rows, olderEnd }: TranscriptPage,
  resident: SessionMessages,
): boolean {
  if (window?.epochReset) return true;
  if (kind !== 'tail') return false;
  if (resident.isRewritten) return true;
  // The newest window is requested without an expected epoch, so that the machine can't report that the resident one is
  // outdated.
  if (window) return resident.ledgerEpoch !== null && resident.ledgerEpoch !== window.ledgerEpoch;
  return lacksLoadedMessages(residentAtRequestStart, rows, olderEnd.hasOlderMessages);
}

/** A load that shares an earlier request may get an answer that is older than what was shown when it began. */
function mayLackLiveRows(
  { residentAtRequestStart, rows }: TranscriptPage,
  resident: SessionMessages,
): boolean {
  const newest = resident.messages.findLast(isStoredMessage);
  const isOlder = newest !== undefined && inLedgerOrder(newest, rows[0] ?? {}) > 0;
  return isOlder || resident.liveWriteCount !== residentAtRequestStart.liveWriteCount;
}
