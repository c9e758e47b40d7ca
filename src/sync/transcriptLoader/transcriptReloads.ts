/** Keeps resident transcripts current and few: reloads, refreshes after a reconnection, and evictions. */
import { type Clock, systemClock } from '@/utils/clock';
import { isJsonObject } from '@/utils/json';
import { frontendLog } from '@/utils/tauri';
import { whenIdle } from '@/utils/whenIdle';
import type { SyncMembers } from '../engine/syncMembers';
import { storage } from '../store/storage';
import { classifySessionDirtyHint } from '../transcript/loadRules/dirtyHints';
import {
  currentLiveSubscriberSessionIds,
  currentPinnedTranscriptSessionIds,
  hasLiveSubscriber,
} from '../transcript/loadRules/liveSubscription';
import { canonicalReloadDelay } from '../transcript/loadRules/transcriptFreshness';
import { supportsTranscriptViewSyncV2 } from './openRoute';
import type { SessionListLoop, VisibleLoads } from './visibleLoads';

const RELOAD_DELAY_MS = 750;
const RELOAD_SPACING_MS = 2000;

type ReloadPorts = Pick<SyncMembers, 'transcriptScopes' | 'transcriptCursor' | 'transcriptSyncRunner'> &
  SessionListLoop & {
    visibleLoads: Pick<
      VisibleLoads,
      'loadVisibleSessionMessages' | 'emptyTranscriptAwaitsList' | 'deferEmptyCatchUp'
    >;
  };

/** The reloads of one session. */
type Reloads = {
  /** Cancels the scheduled reload. */
  cancel: (() => void) | null;
  isRunning: boolean;
  /** Another reload was requested, for a change that the running one may have missed. */
  isWantedAgain: boolean;
  startedAt: number | null;
};

export class TranscriptReloads {
  private readonly reloads = new Map<string, Reloads>();
  private lastVisibleSessionId: string | null = null;

  constructor(
    private readonly sync: ReloadPorts,
    private readonly clock: Clock = systemClock,
  ) {}

  /** Requests a reload. Many requests in a row cause one, and reloads are spaced out. */
  reloadSessionMessages(sessionId: string): void {
    const { transcriptScopes, transcriptCursor } = this.sync;
    const state = storage.getState();
    const transcript = state.sessionMessages.get(sessionId);
    if (!transcript?.isLoaded && !transcript?.messages.length) return;
    if (transcriptCursor.catchUp(sessionId)) return;

    const reloads = this.reloadsOf(sessionId);
    reloads.cancel?.();
    const delayMs = canonicalReloadDelay(
      reloads.startedAt,
      this.clock.now(),
      RELOAD_DELAY_MS,
      RELOAD_SPACING_MS,
    );
    const scope = transcriptScopes.captureScope(state, sessionId);
    reloads.cancel = this.clock.after(delayMs, () => {
      reloads.cancel = null;
      if (!transcriptScopes.ownsScope(storage.getState(), sessionId, scope)) return;
      void this.flushReloadSessionMessages(sessionId);
    });
  }

  async flushReloadSessionMessages(sessionId: string): Promise<void> {
    const reloads = this.reloadsOf(sessionId);
    reloads.cancel?.();
    reloads.cancel = null;
    if (reloads.isRunning) {
      reloads.isWantedAgain = true;
      return;
    }
    const epoch = this.sync.transcriptScopes.captureEpoch();
    reloads.isRunning = true;
    reloads.startedAt = this.clock.now();
    await this.sync.visibleLoads.loadVisibleSessionMessages(sessionId, {
      force: true,
      silent: true,
      preserveViewport: true,
      reason: 'canonical-reload',
    });
    reloads.isRunning = false;
    const { isWantedAgain } = reloads;
    reloads.isWantedAgain = false;
    if (isWantedAgain && this.sync.transcriptScopes.ownsEpoch(epoch)) this.reloadSessionMessages(sessionId);
  }

  /** Called for a notification that arrives while the app is in the foreground. */
  onForegroundPushReceived(data: unknown): void {
    const sessionId = isJsonObject(data) ? data.sessionId : undefined;
    if (typeof sessionId === 'string' && hasLiveSubscriber(sessionId)) this.reloadSessionMessages(sessionId);
  }

  onSessionDirtyHint(sessionId: string, hint: unknown): void {
    const { transcriptSyncRunner, transcriptCursor, sessionsSync } = this.sync;
    const { transcriptRev, refreshPresence } = classifySessionDirtyHint(hint);
    if (transcriptRev !== null) {
      if (this.hasPaintedWindow(sessionId)) {
        void transcriptSyncRunner.dispatch(sessionId, { kind: 'dirty-hint', headSeq: transcriptRev });
      } else {
        transcriptCursor.hint(sessionId, transcriptRev);
      }
    }
    if (refreshPresence) sessionsSync.invalidate();
  }

  refreshOpenSessionMessages(
    reason: 'machine-return' | 'app-active',
    open: readonly string[] = currentLiveSubscriberSessionIds(),
  ): void {
    if (open.length === 0) return;
    frontendLog(`💬 refreshOpenSessionMessages (${reason}): ${open.length} session(s)`, 'debug');
    const { transcriptSyncRunner, transcriptCursor, visibleLoads } = this.sync;
    for (const sessionId of open) {
      if (visibleLoads.emptyTranscriptAwaitsList(sessionId)) {
        void visibleLoads.deferEmptyCatchUp(sessionId);
      } else if (this.hasPaintedWindow(sessionId)) {
        void transcriptSyncRunner.dispatch(sessionId, { kind: 'reconnect-or-foreground' });
      } else if (!transcriptCursor.catchUp(sessionId)) {
        const wish = { force: true, preserveViewport: true, reason: `refresh-open:${reason}` };
        void visibleLoads.loadVisibleSessionMessages(sessionId, wish);
      }
    }
  }

  /** Shows the transcript of a parent thread, without following it as it grows. */
  loadPinnedHistorySegment(sessionId: string): void {
    if (supportsTranscriptViewSyncV2(sessionId)) {
      void this.sync.transcriptSyncRunner.dispatch(sessionId, { kind: 'open-viewport' }, 'sealed');
    }
    const transcript = storage.getState().sessionMessages.get(sessionId);
    if (transcript && (transcript.isLoaded || transcript.isSyncing || transcript.messages.length > 0)) return;
    void this.sync.visibleLoads.loadVisibleSessionMessages(sessionId, {
      preserveViewport: true,
      reason: 'pinned-history-segment',
    });
  }

  noteVisible(sessionId: string): void {
    this.lastVisibleSessionId = sessionId;
    whenIdle(() => this.evictIdleTranscripts(), { key: 'resident-transcript-eviction' });
  }

  evictIdleTranscripts(): void {
    const { transcriptScopes, transcriptCursor, transcriptSyncRunner } = this.sync;
    const inUse = [...currentLiveSubscriberSessionIds(), ...currentPinnedTranscriptSessionIds()];
    if (this.lastVisibleSessionId !== null) inUse.push(this.lastVisibleSessionId);
    const evicted = storage.getState().evictResidentTranscripts(new Set(inUse));
    for (const sessionId of evicted) {
      // Answers that are still on their way belong to the messages that are gone.
      transcriptScopes.invalidate(sessionId);
      transcriptCursor.forget(sessionId);
      transcriptSyncRunner.forget(sessionId);
    }
    if (evicted.length > 0) {
      frontendLog(`🧹 evicted ${evicted.length} resident transcript(s) to reclaim memory`, 'debug');
    }
  }

  private hasPaintedWindow(sessionId: string): boolean {
    const { phase } = this.sync.transcriptSyncRunner.state(sessionId);
    return phase === 'first_painted' && supportsTranscriptViewSyncV2(sessionId);
  }

  private reloadsOf(sessionId: string): Reloads {
    const existing = this.reloads.get(sessionId);
    if (existing) return existing;
    const reloads: Reloads = { cancel: null, isRunning: false, isWantedAgain: false, startedAt: null };
    this.reloads.set(sessionId, reloads);
    return reloads;
  }
}
