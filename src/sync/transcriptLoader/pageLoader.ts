/** Loads pages of transcripts into the store: the newest one, older ones, and one around a message. */
import { shallow } from 'zustand/shallow';
import { trackEvent } from '@/track/tracking';
import { errorText } from '@/utils/errorText';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { frontendLog } from '@/utils/tauri';
import type { SyncMembers } from '../engine/syncMembers';
import { machineIdForSession, requireMachineId } from '../ops/envelope';
import { machineHasCapability } from '../socket/daemonCapabilities';
import type { RpcParams } from '../socket/localHost';
import { storage } from '../store/storage';
import type { OlderEnd, SessionMessages } from '../store/types';
import { canonicalIdsOf } from '../transcript/items/timelineWindow';
import { selectVisibleBubblePage } from '../transcript/items/visibleBubblePage';
import { cancelMessageJump } from '../transcript/jumps/messageJump';
import { retryPageRace } from '../transcript/loadRules/pageRaceRetry';
import type { TimelinePageRequestToken } from '../transcript/loadRules/pageRequests';
import { sessionMessagesRequestKey } from '../transcript/loadRules/sessionMessagesRequestKey';
import { listWatermarkOf } from '../transcript/loadRules/transcriptFreshness';
import { OpenPageProjector } from '../transcript/records/openPageProjector';
import type { PersistedRow } from '../transcript/records/persistedRows';
import type { DisplayMessage, LivePlan } from '../transcript/reducer/reducerTypes';
import { TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE } from '../transcript/transcriptLimits';
import type { ArtifactRefresh } from './artifactRefresh';
import {
  type GatheredRecords,
  type Gathering,
  gatherTranscriptPage,
  gatherTranscriptWindow,
  PAGE_MAX_ROWS,
} from './gatherRecords';
import { messageLoadFailureEvent, relayErrorCode } from './messageLoadFailure';
import { olderEndAt, olderEndOf } from './olderEnd';
import { planTranscriptPage, residentTranscript, type TranscriptPagePlan } from './pagePlan';
import { publishTranscriptPage } from './pagePublication';
import type { PageRequestOrder } from './pageRequestOrder';
import { askForTranscript, type TranscriptAnswer, type TranscriptRow, withPlaces } from './transcriptAnswers';
import type { TranscriptCacheSync } from './transcriptCacheSync';

export type LoadSessionMessagesOptions = {
  /** Records in the first request, where the machine pages by offset. */
  limit?: number;
  /** Counted from the newest record. */
  offset?: number;
  /** Moves the window to the latest end. By default, this is done for a page that begins there. */
  resetViewport?: boolean;
  /** Records are gathered until they make this many rows of the screen. */
  visibleBubbleTarget?: number;
  /** The page request that the load serves. Without one, the load ends with the current request. */
  requestToken?: TimelinePageRequestToken;
  /** Loads a window around this message. */
  aroundMessageId?: string;
  /** The window around that message joins the resident one, of which it is the last message. */
  joinsWindow?: boolean;
  /** Written to if the machine doesn't support loads around a message. */
  anchorProbe?: { unsupported?: boolean };
  /** Called once, right before the page is written. */
  beforePublish?: () => void;
};

/** True when the page was published and the load still owns its session; false when it was superseded or dropped. */
export type LoadSessionMessages = (
  sessionId: string,
  options?: LoadSessionMessagesOptions,
) => Promise<boolean>;

type PageLoaderPorts = Pick<
  SyncMembers,
  | 'transcriptScopes'
  | 'transcriptCursor'
  | 'transcriptSyncRunner'
  | 'optimisticDelivery'
  | 'reloadSessionMessages'
> & {
  pageRequests: PageRequestOrder;
  transcriptCache: TranscriptCacheSync;
  artifacts: ArtifactRefresh;
  /** Sessions whose page is in the store already while it is dispatched to their window's state machine. */
  directPagePublished: Set<string>;
};

/** One load of a page, from its request to its end. */
type PageLoad = LoadSessionMessagesOptions & {
  sessionId: string;
  machineId: string;
  resetViewport: boolean;
  intent: TimelinePageRequestToken['intent'];
  planAtRequestStart: LivePlan | null;
  /** No newer request has taken the session over, and it still shows the same transcript. */
  owns(): boolean;
  ownsSession(): boolean;
};

const VISIBLE_PAGE = {
  limit: TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE,
  visibleBubbleTarget: TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE,
};

export class TranscriptPageLoader {
  private readonly requests = new InflightDedupe<TranscriptAnswer>();
  /** The load to which the store's `isLoadingOlder` belongs, for each session. */
  private readonly olderLoads = new Map<string, TimelinePageRequestToken>();

  constructor(private readonly sync: PageLoaderPorts) {}

  readonly loadSessionMessages: LoadSessionMessages = async (sessionId, options = {}) =>
    this.loadPage(this.begin(sessionId, options));

  /** Shows the newest page. Resolves to false if that failed, or if something else is shown by now. Never rejects. */
  async loadLatestMessages(sessionId: string, reason = 'jump-to-latest'): Promise<boolean> {
    frontendLog(`💬 page-load ${sessionId.slice(0, 8)} reason=latest:${reason}`);
    const { pageRequests } = this.sync;
    const store = storage.getState();
    const session = store.sessions.get(sessionId);
    const listWatermark = session && listWatermarkOf(session);
    const requestToken = pageRequests.beginLatest(sessionId);
    cancelMessageJump(sessionId);
    store.beginSessionMessagesFetch(sessionId);
    store.updateMessagesPagination(sessionId, { isLoadingOlder: false });
    try {
      const isPublished = await retryPageRace(() =>
        this.loadSessionMessages(sessionId, { ...VISIBLE_PAGE, requestToken }),
      );
      store.endSessionMessagesFetch(sessionId, { succeeded: isPublished, listWatermark });
      return isPublished;
    } catch (error) {
      frontendLog(`💬 loadLatestMessages failed for ${sessionId}: ${errorText(error)}`, 'warn');
      const relayError = this.reportFailure(sessionId, requestToken, error);
      store.endSessionMessagesFetch(sessionId, { succeeded: false, relayError });
      return false;
    } finally {
      pageRequests.finishLatest(sessionId, requestToken);
    }
  }

  /** Resolves to true if an older page was added. Never rejects. */
  async loadOlderMessages(
    sessionId: string,
    {
      beforePublish,
      onFailure,
    }: Pick<LoadSessionMessagesOptions, 'beforePublish'> & { onFailure?: (error: unknown) => void } = {},
  ): Promise<boolean> {
    const store = storage.getState();
    const { hasOlderMessages, isLoadingOlder, isCachePlaceholder } = residentTranscript(sessionId);
    // Messages from the device's cache are soon replaced, and may lack some that came since.
    const canGoOn = hasOlderMessages && !isLoadingOlder && !isCachePlaceholder;
    if (!canGoOn || !machineIdForSession(sessionId)) return false;
    const requestToken = this.sync.pageRequests.beginOlder(sessionId);
    if (!requestToken) return false;
    this.olderLoads.set(sessionId, requestToken);
    store.updateMessagesPagination(sessionId, { isLoadingOlder: true });
    try {
      return await this.loadSessionMessages(sessionId, {
        ...VISIBLE_PAGE,
        resetViewport: false,
        requestToken,
        beforePublish,
      });
    } catch (error) {
      frontendLog(`💬 loadOlderMessages failed for ${sessionId}: ${errorText(error)}`, 'warn');
      // The transcript's own status says whether the newest messages are missing.
      if (this.reportFailure(sessionId, requestToken, error)) onFailure?.(error);
      return false;
    } finally {
      // Whatever took the session over may have failed, and then nothing else would reset the flag.
      if (this.olderLoads.get(sessionId) === requestToken) {
        this.olderLoads.delete(sessionId);
        store.updateMessagesPagination(sessionId, { isLoadingOlder: false });
      }
    }
  }

  private begin(sessionId: string, options: LoadSessionMessagesOptions): PageLoad {
    const { pageRequests, transcriptScopes } = this.sync;
    const { requestToken, aroundMessageId, offset = 0, resetViewport = offset === 0 } = options;
    const machineId = requireMachineId(sessionId);
    const token = requestToken ?? pageRequests.currentToken(sessionId);
    const kind = aroundMessageId ? 'anchor' : requestToken ? 'explicit' : 'page';
    const scope = pageRequests.owns(sessionId, token)
      ? transcriptScopes.issue(storage.getState(), sessionId, kind)
      : null;
    return {
      ...options,
      sessionId,
      machineId,
      resetViewport,
      intent: token.intent,
      planAtRequestStart: residentTranscript(sessionId).reducerState.latestTodos ?? null,
      owns: () =>
        pageRequests.owns(sessionId, token) && transcriptScopes.owns(storage.getState(), sessionId, scope),
      ownsSession: () => transcriptScopes.ownsScope(storage.getState(), sessionId, scope),
    };
  }

  private async loadPage(load: PageLoad): Promise<boolean> {
    const { sessionId } = load;
    if (!load.owns()) return false;
    const plan = await planTranscriptPage(load);
    if (!load.owns()) return false;

    const projector = new OpenPageProjector();
    const gathering = this.gather(load, plan, projector);
    // Nothing waits for the artifacts, and the next load of the newest page requests them again.
    if (load.intent === 'latest') this.sync.artifacts.refresh(sessionId).catch(() => {});
    const gathered = await gathering;
    if (gathered === 'rewritten') {
      storage.getState().updateMessagesPagination(sessionId, { isRewritten: true });
      return this.loadPage({ ...load, intent: 'latest' });
    }
    if (gathered === 'outrun') {
      const limit = 4 * (load.limit ?? VISIBLE_PAGE.limit);
      // A single request can't be outrun, so this ends the retries.
      const visibleBubbleTarget = limit > PAGE_MAX_ROWS ? undefined : load.visibleBubbleTarget;
      return this.loadPage({ ...load, limit, visibleBubbleTarget });
    }
    if (gathered === 'no-anchors' && load.anchorProbe) load.anchorProbe.unsupported = true;
    if (typeof gathered === 'string') return false;
    const endsElsewhere = !shallow(
      olderEndOf(plan.residentAtRequestStart),
      olderEndOf(residentTranscript(sessionId)),
    );
    // Between the window and this page, messages would be missing.
    if (plan.kind === 'older' && endsElsewhere && !gathered.window?.epochReset) return false;
    if (plan.kind === 'newer' && !continuesWindow(gathered, residentTranscript(sessionId))) return false;
    this.publish(load, plan, gathered, projector);
    return load.owns();
  }

  private gather(load: PageLoad, plan: TranscriptPagePlan, projector: OpenPageProjector): Promise<Gathering> {
    const { machineId } = load;
    const ask = (params: RpcParams) =>
      this.requests.run(sessionMessagesRequestKey(machineId, params), () =>
        askForTranscript(machineId, params),
      );
    const request = { ...load, ...plan, ask, projector };
    return plan.protocol === 'window'
      ? gatherTranscriptWindow(request)
      : gatherTranscriptPage({ limit: VISIBLE_PAGE.limit, ...request });
  }

  private publish(
    load: PageLoad,
    { kind, protocol, beforeSeq, resident, residentAtRequestStart }: TranscriptPagePlan,
    gathered: GatheredRecords,
    projector: OpenPageProjector,
  ): void {
    const { sessionId, machineId, visibleBubbleTarget, requestToken, resetViewport } = load;
    const { rows, window } = gathered;
    const isCut = protocol === 'page' && visibleBubbleTarget !== undefined;
    const shownCount = isCut ? countShownRows(rows, projector, visibleBubbleTarget, resident) : rows.length;
    const { revision, isNewTail, isOutrun } = publishTranscriptPage(this.sync, {
      ...load,
      ...gathered,
      kind,
      residentAtRequestStart,
      // The machine may not have reported its capabilities yet, but a plan that it sent counts in any case.
      plan: machineHasCapability(machineId, 'session-plan-snapshot-v1')
        ? gathered.plan
        : (gathered.plan ?? undefined),
      shownCount,
      shownEnd: olderEndOfShown(gathered, shownCount),
      isUnasked: !requestToken && !resetViewport,
    });
    if (!load.owns()) return;
    if (isNewTail) this.sync.transcriptCursor.windowReplaced(sessionId, gathered.rev);
    else this.sync.transcriptCursor.pageLoaded(sessionId, revision);
    if (isOutrun) this.sync.reloadSessionMessages(sessionId);
    if (window) this.dispatchPage(sessionId, rows, window, beforeSeq, revision);
    storage.getState().setSessionMessagesStatus(sessionId, { relayError: null });
    if (kind !== 'tail') return;
    this.sync.transcriptCache.persistWhenIdle(sessionId, rows, {
      offset: 0,
      hasOlderMessages: residentTranscript(sessionId).hasOlderMessages,
      ownsCommit: load.ownsSession,
    });
  }

  /**
   * Dispatches the page to the window's state machine. It is in the store already, so what the state machine publishes
   * at once is ignored; what it fetches afterwards isn't.
   */
  private dispatchPage(
    sessionId: string,
    rows: readonly TranscriptRow[],
    window: NonNullable<GatheredRecords['window']>,
    beforeSeq: number | null,
    revision: number | null,
  ): void {
    const { transcriptSyncRunner, directPagePublished } = this.sync;
    const entries = withPlaces(rows.toReversed());
    directPagePublished.add(sessionId);
    void transcriptSyncRunner.dispatch(sessionId, {
      kind: 'page-response',
      generation: transcriptSyncRunner.state(sessionId).generation,
      ...window,
      entries,
      beforeSeq,
      headSeq: revision ?? entries.at(-1)?.seq ?? 0,
      isOpen: beforeSeq === null,
    });
    directPagePublished.delete(sessionId);
  }

  /** Returns the failure's code for the screen, unless something else is shown by now. */
  private reportFailure(sessionId: string, token: TimelinePageRequestToken, error: unknown): string | null {
    const owned = this.sync.pageRequests.owns(sessionId, token);
    const { socketStatus } = storage.getState();
    trackEvent(messageLoadFailureEvent(error, token.intent, socketStatus, owned));
    return owned ? relayErrorCode(error) : null;
  }
}

function continuesWindow({ rows, ledgerEpoch }: GatheredRecords, resident: SessionMessages): boolean {
  const isRewritten = ledgerEpoch !== null && ledgerEpoch !== (resident.ledgerEpoch ?? ledgerEpoch);
  return !isRewritten && rows.some(({ id }) => id === resident.newestRowId);
}

function olderEndOfShown({ rows, offsets, olderEnd }: GatheredRecords, shownCount: number): OlderEnd {
  const oldest = shownCount < rows.length ? rows[shownCount - 1] : undefined;
  return oldest ? olderEndAt(oldest, offsets.get(oldest.id) ?? 0, true) : olderEnd;
}

/** The newest rows that make the wanted number of bubbles. */
function countShownRows(
  rows: readonly PersistedRow[],
  projector: OpenPageProjector,
  target: number,
  resident: readonly DisplayMessage[],
): number {
  const { display } = projector.final(rows);
  const shown = selectVisibleBubblePage(display, target, resident);
  if (shown.length === display.length) return rows.length;
  const shownIds = new Set(canonicalIdsOf(shown));
  return rows.findLastIndex(({ id }) => shownIds.has(id)) + 1;
}
