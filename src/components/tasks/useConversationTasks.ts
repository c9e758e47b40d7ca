/** The tasks of a conversation: a persona's work items from its machine, or the agent's own plan. */
import { useMemo } from 'react';
import { useShallow } from 'zustand/react/shallow';
import type { DecisionCard } from '@/attention/decisionCard';
import { awaitingCards } from '@/attention/decisionViews';
import { useDecisionView } from '@/components/decisions/useDecisionViews';
import { useConversationRelations } from '@/components/navigation/conversationRelations';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { fetchDaemonHello } from '@/sync/socket/daemonHello';
import { MachineOfflineError } from '@/sync/socket/machineOffline';
import { useIsMachineOnline } from '@/sync/store/machineHooks';
import { useSession, useSessionHomeDir } from '@/sync/store/sessionHooks';
import { useStorage } from '@/sync/store/storage';
import { useSessionMessages, useSessionTodos } from '@/sync/store/transcriptHooks';
import { sync } from '@/sync/sync';
import { buildSessionWorkItemsResponse } from '@/sync/tasks/sessionWorkItems';
import { buildTaskList, type TaskList, type TaskListOptions } from '@/sync/tasks/taskList';
import {
  useWobbaWorkItemPages,
  useWobbaWorkItems,
  useWorkItemsCapability,
} from '@/sync/tasks/useWobbaWorkItems';
import type { WobbaWorkItemsResponse } from '@/sync/tasks/workItemRecords';
import { useWorkItemsStore, workItemsKey } from '@/sync/tasks/workItemsStore';
import { rereadWorkItems } from '@/sync/tasks/workItemsWatcher';
import { isLoadFailure } from '@/sync/transcript/loadRules/transcriptPlaceholderKind';
import type { PlanItem } from '@/sync/transcript/reducer/reducerTypes';

export type ConversationTasks = {
  /** The persona whose main conversation this is. */
  wobba: WobbaRecord | null;
  /** Empty until it is known. */
  machineId: string;
  /** Null if there is no data to show. */
  data: WobbaWorkItemsResponse | null;
  /** Whether the data is still loading, so that an empty list means nothing yet. */
  loading: boolean;
  list: TaskList;
  ownerName: string | null;
};

export const EMPTY_WORK_ITEMS: WobbaWorkItemsResponse = {
  wobbaId: '',
  mainThreadId: null,
  revision: 0,
  items: [],
  unlinked: { threads: [], cards: [] },
  doneTotal: 0,
  doneNextCursor: null,
  unlinkedClosedCount: 0,
};

const NO_TODOS: readonly PlanItem[] = [];

/** `machineIdHint` is used until the session itself is known. */
export function useConversationTasks(sessionId: string, machineIdHint?: string): ConversationTasks {
  const session = useSession(sessionId);
  const homeDir = useSessionHomeDir(sessionId);
  const wobba = useWobbaForMainThread(sessionId);
  const machineId = session?.metadata?.machineId || machineIdHint || '';
  const workItems = useWobbaWorkItems(machineId, wobba?.id);
  const pages = useWobbaWorkItemPages(machineId, wobba?.id);
  const ofSession = useSessionWorkItemsData(sessionId, machineId, !wobba);
  const ofWobba = workItems.mode === 'ok' ? workItems.data : null;
  const data = wobba ? ofWobba : ofSession;
  return {
    wobba,
    machineId,
    data,
    loading: wobba ? workItems.mode === 'loading' : !ofSession,
    list: useTaskList(data ?? EMPTY_WORK_ITEMS, { homeDir, extraDone: pages?.done.rows }),
    ownerName: wobba?.name ?? (session && getSessionName(session)),
  };
}

export type TasksFailure = { error: unknown; retry: () => Promise<unknown> };

/** Returns the failure that may hide tasks, or null. The agent's own plan is part of the transcript. */
export function useTasksFailure(
  sessionId: string,
  machineId: string,
  wobbaId: string | undefined,
): TasksFailure | null {
  const ofTranscript = useTranscriptFailure(wobbaId ? '' : sessionId);
  const entry = useWorkItemsStore(({ entries }) => entries.get(workItemsKey(machineId, wobbaId ?? '')));
  // A machine that has been offline since the start of the app has not reported whether it supports work
  // items.
  const isUnknown = useWorkItemsCapability(machineId) === 'unknown';
  const isAway = useIsMachineOnline(machineId) === false;
  if (!wobbaId) return ofTranscript;
  if (entry?.state === 'error') {
    return { error: entry.error, retry: () => rereadWorkItems(machineId, wobbaId) };
  }
  if (!isUnknown || !isAway) return null;
  return { error: new MachineOfflineError(machineId, null), retry: () => fetchDaemonHello(machineId) };
}

/** Returns the failure that prevented loading the transcript, which contains the conversation's own plan. */
export function useTranscriptFailure(sessionId: string): TasksFailure | null {
  const { relayError, messages } = useSessionMessages(sessionId);
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId) ?? '';
  const isAway = useIsMachineOnline(machineId) === false;
  if (messages.length > 0 || !isLoadFailure(relayError)) return null;
  // The transcript stores only a code for its failure.
  const error = isAway ? new MachineOfflineError(machineId, null) : relayError;
  return { error, retry: () => sync.refreshTranscript(sessionId) };
}

/** Whether the plan of a conversation's agent is known. */
export function useIsTranscriptLoaded(sessionId: string): boolean {
  return useStorage(({ sessionMessages }) => sessionMessages.get(sessionId)?.isLoaded ?? false);
}

/** Returns null until there is something to show. If it isn't `enabled`, it returns null and reads nothing. */
export function useSessionWorkItemsData(
  sessionId: string,
  machineId: string,
  enabled: boolean,
): WobbaWorkItemsResponse | null {
  const readId = enabled ? sessionId : '';
  const todos = useSessionTodos(readId) ?? NO_TODOS;
  const isLoaded = useIsTranscriptLoaded(readId);
  const { threads } = useConversationRelations(readId || null);
  const view = useDecisionView(readId || null, machineId || null);

  // The view is computed again as time passes, but the same cards must not rebuild the items.
  const keepIfSame = useShallow((cards: readonly DecisionCard[]) => cards);
  const awaiting = keepIfSame(awaitingCards(view));
  const isKnown = enabled && (isLoaded || todos.length + threads.length + awaiting.length > 0);
  return useMemo(
    () => (isKnown ? buildSessionWorkItemsResponse({ sessionId, todos, threads, awaiting }) : null),
    [isKnown, sessionId, todos, threads, awaiting],
  );
}

/** Memoised by hand, so that the list is rebuilt only when its inputs change. */
export function useTaskList(
  data: WobbaWorkItemsResponse,
  { repoKey, homeDir, extraDone, extraClosedThreads }: TaskListOptions,
): TaskList {
  return useMemo(
    () => buildTaskList(data, { repoKey, homeDir, extraDone, extraClosedThreads }),
    [data, repoKey, homeDir, extraDone, extraClosedThreads],
  );
}
