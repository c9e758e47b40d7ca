/** The resident transcripts: their messages, where paging stands, and which of them stay in memory. */
import { shallow } from 'zustand/shallow';
import { withDefaults } from '@/sync/settings/records';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { isMutableTool } from '../transcript/items/toolTraits';
import { selectEvictableSessions } from '../transcript/loadRules/residentEviction';
import { beginFetch, endFetch, isLoadedAfterWrite } from '../transcript/loadRules/transcriptFreshness';
import { createReducer } from '../transcript/reducer/messageReducer';
import type { StorageGet, StorageSet, TranscriptActions } from './actionTypes';
import {
  createEmptySessionMessages,
  EMPTY_CHAT_ITEMS,
  EMPTY_FINAL_TEXT_IDS,
  EMPTY_MESSAGES,
} from './emptyRecords';
import { enginePort } from './enginePort';
import { withNextGeneration } from './liveStreamActions';
import { layOutMessages, withTranscriptUsage, writeTranscriptMessages } from './transcriptWrite';
import type { SessionMessages, TaskLifecycleEntry } from './types';

export function createTranscriptActions(set: StorageSet, get: StorageGet): TranscriptActions {
  /** A session that has no transcript yet gets one. */
  function changeTranscript(
    sessionId: string,
    change: (held: SessionMessages) => Partial<SessionMessages>,
  ): void {
    const held = get().sessionMessages.get(sessionId);
    const base = held ?? createEmptySessionMessages();
    const transcript = { ...base, ...change(base) };
    if (held && shallow(held, transcript)) return;
    set(({ sessionMessages }) => ({ sessionMessages: withEntry(sessionMessages, sessionId, transcript) }));
  }

  return {
    upsertSessionMessages: (sessionId, records, options = {}) => {
      const { sessions, sessionMessages } = get();
      const session = sessions.get(sessionId);
      const held = sessionMessages.get(sessionId);
      const { transcript, result } = writeTranscriptMessages(held, session, records, options, Date.now());
      const withUsage = session && withTranscriptUsage(session, transcript.reducerState);
      set({
        sessionMessages: withEntry(sessionMessages, sessionId, transcript),
        sessions: withUsage && withUsage !== session ? withEntry(sessions, sessionId, withUsage) : sessions,
      });
      return result;
    },

    applySessionMessagesLocal: (sessionId, records, hasOlderMessages, options) => {
      const result = get().upsertSessionMessages(sessionId, records, { ...options, pageBoundary: true });
      changeTranscript(sessionId, (held) => ({
        isLoaded: isLoadedAfterWrite(held),
        hasOlderMessages,
        isLoadingOlder: false,
      }));
      return result;
    },

    removeOptimisticUserMessage: (sessionId, localId) => {
      const held = get().sessionMessages.get(sessionId);
      if (!held) return;
      const { messageIds, messages, tracerState } = held.reducerState;
      const rowId = messageIds.get(localId) ?? '';
      const row = messages.get(rowId);
      // Once the transcript's own copy has come, the message is there to stay.
      if (row?.role !== 'user' || !row.meta?.deliveryState) return;
      messageIds.delete(localId);
      messages.delete(rowId);
      tracerState.processedIds.delete(localId);
      const rest = held.messages.filter(({ id }) => id !== rowId);
      changeTranscript(sessionId, () => layOutMessages(held, rest));
    },

    updateMessagesPagination: (sessionId, change) =>
      changeTranscript(sessionId, (held) => withDefaults(held, change)),
    setSessionMessagesStatus: (sessionId, change) =>
      changeTranscript(sessionId, (held) => withDefaults(held, change)),
    beginSessionMessagesFetch: (sessionId) => changeTranscript(sessionId, beginFetch),
    endSessionMessagesFetch: (sessionId, outcome) =>
      changeTranscript(sessionId, (held) => endFetch(held, outcome)),

    resetSessionMessages: (sessionId) =>
      set(({ sessionMessages, sessionLiveStream, liveStreamGeneration }) => ({
        sessionMessages: withEntry(sessionMessages, sessionId, createEmptySessionMessages()),
        sessionLiveStream: withoutEntry(sessionLiveStream, sessionId),
        liveStreamGeneration: withNextGeneration(liveStreamGeneration, sessionId),
      })),

    evictResidentTranscripts: (protectedIds) => {
      const evicted = selectEvictableSessions(get().sessionMessages, protectedIds);
      for (const sessionId of evicted) enginePort.clearToolGroupDetailsForSession(sessionId);
      if (evicted.length > 0) {
        set(({ sessionMessages }) => ({
          sessionMessages: new Map(
            [...sessionMessages].map(([id, held]) => [id, evicted.includes(id) ? emptied(held) : held]),
          ),
        }));
      }
      return evicted;
    },

    applyTaskLifecycle: (sessionId, entry) => get().applyTaskLifecycles(sessionId, [entry]),
    applyTaskLifecycles: (sessionId, entries) => {
      if (entries.length === 0) return;
      changeTranscript(sessionId, ({ taskLifecycle }) => ({
        taskLifecycle: mergeTaskLifecycles(taskLifecycle, entries),
      }));
    },

    isMutableToolCall: (sessionId, toolCallId) => {
      const transcript = get().sessionMessages.get(sessionId);
      const rowId = transcript?.reducerState.toolIdToMessageId.get(toolCallId) ?? '';
      const message = transcript?.messagesMap.get(rowId);
      // A call of which nothing is known may have changed anything.
      return message?.kind !== 'tool-call' || !message.tool.name || isMutableTool(message.tool.name);
    },
  };
}

/** Keeps what is known about the transcript, so that it can be read again from where it stood. */
function emptied(transcript: SessionMessages): SessionMessages {
  return {
    ...transcript,
    messages: EMPTY_MESSAGES,
    messagesMap: new Map(),
    chatItems: EMPTY_CHAT_ITEMS,
    turnFinalAgentTextIds: EMPTY_FINAL_TEXT_IDS,
    reducerState: createReducer(),
    isLoaded: false,
    isCachePlaceholder: true,
    hasNewerMessages: false,
    windowDirection: 'latest',
    isLoadingOlder: false,
    lastNetworkLoadAt: 0,
    networkLoadListWatermark: null,
  };
}

function mergeTaskLifecycles(
  held: SessionMessages['taskLifecycle'],
  entries: readonly TaskLifecycleEntry[],
): SessionMessages['taskLifecycle'] {
  const taken = new Map<string, TaskLifecycleEntry>();
  for (const entry of entries) {
    const known = taken.get(entry.taskId) ?? held.get(entry.taskId);
    if (known && known.updatedAt > entry.updatedAt) continue;
    taken.set(entry.taskId, {
      ...entry,
      startedAt: entry.startedAt ?? known?.startedAt ?? null,
      completedAt: entry.completedAt ?? known?.completedAt ?? null,
      summary: entry.summary ?? known?.summary ?? null,
      description: entry.description ?? known?.description ?? null,
      taskType: entry.taskType ?? known?.taskType ?? null,
    });
  }
  return taken.size > 0 ? new Map([...held, ...taken]) : held;
}
