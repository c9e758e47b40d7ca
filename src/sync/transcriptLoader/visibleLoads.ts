/**
 * Brings the transcripts on screen up to date. Many events request that, but each session has at most one running load,
 * and one more for what that load can't have seen.
 */
import { trackEvent } from '@/track/tracking';
import { errorText } from '@/utils/errorText';
import { frontendLog } from '@/utils/tauri';
import { peekCache } from '../cache/messageCache';
import type { InvalidateSync } from '../engine/invalidateSync';
import type { SyncMembers, VisibleLoadOptions } from '../engine/syncMembers';
import { machineIdForSession } from '../ops/envelope';
import { storage } from '../store/storage';
import type { SessionMessages } from '../store/types';
import { peekMessageJump } from '../transcript/jumps/messageJump';
import { hasLiveSubscriber, isReadFurtherUp } from '../transcript/loadRules/liveSubscription';
import { viewportOnOpenSession } from '../transcript/loadRules/pagePlanning';
import { retryPageRace } from '../transcript/loadRules/pageRaceRetry';
import type { TranscriptScope } from '../transcript/loadRules/requestScopes';
import {
  canReuseResidentTailOnOpen,
  canSkipOpenFetch,
  type FetchOutcome,
  isFresh,
  type ListWatermark,
  listIsAheadOf,
  listWatermarkOf,
  residentNewestAt,
} from '../transcript/loadRules/transcriptFreshness';
import {
  requestVisibleLoad,
  settleVisibleLoad,
  type VisibleLoadInflight,
} from '../transcript/loadRules/visibleLoadGate';
import { TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE } from '../transcript/transcriptLimits';
import { cursorCanContinue } from '../transcript/windowSync/transcriptCursor';
import type { AnchoredLoads } from './anchoredLoads';
import { messageLoadFailureEvent, relayErrorCode } from './messageLoadFailure';
import { supportsTranscriptCursor } from './openRoute';
import type { LoadSessionMessages } from './pageLoader';
import type { TranscriptCacheSync } from './transcriptCacheSync';

/**
 * Fifteen seconds in milliseconds, handed to isFresh. Only requests without force that find a
 * resident transcript ask for it.
 */
const FRESH_FOR_MS = 15_000;

/** Reads the machines' session lists again. */
export type SessionListLoop = { sessionsSync: Pick<InvalidateSync, 'invalidate' | 'invalidateAndAwait'> };

type VisibleLoadPorts = Pick<SyncMembers, 'transcriptScopes' | 'transcriptCursor'> &
  SessionListLoop & {
    loadSessionMessages: LoadSessionMessages;
    transcriptCache: TranscriptCacheSync;
    /** Defers loads while the user is being taken to an older message. */
    anchors: Pick<AnchoredLoads, 'anchorJumps' | 'openAtAnchor' | 'scheduleAnchorHoldExpiry'>;
  };

/**
 * One attempt to load a session's page. It stays in the running map until it ends, so that later
 * requests can join it or queue a follow-up on it.
 */
type VisibleLoad = {
  sessionId: string;
  machineId: string;
  /** Identifies the session's transcript when the load began. */
  scope: TranscriptScope | null;
  /**
   * Replaced each time a request queues a follow-up, so that followUp settles what was asked for
   * last.
   */
  inflight: VisibleLoadInflight;
  options: VisibleLoadOptions;
  /**
   * What loadSessionMessages returned. It stays false while the page is pending or after it
   * failed, and then the cache may still paint.
   */
  isPublished: boolean;
  /**
   * Has no way to reject, and resolves only after the load has left the running map.
   */
  done: Promise<void>;
  /** The load that makes up for what this one can't have seen. */
  followUp: Promise<void> | null;
};

export class VisibleLoads {
  /**
   * Keyed by session id. An entry may outlive its claim to the transcript, for instance when the
   * scope changes during the load, so check ownsTranscript before joining one.
   */
  private readonly running = new Map<string, VisibleLoad>();
  /**
   * Sessions whose deferEmptyCatchUp is waiting for the session lists. Further calls for them
   * return at once.
   */
  private readonly deferredCatchUps = new Set<string>();

  constructor(private readonly sync: VisibleLoadPorts) {}

  /** Resolves when the load that serves the request has ended. Never rejects. */
  async loadVisibleSessionMessages(sessionId: string, options: VisibleLoadOptions = {}): Promise<void> {
    // The checks below run from the cheapest answer to the dearest: an anchor jump defers the
    // request, the cursor continues, the resident window suffices, a running load is shared, and
    // only then is a page requested.
    const { preserveViewport = false, force = false, page = false, reason = 'open' } = options;
    const { transcriptScopes, transcriptCursor, anchors } = this.sync;
    const state = storage.getState();
    const session = state.sessions.get(sessionId);
    if (!session) {
      state.setSessionMessagesStatus(sessionId, {
        isLoaded: true,
        isSyncing: false,
        relayError: 'session_not_found',
      });
      return;
    }
    const line = `💬 page-load ${sessionId.slice(0, 8)} reason=${reason}`;
    // This comes before the cursor and the page, since either could change the transcript while
    // the user is being taken to an older message.
    if (anchors.anchorJumps.active(sessionId)) {
      anchors.anchorJumps.defer(sessionId);
      anchors.scheduleAnchorHoldExpiry(sessionId);
      frontendLog(`${line} deferred=anchor`);
      return;
    }

    // A request for a page skips the cursor. With preserveViewport the window is tested in
    // reconcile mode, otherwise as for opening.
    const canContinue =
      !page && this.residentTailContinuable(sessionId, preserveViewport ? 'reconcile' : 'open');
    // When the cursor takes the request on, this method resolves without waiting for what the
    // cursor pulls. When it declines, the page route below still applies.
    if (canContinue && transcriptCursor.catchUp(sessionId)) {
      if (!preserveViewport) state.updateMessagesPagination(sessionId, viewportOnOpenSession());
      return;
    }
    const resident = state.sessionMessages.get(sessionId);
    const watermark = listWatermarkOf(session);
    // Without force, a resident window that is up to date ends the request, even one with page
    // set. A session without a resident transcript goes on to load.
    if (!force && resident && isUpToDate(resident, watermark)) return;
    const machineId = machineIdForSession(sessionId);
    if (!machineId) {
      frontendLog(
        `💬 loadVisibleSessionMessages: session ${sessionId} has no machineId; cannot fetch messages`,
        'debug',
      );
      return;
    }

    // A load whose scope no longer owns the transcript counts as absent. The new load then takes
    // its place in the map while the old one runs out.
    const latest = this.running.get(sessionId);
    const running = latest && this.ownsTranscript(latest) ? latest : null;
    // Whatever the running load can't have seen, the cursor pulls next.
    if (running && page) return running.done;
    // Compares the list's present watermark and the options with what the running load began with.
    // The answer is to join it, to queue a follow-up, or to start afresh.
    const { action, inflight } = requestVisibleLoad(running?.inflight, watermark, options);
    if (running && action === 'join') return running.done;
    if (running && action === 'queue-follow-up') {
      frontendLog(
        `💬 loadVisibleSessionMessages: ${sessionId} in flight with stale sample; follow-up queued`,
        'debug',
      );
      running.inflight = inflight;
      // However many requests arrive during a load, they share one follow-up. For example, three
      // stale requests set inflight three times but create a single promise, which reads inflight
      // only once the load is done.
      running.followUp ??= running.done.then(() => this.followUp(running));
      return running.followUp;
    }

    const position = transcriptCursor.state(sessionId).cursor ?? 'none';
    frontendLog(`${line} force=${force} page=${page} cursor=${position}`);
    // The scope is captured before anything is awaited, so that later results can be checked
    // against the transcript they were requested for.
    return this.start({
      sessionId,
      machineId,
      scope: transcriptScopes.captureScope(state, sessionId),
      inflight,
      options,
    });
  }

  /** Whether the cursor can bring the resident window up to date, so that no page is needed. */
  residentTailContinuable(sessionId: string, mode: 'open' | 'reconcile' = 'reconcile'): boolean {
    // Sessions without cursor support need a page, whatever the resident window holds.
    if (!supportsTranscriptCursor(sessionId)) return false;
    const transcript = storage.getState().sessionMessages.get(sessionId);
    return cursorCanContinue(transcript, this.sync.transcriptCursor.state(sessionId).cursor, mode);
  }

  /** Called when a screen shows the session. */
  showSession(sessionId: string): void {
    // With a pending jump, the messages around its target are opened instead of the usual load,
    // and the cursor isn't notified from here.
    const jump = peekMessageJump(sessionId);
    if (jump) void this.sync.anchors.openAtAnchor(sessionId, jump.messageId);
    else this.openSession(sessionId, 'open');
  }

  /** Called when somebody begins to follow the session's transcript. */
  followSession(sessionId: string): void {
    // With a pending jump only the cursor is notified, because showSession already opens the
    // transcript at the target. Otherwise a reader further up keeps the viewport.
    if (peekMessageJump(sessionId)) this.sync.transcriptCursor.visibility(sessionId);
    else this.openSession(sessionId, 'live-subscriber-opened', isReadFurtherUp(sessionId));
  }

  /** The load comes first, so that a cursor without a position waits for its page instead of requesting another. */
  private openSession(sessionId: string, reason: string, preserveViewport = false): void {
    void this.loadVisibleSessionMessages(sessionId, { reason, preserveViewport });
    this.sync.transcriptCursor.visibility(sessionId);
  }

  /** The transcript had no messages when it was loaded, and only the session's list row will show when it has some. */
  emptyTranscriptAwaitsList(sessionId: string): boolean {
    const transcript = storage.getState().sessionMessages.get(sessionId);
    return (
      transcript?.isLoaded === true &&
      !transcript.relayError &&
      transcript.messages.length === 0 &&
      transcript.networkLoadListWatermark !== null &&
      supportsTranscriptCursor(sessionId) &&
      this.sync.transcriptCursor.state(sessionId).cursor === null
    );
  }

  /**
   * Waits for fresh session lists before loading a transcript that had no messages, so that an
   * empty session doesn't request the same empty page again and again.
   */
  async deferEmptyCatchUp(sessionId: string): Promise<void> {
    if (this.deferredCatchUps.has(sessionId)) return;
    this.deferredCatchUps.add(sessionId);
    const { transcriptScopes, sessionsSync } = this.sync;
    // Taken before the wait. If the epoch has changed afterwards, the request belongs to a state
    // that is gone and is dropped.
    const epoch = transcriptScopes.captureEpoch();
    await sessionsSync.invalidateAndAwait();
    this.deferredCatchUps.delete(sessionId);
    // Read after the wait, since the session, its transcript and its subscribers may have changed
    // meanwhile.
    const { sessions, sessionMessages } = storage.getState();
    const session = sessions.get(sessionId);
    if (!session || !transcriptScopes.ownsEpoch(epoch) || !hasLiveSubscriber(sessionId)) return;
    const transcript = sessionMessages.get(sessionId);
    // Messages that arrived during the wait count as news by themselves. A transcript that is
    // still empty needs a list row ahead of the watermark of its last load.
    const hasNews =
      !isEmpty(transcript) || listIsAheadOf(listWatermarkOf(session), transcript?.networkLoadListWatermark);
    // Force is needed to get past the check for an up-to-date resident window.
    if (hasNews) await this.loadVisibleSessionMessages(sessionId, { force: true, reason: 'empty-catch-up' });
  }

  /**
   * Registers the load before running it. The first part of run is synchronous and changes the
   * store, so a request set off by that already finds the load and doesn't start a second one.
   */
  private start(begun: Omit<VisibleLoad, 'isPublished' | 'done' | 'followUp'>): Promise<void> {
    let end = () => {};
    const done = new Promise<void>((resolve) => {
      end = resolve;
    });
    const load: VisibleLoad = { ...begun, isPublished: false, done, followUp: null };
    const { sessionId } = load;
    this.running.set(sessionId, load);
    void this.run(load).finally(() => {
      // Another load may have replaced this one after a change of scope, and its entry must stay.
      // The entry goes before end is called, because the follow-up would otherwise find the
      // finished load and wait on it instead of starting its own.
      if (this.running.get(sessionId) === load) this.running.delete(sessionId);
      end();
    });
    return done;
  }

  /**
   * Fetches the page and paints from the cache side by side. Failures of the page are recorded and
   * logged here, not thrown, so callers learn of them from the store.
   */
  private async run(load: VisibleLoad): Promise<void> {
    const { sessionId, options } = load;
    const store = storage.getState();
    // Silent loads leave the fetch status alone at both ends, so a begin is matched by an end.
    const end = (outcome: FetchOutcome) => {
      if (!options.silent) store.endSessionMessagesFetch(sessionId, outcome);
    };
    if (!options.silent) store.beginSessionMessagesFetch(sessionId);
    // Started but not yet awaited, so that the cache can be read while the machine answers.
    const page = retryPageRace(() =>
      this.sync.loadSessionMessages(sessionId, {
        limit: TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE,
        visibleBubbleTarget: TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE,
        resetViewport: !options.preserveViewport,
      }),
    );
    // The device mostly answers sooner than the machine.
    if (isEmpty(store.sessionMessages.get(sessionId))) void this.paintFromCache(load);
    try {
      load.isPublished = await page;
      // Ownership is checked after the await: a page that arrives for a transcript replaced
      // meanwhile doesn't count as a success.
      const succeeded = load.isPublished && this.ownsTranscript(load);
      end({ succeeded, listWatermark: load.inflight.watermark });
    } catch (error) {
      // An error of a load that lost its transcript isn't shown on the one that took its place,
      // but it is still logged and tracked.
      const owned = this.ownsTranscript(load);
      end({ succeeded: false, relayError: owned ? relayErrorCode(error) : null });
      frontendLog(`💬 loadSessionMessages failed for ${sessionId}: ${errorText(error)}`, 'warn');
      trackEvent(messageLoadFailureEvent(error, 'open', storage.getState().socketStatus, owned));
    }
  }

  private async paintFromCache(load: VisibleLoad): Promise<void> {
    const { sessionId, machineId } = load;
    const { transcriptCache } = this.sync;
    try {
      const entry = await peekCache(sessionId, machineId);
      if (!entry) return;
      // All three conditions may have changed while the cache was read. Without them, older cached
      // messages could cover the page that has just arrived, or land in another transcript.
      const isWanted =
        !load.isPublished &&
        this.ownsTranscript(load) &&
        isEmpty(storage.getState().sessionMessages.get(sessionId));
      if (isWanted && entry.messages.length > 0) transcriptCache.applyCachedSessionMessages(sessionId, entry);
      // An entry that was found is touched even when it wasn't painted.
      transcriptCache.touchCacheWhenIdle(sessionId, machineId);
    } catch (error) {
      frontendLog(`💬 loadMessageCache failed for ${sessionId}: ${errorText(error)}`, 'warn');
    }
  }

  /**
   * Runs once the load has ended. It goes through loadVisibleSessionMessages again, which reads
   * the current watermark and may find that the cursor suffices.
   */
  private async followUp(load: VisibleLoad): Promise<void> {
    const wish = settleVisibleLoad(load.inflight);
    if (!wish || !this.ownsTranscript(load)) return;
    await this.loadVisibleSessionMessages(load.sessionId, { ...wish, reason: 'follow-up' });
  }

  /**
   * Asks the current state, not a snapshot, so the answer can differ before and after an await.
   */
  private ownsTranscript({ sessionId, scope }: VisibleLoad): boolean {
    return this.sync.transcriptScopes.ownsScope(storage.getState(), sessionId, scope);
  }
}

/**
 * A transcript that isn't resident counts as empty too.
 */
function isEmpty(transcript: SessionMessages | undefined): boolean {
  return !transcript?.messages.length;
}

/**
 * Weighs the age of the resident window, its newest message and the watermark of its last load
 * against the list's present watermark.
 */
function isUpToDate(resident: SessionMessages, list: ListWatermark): boolean {
  const fresh = isFresh(resident, FRESH_FOR_MS);
  return canSkipOpenFetch({
    canReuseResidentTail: canReuseResidentTailOnOpen({ ...resident, fresh }),
    list,
    loadedAt: resident.networkLoadListWatermark,
    residentNewestAt: residentNewestAt(resident.messages),
  });
}
