/** Hooks for a session's transcript, live stream, outgoing messages and artifacts. */
import { useEffect, useLayoutEffect } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { systemClock } from '@/utils/clock';
import { rememberEach } from '@/utils/remember';
import type { OutboxMessage } from '../submissions/outboxMessage';
import { queuedPayloads, type Submission } from '../submissions/submissions';
import type { ChatItem } from '../transcript/items/chatItems';
import type { LiveStreamState } from '../transcript/live/liveStream';
import {
  addLiveStreamView,
  addLiveSubscriber,
  removeLiveSubscriber,
} from '../transcript/loadRules/liveSubscription';
import type { DisplayMessage, PlanItem, UsageSnapshot } from '../transcript/reducer/reducerTypes';
import {
  EMPTY_ARTIFACT_CALLS,
  EMPTY_ARTIFACTS,
  EMPTY_CHAT_ITEMS,
  EMPTY_FINAL_TEXT_IDS,
  EMPTY_MESSAGES,
  EMPTY_SUBMISSIONS,
} from './emptyRecords';
import { storage, useStorage } from './storage';
import { findStoredPlan } from './storedPlan';
import type { SessionArtifact, SessionMessages, StorageState, TaskLifecycleEntry } from './types';

export type SessionMessagesView = Pick<
  SessionMessages,
  'messages' | 'isLoaded' | 'hasOlderMessages' | 'isLoadingOlder' | 'isSyncing' | 'relayError'
>;

export type SessionTimeline = SessionMessagesView &
  Pick<SessionMessages, 'hasNewerMessages'> &
  Pick<LiveStreamState, 'notice'>;

/** Some turns run for hours, which would cost a phone's battery. */
const RECEIVED_ON_MS = 5 * 60_000;
/** Sessions that no screen shows any more, and whose turn is received to its end. */
const receivedOn = new Set<string>();

const NO_TASKS: SessionMessages['taskLifecycle'] = new Map();

/** Without a session there is nothing to load, so an empty id counts as loaded. */
export function useSessionMessages(sessionId: string): SessionMessagesView {
  return useStorage(useShallow((state) => messagesView(state, sessionId)));
}

/** Loads the session's transcript, if no other view has done so, and keeps it live while the caller is mounted. */
export function useSessionTimeline(sessionId: string): SessionTimeline {
  useLiveSubscription(sessionId);
  return useStorage(
    useShallow((state) => ({
      ...messagesView(state, sessionId),
      hasNewerMessages: state.sessionMessages.get(sessionId)?.hasNewerMessages ?? false,
      notice: state.sessionLiveStream.get(sessionId)?.notice ?? null,
    })),
  );
}

export function useSessionChatItems(sessionId: string): readonly ChatItem[] {
  return useStorage((state) => state.sessionMessages.get(sessionId)?.chatItems ?? EMPTY_CHAT_ITEMS);
}

export function useMessage(sessionId: string, messageId: string): DisplayMessage | null {
  return useStorage(
    useShallow((state) => state.sessionMessages.get(sessionId)?.messagesMap.get(messageId) ?? null),
  );
}

export function useSessionTurnFinalAgentTextIds(sessionId: string): ReadonlySet<string> {
  return useStorage(
    (state) => state.sessionMessages.get(sessionId)?.turnFinalAgentTextIds ?? EMPTY_FINAL_TEXT_IDS,
  );
}

export function useSessionTaskLifecycle(sessionId: string): ReadonlyMap<string, TaskLifecycleEntry> {
  return useStorage(useShallow((state) => state.sessionMessages.get(sessionId)?.taskLifecycle ?? NO_TASKS));
}

/** The session's plan, finished steps included; null when it never had one. */
export function useSessionTodos(sessionId: string): readonly PlanItem[] | null {
  return useStorage(
    useShallow((state) => {
      const transcript = state.sessionMessages.get(sessionId);
      if (!transcript) return null;
      return transcript.reducerState.latestTodos?.todos ?? findStoredPlan(transcript.messages);
    }),
  );
}

export function useSessionUsage(sessionId: string): UsageSnapshot | null {
  return useStorage(
    useShallow((state) => state.sessionMessages.get(sessionId)?.reducerState.latestUsage ?? null),
  );
}

/**
 * Subscribes to the session's live stream. A view that another screen covers gets no further pieces until it shows again.
 */
export function useSessionLiveStream(sessionId: string, isCovered = false): LiveStreamState | null {
  useLiveSubscription(sessionId);
  // A layout effect, so that the first frame after it is uncovered has the newest text.
  useLayoutEffect(() => {
    const endView = addLiveStreamView(sessionId, isCovered);
    if (!isCovered) storage.getState().uncoverLiveStream(sessionId);
    return endView;
  }, [sessionId, isCovered]);
  return useStorage(useShallow((state) => state.sessionLiveStream.get(sessionId) ?? null));
}

export function useSessionLiveStreamInterrupted(sessionId: string): boolean {
  return useStorage((state) => state.sessionLiveStreamInterrupted.has(sessionId));
}

export function useSessionSubmissions(sessionId: string): readonly Submission[] {
  return useStorage((state) => state.sessionSubmissions.get(sessionId) ?? EMPTY_SUBMISSIONS);
}

export function useSessionOutbox(sessionId: string): readonly OutboxMessage[] {
  return outboxOf(useSessionSubmissions(sessionId));
}

export function useSessionArtifacts(sessionId: string): readonly SessionArtifact[] {
  return useStorage((state) => state.sessionArtifacts.get(sessionId) ?? EMPTY_ARTIFACTS);
}

/** For each artifact, the tool calls that made or touched it. */
export function useSessionArtifactCalls(sessionId: string): ReadonlyMap<string, readonly string[]> {
  return useStorage((state) => state.sessionArtifactCalls.get(sessionId) ?? EMPTY_ARTIFACT_CALLS);
}

function useLiveSubscription(sessionId: string): void {
  useEffect(() => {
    if (!sessionId) return;
    addLiveSubscriber(sessionId);
    return () => {
      receiveRestOfTurn(sessionId);
      removeLiveSubscriber(sessionId);
    };
  }, [sessionId]);
}

/**
 * Whoever leaves during an answer and comes back finds all of it: machines send each piece once. Meanwhile the session counts
 * as one that another screen covers.
 */
function receiveRestOfTurn(sessionId: string): void {
  const isRunning = () => storage.getState().sessions.get(sessionId)?.thinking === true;
  if (receivedOn.has(sessionId) || !isRunning()) return;
  receivedOn.add(sessionId);
  addLiveSubscriber(sessionId);
  const endView = addLiveStreamView(sessionId, true);
  const end = () => {
    endTimer();
    endWatch();
    endView();
    receivedOn.delete(sessionId);
    removeLiveSubscriber(sessionId);
  };
  const endTimer = systemClock.after(RECEIVED_ON_MS, end);
  const endWatch = storage.subscribe(() => {
    if (!isRunning()) end();
  });
}

function messagesView({ sessionMessages }: StorageState, sessionId: string): SessionMessagesView {
  const transcript = sessionMessages.get(sessionId);
  return {
    messages: transcript?.messages ?? EMPTY_MESSAGES,
    isLoaded: transcript?.isLoaded ?? !sessionId,
    hasOlderMessages: transcript?.hasOlderMessages ?? false,
    isLoadingOlder: transcript?.isLoadingOlder ?? false,
    isSyncing: transcript?.isSyncing ?? false,
    relayError: transcript?.relayError ?? null,
  };
}

const outboxOf = rememberEach((submissions: readonly Submission[]) => queuedPayloads(submissions));
