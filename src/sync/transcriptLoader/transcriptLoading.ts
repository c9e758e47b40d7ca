/** Creates and connects the parts that load transcripts and keep them current. */
import { featurePorts } from '../engine/featurePorts';
import type { SyncMembers, TranscriptMembers } from '../engine/syncMembers';
import { onMessageJumpSettled } from '../transcript/jumps/messageJump';
import { setPushTapHandler, setSessionTailVisibleHandler } from '../transcript/jumps/tailRestore';
import { setCanonicalCatchUp } from '../transcript/live/transientRecords';
import { hasLiveSubscriber, onLiveSubscriberOpened } from '../transcript/loadRules/liveSubscription';
import { TranscriptRequestScopes } from '../transcript/loadRules/requestScopes';
import { TranscriptCursorRuntime } from '../transcript/windowSync/transcriptCursorRuntime';
import { TranscriptEffectRunner } from '../transcript/windowSync/transcriptEffectRunner';
import { AnchoredLoads } from './anchoredLoads';
import { ArtifactRefresh } from './artifactRefresh';
import { MessageDetails } from './messageDetails';
import { supportsTranscriptCursor } from './openRoute';
import { TranscriptPageLoader } from './pageLoader';
import { PageRequestOrder } from './pageRequestOrder';
import { onPushTapped } from './pushTaps';
import { TranscriptCacheSync } from './transcriptCacheSync';
import { TranscriptDeltas } from './transcriptDeltas';
import { followTranscriptIdentity } from './transcriptIdentity';
import { createTranscriptPorts } from './transcriptPorts';
import { TranscriptReloads } from './transcriptReloads';
import { type SessionListLoop, VisibleLoads } from './visibleLoads';

export type TranscriptLoadingPorts = Pick<
  SyncMembers,
  'upsertSessionMessages' | 'optimisticDelivery' | 'invalidatePendingQueue'
> &
  SessionListLoop;

/** The ports are looked up when they are called: the engine may still be putting them together. */
export function createTranscriptLoading(ports: TranscriptLoadingPorts) {
  // `engine` is spread into the parts below, and the copies keep these functions. Spreading
  // `ports` itself would copy whatever it held at that moment.
  const engine: TranscriptLoadingPorts = {
    upsertSessionMessages: (sessionId, records) => ports.upsertSessionMessages(sessionId, records),
    invalidatePendingQueue: (sessionId) => ports.invalidatePendingQueue(sessionId),
    optimisticDelivery: {
      // The nested objects need the same care: `ports.optimisticDelivery` may not be there yet
      // when this runs.
      onUpsert: (sessionId, records) => ports.optimisticDelivery.onUpsert(sessionId, records),
      projectSubmissions: (sessionId, submissions) =>
        ports.optimisticDelivery.projectSubmissions(sessionId, submissions),
    },
    sessionsSync: {
      invalidate: () => ports.sessionsSync.invalidate(),
      invalidateAndAwait: () => ports.sessionsSync.invalidateAndAwait(),
    },
  };

  // One set for the effect runner's ports and the loaders, so that an entry made through either is
  // seen by both.
  const directPagePublished = new Set<string>();
  const transcriptScopes = new TranscriptRequestScopes();
  const transcriptCache = new TranscriptCacheSync(engine);
  // The cursor and `deltas` need each other: the cursor pulls through `deltas`, which reads the
  // cursor's position and gives it a hint when rows are left. The arrow functions close this
  // circle, as `deltas` is read only when a pull starts. A pull before `deltas` is assigned below
  // would throw.
  const transcriptCursor = new TranscriptCursorRuntime({
    pullDelta: (sessionId, afterSeq) => deltas.pullTranscriptDelta(sessionId, afterSeq),
    pullPage: (sessionId) => deltas.pullPage(sessionId),
    isOpen: hasLiveSubscriber,
    supported: supportsTranscriptCursor,
  });
  const transcriptSyncRunner = new TranscriptEffectRunner(
    createTranscriptPorts({
      ...engine,
      transcriptCursor,
      transcriptCache,
      directPagePublished,
      // `details` is created from `sync`, which contains this runner, so it too can only be looked
      // up later.
      keepHydrated: (sessionId, rows) => details.keepHydrated(sessionId, rows),
    }),
  );
  // Spreading this into the parts copies references, so they work with the same scopes, cursor,
  // runner and page order.
  const sync = {
    ...engine,
    transcriptScopes,
    transcriptCursor,
    transcriptSyncRunner,
    directPagePublished,
    pageRequests: new PageRequestOrder(),
    transcriptCache,
  };
  const details = new MessageDetails(sync);
  const artifacts = new ArtifactRefresh(sync);
  const pages = new TranscriptPageLoader({
    ...sync,
    artifacts,
    // `reloads` needs `visibleLoads`, which needs `loadSessionMessages` from these pages, so the
    // way back has to be a late lookup.
    reloadSessionMessages: (sessionId): void => reloads.reloadSessionMessages(sessionId),
  });
  // Passed on without `bind`, so it has to work detached from `pages`.
  const { loadSessionMessages } = pages;
  // `anchors` takes this function and `visibleLoads` takes `anchors`, so it must exist before
  // both, and finds `visibleLoads` when it is called.
  const loadVisibleSessionMessages: TranscriptMembers['loadVisibleSessionMessages'] = (sessionId, options) =>
    visibleLoads.loadVisibleSessionMessages(sessionId, options);
  const anchors = new AnchoredLoads({ ...sync, loadSessionMessages, loadVisibleSessionMessages });
  const visibleLoads = new VisibleLoads({ ...sync, loadSessionMessages, anchors });
  // `pullPage` runs a forced visible load instead of a request of its own, and then reports where
  // the cursor stands.
  const deltas = new TranscriptDeltas({ ...sync, loadVisibleSessionMessages });
  const reloads = new TranscriptReloads({ ...sync, visibleLoads });

  // The class methods are bound because they are handed on as plain functions, for example to
  // `setCanonicalCatchUp` below.
  const members: TranscriptMembers = {
    transcriptScopes,
    transcriptCursor,
    transcriptSyncRunner,
    residentTailContinuable: visibleLoads.residentTailContinuable.bind(visibleLoads),
    loadVisibleSessionMessages,
    loadSessionMessageDetails: details.loadSessionMessageDetails.bind(details),
    reloadSessionMessages: reloads.reloadSessionMessages.bind(reloads),
    refreshOpenSessionMessages: reloads.refreshOpenSessionMessages.bind(reloads),
    onSessionDirtyHint: reloads.onSessionDirtyHint.bind(reloads),
    // The session is shown first; `noteVisible` and the git status follow without waiting for a
    // load to end.
    onSessionVisible(sessionId) {
      visibleLoads.showSession(sessionId);
      reloads.noteVisible(sessionId);
      featurePorts.followGitStatus(sessionId);
    },
    refreshTranscript: (sessionId) =>
      loadVisibleSessionMessages(sessionId, { force: true, preserveViewport: true, reason: 'refresh' }),
    // Runs for every change of the store, so it has to be cheap: `followTranscriptIdentity`
    // returns early if neither the profile's id nor the sessions changed.
    transcriptIdentityChanged(previous, next) {
      const { clearHydrated } = details;
      followTranscriptIdentity({ ...sync, loadVisibleSessionMessages, clearHydrated }, previous, next);
    },
  };

  return {
    ...members,
    loadSessionMessages,
    loadLatestMessages: pages.loadLatestMessages.bind(pages),
    loadOlderMessages: pages.loadOlderMessages.bind(pages),
    openAtAnchor: anchors.openAtAnchor.bind(anchors),
    loadMessagesAround: anchors.loadMessagesAround.bind(anchors),
    loadNewerMessages: anchors.loadNewerMessages.bind(anchors),
    loadPinnedHistorySegment: reloads.loadPinnedHistorySegment.bind(reloads),
    refreshSessionArtifacts: artifacts.refresh.bind(artifacts),
    evictIdleTranscripts: reloads.evictIdleTranscripts.bind(reloads),
    onForegroundPushReceived: reloads.onForegroundPushReceived.bind(reloads),

    /** Registers the handlers for requests from the screens. Returns the function that removes them. */
    attachTranscripts(): () => void {
      setCanonicalCatchUp(members.reloadSessionMessages);
      setPushTapHandler((sessionId) => onPushTapped(members, sessionId));
      setSessionTailVisibleHandler(members.onSessionVisible);
      // Each of the two registrations returns the function that ends it, and these are called
      // together on detaching.
      const ends = [
        onMessageJumpSettled((sessionId) => anchors.flushDeferredAfterAnchor(sessionId)),
        onLiveSubscriberOpened((sessionId) => visibleLoads.followSession(sessionId)),
      ];
      return () => {
        for (const end of ends) end();
      };
    },
  };
}
