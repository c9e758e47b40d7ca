/** The resident transcripts: their messages, the state of their paging, and which of them stay in memory. */
import { shallow } from 'zustand/shallow';
import { withDefaults } from '@/sync/settings/records';
import { withEntry, withoutEntry } from '@/utils/mapEntries';
import { isMutableTool } from '../transcript/items/toolTraits';
import { rowsBeingRead } from '../transcript/loadRules/liveSubscription';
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

/**
 * Builds the actions on the store's set and get. Records go through writeTranscriptMessages, which
 * changes the reducer state in place and returns a new transcript. Flags, paging and task
 * lifecycles go through changeTranscript, which publishes only real differences. A reset replaces
 * the transcript, while an eviction empties it and leaves its entry in the map.
 */
export function createTranscriptActions(set: StorageSet, get: StorageGet): TranscriptActions {
  /** Creates the transcript of a session that has none yet. */
  function changeTranscript(
    sessionId: string,
    change: (current: SessionMessages) => Partial<SessionMessages>,
  ): void {
    const current = get().sessionMessages.get(sessionId);
    const base = current ?? createEmptySessionMessages();
    const transcript = { ...base, ...change(base) };
    // Identical fields publish nothing. A session without a transcript gets past this even with an
    // empty change, since its new record still has to be stored.
    if (current && shallow(current, transcript)) return;
    set(({ sessionMessages }) => ({ sessionMessages: withEntry(sessionMessages, sessionId, transcript) }));
  }

  return {
    upsertSessionMessages: (sessionId, records, options = {}) => {
      // The set below builds on these two maps, not on the state at that time, so a write to them
      // in between would be lost.
      const { sessions, sessionMessages } = get();
      const session = sessions.get(sessionId);
      const current = sessionMessages.get(sessionId);
      const { transcript, result } = writeTranscriptMessages(
        current,
        session,
        records,
        { ...options, readRowIds: rowsBeingRead(sessionId) },
        Date.now(),
      );
      const withUsage = session && withTranscriptUsage(session, transcript.reducerState);
      // The transcript and its usage go out in one update, so no subscriber sees one without the
      // other. The sessions map keeps its identity when the usage is already known.
      set({
        sessionMessages: withEntry(sessionMessages, sessionId, transcript),
        sessions: withUsage && withUsage !== session ? withEntry(sessions, sessionId, withUsage) : sessions,
      });
      return result;
    },

    applySessionMessagesLocal: (sessionId, records, hasOlderMessages, options) => {
      // As a page boundary, the write takes in records from before the window, which a live write
      // would drop, and leaves liveWriteCount as it is.
      const result = get().upsertSessionMessages(sessionId, records, { ...options, pageBoundary: true });
      changeTranscript(sessionId, (current) => ({
        isLoaded: isLoadedAfterWrite(current),
        hasOlderMessages,
        isLoadingOlder: false,
      }));
      return result;
    },

    removeOptimisticUserMessage: (sessionId, localId) => {
      const current = get().sessionMessages.get(sessionId);
      if (!current) return;
      const { messageIds, messages, tracerState } = current.reducerState;
      const rowId = messageIds.get(localId) ?? '';
      const row = messages.get(rowId);
      // Once the transcript's own copy has arrived, the message must not be removed.
      if (row?.role !== 'user' || !row.meta?.deliveryState) return;
      // The reducer state stays in use, so the message must leave it too. These edits happen in
      // place and notify nobody; the new list and map from layOutMessages make changeTranscript
      // publish.
      messageIds.delete(localId);
      messages.delete(rowId);
      tracerState.processedIds.delete(localId);
      const rest = current.messages.filter(({ id }) => id !== rowId);
      changeTranscript(sessionId, () => layOutMessages(current, rest));
    },

    updateMessagesPagination: (sessionId, change) =>
      changeTranscript(sessionId, (current) => withDefaults(current, change)),
    setSessionMessagesStatus: (sessionId, change) =>
      changeTranscript(sessionId, (current) => withDefaults(current, change)),
    beginSessionMessagesFetch: (sessionId) => changeTranscript(sessionId, beginFetch),
    endSessionMessagesFetch: (sessionId, outcome) =>
      changeTranscript(sessionId, (current) => endFetch(current, outcome)),

    // Also forgets the older end and the task lifecycles, which an eviction keeps.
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
        // The other sessions keep their transcript objects, so selectors on those see no change.
        set(({ sessionMessages }) => ({
          sessionMessages: new Map(
            [...sessionMessages].map(([id, current]) => [
              id,
              evicted.includes(id) ? emptied(current) : current,
            ]),
          ),
        }));
      }
      return evicted;
    },

    applyTaskLifecycle: (sessionId, entry) => get().applyTaskLifecycles(sessionId, [entry]),
    applyTaskLifecycles: (sessionId, entries) => {
      // Without this, an empty list would create a transcript for a session that has none.
      if (entries.length === 0) return;
      changeTranscript(sessionId, ({ taskLifecycle }) => ({
        taskLifecycle: mergeTaskLifecycles(taskLifecycle, entries),
      }));
    },

    isMutableToolCall: (sessionId, toolCallId) => {
      const transcript = get().sessionMessages.get(sessionId);
      // Only messages in the window can be found. After an eviction the answer is therefore true,
      // even for a tool that only reads.
      const rowId = transcript?.reducerState.toolIdToMessageId.get(toolCallId) ?? '';
      const message = transcript?.messagesMap.get(rowId);
      // A call of which nothing is known may have changed anything.
      return message?.kind !== 'tool-call' || !message.tool.name || isMutableTool(message.tool.name);
    },
  };
}

/** Keeps what is known about the transcript, so that it can be read again from where it stood. */
function emptied(transcript: SessionMessages): SessionMessages {
  // The reducer state has to go with the messages, or it would still know records that are no
  // longer shown. A later live record leaves isCachePlaceholder true; a write from the network
  // clears it.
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
  current: SessionMessages['taskLifecycle'],
  entries: readonly TaskLifecycleEntry[],
): SessionMessages['taskLifecycle'] {
  // Asked before the current map, so that a second entry for the same task in one batch builds on
  // the first.
  const taken = new Map<string, TaskLifecycleEntry>();
  for (const entry of entries) {
    const known = taken.get(entry.taskId) ?? current.get(entry.taskId);
    // Equal times let the later entry win: with 5 known, an entry at 4 is skipped and another at 5
    // is taken.
    if (known && known.updatedAt > entry.updatedAt) continue;
    // A field that the newer entry leaves null keeps its known value: startedAt null after a known
    // 100 stays 100.
    taken.set(entry.taskId, {
      ...entry,
      startedAt: entry.startedAt ?? known?.startedAt ?? null,
      completedAt: entry.completedAt ?? known?.completedAt ?? null,
      summary: entry.summary ?? known?.summary ?? null,
      description: entry.description ?? known?.description ?? null,
      taskType: entry.taskType ?? known?.taskType ?? null,
    });
  }
  // When no entry was accepted, the same map goes back, so changeTranscript finds no difference in
  // an existing transcript.
  return taken.size > 0 ? new Map([...current, ...taken]) : current;
}
