/**
 * Connects a chat list's scroll engine with its session: with the transcript, with tail restores and with jumps to a
 * message.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { showToast } from '@/components/ui/toast/toast';
import { isSplitShellNow } from '@/hooks/useDeviceClass';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { useScreenCovered } from '@/hooks/useScreenActive';
import { useLatest } from '@/loading/useLatest';
import { useStorage } from '@/sync/store/storage';
import type { SessionTimeline } from '@/sync/store/transcriptHooks';
import { sync } from '@/sync/sync';
import { type MessageJump, peekMessageJump, requestMessageJump } from '@/sync/transcript/jumps/messageJump';
import { indexOfMessage, type JumpRow, registerReplyJump } from '@/sync/transcript/jumps/replyJump';
import { subscribeSessionTailRestore } from '@/sync/transcript/jumps/tailRestore';
import { usePendingMessageJump } from '@/sync/transcript/jumps/usePendingMessageJump';
import { addTranscriptList } from '@/sync/transcript/loadRules/liveSubscription';
import { USER_TEXT_COLLAPSE_THRESHOLD_PX } from '@/sync/transcript/transcriptLimits';
import { residentTranscript } from '@/sync/transcriptLoader/pagePlan';
import { t } from '@/text';
import { failureWords } from '@/text/failureWords';
import { lazyModule } from '@/utils/lazyModule';
import { conversationState, isLayoutSwitch, type KeptPlace } from '../conversationState';
import { getMeasuredHeight, rememberFoldChoice, thinkingFoldKey, userTextFoldKey } from '../fold/foldMemory';
import { type FoundWords, findShare } from '../scroll/foundWords';
import type { ReaderPlace } from '../scroll/readerPlace';
import type { ChatRow } from './chatRows';
import { ChatScrollEngine } from './chatScrollEngine';

const foundRow = lazyModule('the focus on a found message', () => import('./focusFoundRow'));

/** The session must not change while the caller is mounted. */
export function useChatScrollEngine(sessionId: string, rows: readonly ChatRow[], timeline: SessionTimeline) {
  const [{ isJumping, startPlace, returnsTo }] = useState(() => startOf(sessionId, rows));
  const latestRows = useLatest(rows);
  const [isFarFromTail, showFarFromTail] = useState(false);
  const [isLoadingNewer, showLoadingNewer] = useState(false);
  const [highlightedRowId, highlight] = useState<string | null>(null);
  useEffect(() => {
    if (highlightedRowId) foundRow.whenLoaded(({ focusFoundRow }) => focusFoundRow(highlightedRowId));
  }, [highlightedRowId]);
  const [engine] = useState(
    () =>
      new ChatScrollEngine(
        sessionId,
        {
          // Looked up at each call, since a developer screen replaces them.
          loadOlderMessages: (id, options) =>
            sync.loadOlderMessages(id, {
              ...options,
              onFailure: (error) =>
                showToast({ type: 'error', title: t('chatList.loadOlder'), message: failureWords(error) }),
            }),
          loadNewerMessages: (id, options) => sync.loadNewerMessages(id, options),
          loadLatestMessages: (id, reason) => sync.loadLatestMessages(id, reason),
          transcript: () => residentTranscript(sessionId),
          showFarFromTail,
          showLoadingNewer,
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
    const place = () => {
      // Another layout may remove the list before it has returned there.
      if (returnsTo && isReturn(sessionId, returnsTo)) return returnsTo;
      const current = engine.readerPlace();
      return current && keptPlace(latestRows.current, current);
    };
    state.placeInList = place;
    // On a slow device, the list that this one replaces is removed too late to leave its place.
    state.place = startPlace ?? returnsTo;
    if (returnsTo && !isReturn(sessionId, returnsTo)) requestMessageJump(sessionId, returnsTo.messageId);
    const leave = addTranscriptList(sessionId, engine);
    return () => {
      leave();
      state.place = isLayoutSwitch(wasSplit) ? place() : null;
      if (state.placeInList === place) state.placeInList = null;
    };
  }, [sessionId, engine, startPlace, returnsTo, latestRows]);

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

  useMachineReturn(sessionId, engine.retryNewer);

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
      if (returnsTo && isReturn(sessionId, returnsTo)) engine.returnTo({ ...returnsTo, rowId: row.id });
      else engine.jumpToRow(row.id, foundIn(row, peekMessageJump(sessionId)));
      return true;
    },
    onNotFound: (messageId) => {
      if (messageId === returnsTo?.messageId) engine.jumpToLatest();
      else showToast({ type: 'error', title: t('sessionSearch.jumpNotFound') });
    },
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

  return {
    engine,
    startsAtTail: !isJumping && !startPlace,
    startPlace,
    isFarFromTail,
    isLoadingNewer,
    highlightedRowId,
  };
}

/** Where the list opens: at its end, at a jump, or where the reader was before another layout mounted it anew. */
function startOf(sessionId: string, rows: readonly ChatRow[]) {
  const state = conversationState(sessionId);
  const place = state.placeInList ? state.placeInList() : state.place;
  const isJumping = !!peekMessageJump(sessionId);
  if (!place || (isJumping && !isReturn(sessionId, place))) {
    return { isJumping, startPlace: null, returnsTo: null };
  }
  const isThere = !isJumping && rows.some(({ id }) => id === place.rowId);
  // The surroundings of a row that is no longer in memory are loaded as for a jump.
  return isThere
    ? { isJumping, startPlace: place, returnsTo: null }
    : { isJumping: true, startPlace: null, returnsTo: place };
}

function isReturn(sessionId: string, { messageId }: KeptPlace): boolean {
  return peekMessageJump(sessionId)?.messageId === messageId;
}

/** Null if no record of the machine leads there. */
function keptPlace(rows: readonly ChatRow[], place: ReaderPlace): KeptPlace | null {
  const index = rows.findIndex(({ id }) => id === place.rowId);
  const messageId = rows.slice(0, index + 1).reduce((last, row) => recordIdOf(row) ?? last, '');
  return messageId ? { ...place, messageId } : null;
}

function recordIdOf({ realID, persistedMessageIds }: JumpRow): string | undefined {
  return realID ?? persistedMessageIds?.[0];
}

/** What a search has found in the row. Thinking is unfolded, so that it can be seen. */
function foundIn(row: ChatRow, jump: MessageJump | null): FoundWords | undefined {
  if (!jump?.words) return;
  const { words, messageId } = jump;
  const messages = 'messages' in row ? row.messages : [row];
  const message = messages[indexOfMessage(messages, messageId)];
  if (message?.kind === 'agent-text' && message.isThinking)
    rememberFoldChoice(thinkingFoldKey(message.id), false);
  return { words, share: message && 'text' in message ? findShare(message.text, words) : 0 };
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
