/**
 * Connects a chat list's scroll engine with its session: with the transcript, with tail restores and with jumps to a
 * message.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { showToast } from '@/components/ui/toast/toast';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { useScreenCovered } from '@/hooks/useScreenActive';
import { useStorage } from '@/sync/store/storage';
import type { SessionTimeline } from '@/sync/store/transcriptHooks';
import { sync } from '@/sync/sync';
import { peekMessageJump, requestMessageJump } from '@/sync/transcript/jumps/messageJump';
import { registerReplyJump } from '@/sync/transcript/jumps/replyJump';
import { subscribeSessionTailRestore } from '@/sync/transcript/jumps/tailRestore';
import { usePendingMessageJump } from '@/sync/transcript/jumps/usePendingMessageJump';
import { addTranscriptList } from '@/sync/transcript/loadRules/liveSubscription';
import { USER_TEXT_COLLAPSE_THRESHOLD_PX } from '@/sync/transcript/transcriptLimits';
import { residentTranscript } from '@/sync/transcriptLoader/pagePlan';
import { t } from '@/text';
import { conversationState, isLayoutSwitch } from '../conversationState';
import { getMeasuredHeight, rememberFoldChoice, userTextFoldKey } from '../fold/foldMemory';
import type { ChatRow } from './chatRows';
import { ChatScrollEngine } from './chatScrollEngine';

/** The session must not change while the caller is mounted. */
export function useChatScrollEngine(sessionId: string, rows: readonly ChatRow[], timeline: SessionTimeline) {
  const [isJumping] = useState(() => !!peekMessageJump(sessionId));
  const [startPlace] = useState(() => {
    const state = conversationState(sessionId);
    const place = state.placeInList ? state.placeInList() : state.place;
    return !isJumping && rows.some(({ id }) => id === place?.rowId) ? place : null;
  });
  const [isFarFromTail, showFarFromTail] = useState(false);
  const [highlightedRowId, highlight] = useState<string | null>(null);
  const [engine] = useState(
    () =>
      new ChatScrollEngine(
        sessionId,
        {
          // Looked up at each call, since a developer screen replaces them.
          loadOlderMessages: (id, options) => sync.loadOlderMessages(id, options),
          loadLatestMessages: (id, reason) => sync.loadLatestMessages(id, reason),
          transcript: () => residentTranscript(sessionId),
          showFarFromTail,
          highlight: (rowId) => {
            if (rowId) unfoldUserText(rowId);
            highlight(rowId);
          },
        },
        undefined,
        startPlace,
      ),
  );

  // A layout effect: it begins before the transcript is opened, and ends before the list leaves the document.
  useLayoutEffect(() => {
    const state = conversationState(sessionId);
    const wasSplit = isSplitShellNow();
    const place = () => (isLayoutSwitch(wasSplit) ? engine.readerPlace() : null);
    state.placeInList = place;
    const leave = addTranscriptList(sessionId, () => engine.isFollowing());
    return () => {
      leave();
      state.place = place();
      if (state.placeInList === place) state.placeInList = null;
    };
  }, [sessionId, engine]);

  useEffect(() => {
    const unsubscribe = subscribeSessionTailRestore(sessionId, engine.restoreTail);
    const unregister = registerReplyJump(sessionId, (messageId) => {
      requestMessageJump(sessionId, messageId);
      return true;
    });
    return () => {
      unsubscribe();
      unregister();
      engine.endJump();
    };
  }, [sessionId, engine]);

  const isCachePlaceholder = useStorage(
    (state) => state.sessionMessages.get(sessionId)?.isCachePlaceholder === true,
  );
  usePendingMessageJump({
    sessionId,
    isCovered: useScreenCovered(),
    rows,
    isCachePlaceholder,
    isLoaded: timeline.isLoaded,
    hasOlder: timeline.hasOlderMessages,
    isLoadingOlder: timeline.isLoadingOlder,
    loadAround: (messageId) => sync.loadMessagesAround(sessionId, messageId),
    loadOlder: engine.loadOlder,
    scrollToIndex: (index) => {
      const row = rows[index];
      if (!row) return false;
      engine.jumpToRow(row.id);
      return true;
    },
    onNotFound: () => showToast({ type: 'error', title: t('sessionSearch.jumpNotFound') }),
  });

  // The last row is the live tail.
  const newest = rows.at(-2);
  const sendingId =
    newest?.kind === 'user-text' && newest.meta?.deliveryState === 'sending' ? newest.id : null;
  const shownSendingId = useRef(sendingId);
  useEffect(() => {
    if (sendingId && sendingId !== shownSendingId.current) engine.showSentMessage();
    shownSendingId.current = sendingId;
  }, [engine, sendingId]);

  return { engine, startsAtTail: !isJumping && !startPlace, startPlace, isFarFromTail, highlightedRowId };
}

/**
 * Unfolds a long text. A short one is left alone: any choice would give it a toggle that folds nothing. A row that has
 * not rendered yet is measured by the jump's next attempt.
 */
function unfoldUserText(rowId: string): void {
  const key = userTextFoldKey(rowId);
  const height = getMeasuredHeight(key) ?? 0;
  if (height > USER_TEXT_COLLAPSE_THRESHOLD_PX) rememberFoldChoice(key, false);
}
