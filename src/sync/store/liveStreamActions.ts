/** The live streams of the running turns. These actions run for every streamed piece. */
import { shallow } from 'zustand/shallow';
import { afterFrame } from '@/utils/afterFrame';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import {
  type LiveStreamEvent,
  type LiveStreamState,
  reduceLiveStream,
  type TextPiece,
  textContinuedBy,
} from '../transcript/live/liveStream';
import {
  hasLiveSubscriber,
  isLiveStreamCovered,
  isReadFurtherUp,
  liveSubscriptionStart,
} from '../transcript/loadRules/liveSubscription';
import type { LiveStreamActions, StorageGet, StorageSet } from './actionTypes';
import type { StorageState } from './types';

export function createLiveStreamActions(set: StorageSet, get: StorageGet): LiveStreamActions {
  /**
   * The newest state of streams that another screen covers, or whose earlier text has not been drawn yet. It stays out of the
   * store, where each write would cost the whole page work. An entry is valid while the store still has the state that it
   * continues.
   */
  const unseen = new Map<string, { shown: LiveStreamState; newest: LiveStreamState }>();
  const newestOf = (sessionId: string): LiveStreamState | undefined => {
    const shown = get().sessionLiveStream.get(sessionId);
    const later = unseen.get(sessionId);
    return later && later.shown === shown ? later.newest : shown;
  };
  /** The streams whose text in the store is still to be drawn. */
  const undrawn = new Set<string>();
  /**
   * Shows the next pieces only once these have been drawn. A device that draws more slowly than they arrive would otherwise
   * do nothing else, and take no press until the answer ends.
   */
  const awaitFrame = (sessionId: string) => {
    if (typeof requestAnimationFrame === 'undefined' || undrawn.has(sessionId)) return;
    undrawn.add(sessionId);
    afterFrame(() => {
      undrawn.delete(sessionId);
      if (!isLiveStreamCovered(sessionId)) get().uncoverLiveStream(sessionId);
    });
  };
  /** The message of which each session's newest dropped text was a part; undefined for one without an id. */
  const droppedFrom = new Map<string, string | undefined>();

  /**
   * Whoever opens a conversation in the middle of a message reads it from there on. For those who have seen its
   * beginning and left, the stream is interrupted until that message ends.
   */
  const noteGap = (sessionId: string, piece: TextPiece, current: LiveStreamState | undefined): TextPiece => {
    const isDropped = droppedFrom.has(sessionId) && droppedFrom.get(sessionId) === piece.messageId;
    droppedFrom.delete(sessionId);
    const followsGap = isDropped || piece.followsGap;
    const { markLiveStreamInterrupted } = get();
    if (!current || !textContinuedBy(piece, current)) markLiveStreamInterrupted(sessionId, false);
    else if (followsGap && current.updatedAt <= liveSubscriptionStart(sessionId))
      markLiveStreamInterrupted(sessionId, true);
    return { ...piece, followsGap };
  };

  return {
    applyLiveStream: (sessionId, event) => {
      const isPiece = event.kind === 'text-delta' || event.kind === 'thinking-delta';
      if (isPiece && !hasLiveSubscriber(sessionId)) {
        if (event.kind === 'text-delta') droppedFrom.set(sessionId, event.messageId);
        return;
      }
      // Not at a start, which may be an old one that a page of the transcript repeats.
      if (event.kind === 'stream-end') droppedFrom.delete(sessionId);
      if (event.kind === 'stream-start') get().markLiveStreamInterrupted(sessionId, false);

      const { sessions, sessionLiveStream, liveStreamGeneration } = get();
      if (!sessions.has(sessionId)) return;
      const current = newestOf(sessionId);
      const change = event.kind === 'text-delta' && event.text ? noteGap(sessionId, event, current) : event;
      const next = reduceLiveStream(current, change, Date.now(), isReadFurtherUp(sessionId));
      const restarts = restartsStream(event) && next !== current;
      if (current && !restarts && looksSame(current, next)) return;
      const shown = sessionLiveStream.get(sessionId);
      const isWaiting = undrawn.has(sessionId) || isLiveStreamCovered(sessionId);
      if (isPiece && shown && isWaiting && isMoreOfTheSame(shown, next)) {
        unseen.set(sessionId, { shown, newest: next });
        return;
      }
      unseen.delete(sessionId);
      set({
        sessionLiveStream: withEntry(sessionLiveStream, sessionId, next),
        liveStreamGeneration: restarts
          ? withNextGeneration(liveStreamGeneration, sessionId)
          : liveStreamGeneration,
      });
      awaitFrame(sessionId);
    },

    uncoverLiveStream: (sessionId) => {
      const newest = newestOf(sessionId);
      unseen.delete(sessionId);
      const { sessionLiveStream } = get();
      if (!newest || newest === sessionLiveStream.get(sessionId)) return;
      set({ sessionLiveStream: withEntry(sessionLiveStream, sessionId, newest) });
      awaitFrame(sessionId);
    },

    clearLiveStream: (sessionId) =>
      set((state) => ({
        sessionLiveStream: withoutEntry(state.sessionLiveStream, sessionId),
        sessionLiveStreamInterrupted: withoutEntry(state.sessionLiveStreamInterrupted, sessionId),
        liveStreamGeneration: withNextGeneration(state.liveStreamGeneration, sessionId),
      })),

    markLiveStreamInterrupted: (sessionId, interrupted) => {
      const { sessionLiveStreamInterrupted: interruptedSessions } = get();
      if (interruptedSessions.has(sessionId) === interrupted) return;
      set({
        sessionLiveStreamInterrupted: interrupted
          ? withEntry(interruptedSessions, sessionId, true)
          : withoutEntry(interruptedSessions, sessionId),
      });
    },

    getLiveStreamGeneration: (sessionId) => get().liveStreamGeneration.get(sessionId) ?? 0,
  };
}

/** Callers that wait compare the number: a new one means that the stream has restarted, ended or been cleared meanwhile. */
export function withNextGeneration(
  generations: StorageState['liveStreamGeneration'],
  sessionId: string,
): StorageState['liveStreamGeneration'] {
  return withEntry(generations, sessionId, (generations.get(sessionId) ?? 0) + 1);
}

function restartsStream({ kind }: LiveStreamEvent): boolean {
  return kind === 'stream-start' || kind === 'clear-and-finish' || kind === 'canonical-message';
}

/** Whether only the existing texts have grown, so that a view that reads anything else of the stream is still right. */
function isMoreOfTheSame(a: LiveStreamState, b: LiveStreamState): boolean {
  const facts = ({ text, thinking, updatedAt, ...rest }: LiveStreamState) => ({
    ...rest,
    hasText: !!text,
    isThinking: !!thinking,
  });
  return shallow(facts(a), facts(b));
}

/** Whether the two differ in the time of the last event at most. */
function looksSame(a: LiveStreamState, b: LiveStreamState): boolean {
  return (
    a.text === b.text &&
    a.publicMessageId === b.publicMessageId &&
    a.thinking === b.thinking &&
    a.notice === b.notice &&
    a.active === b.active &&
    a.userTranscript === b.userTranscript
  );
}
