/**
 * Hooks for sessions. Selectors run on every write to the store, also for each streamed piece of text, so every derived list
 * is memoised by the records it comes from.
 */
import { useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { rememberEach } from '@/utils/remember';
import { selectSessionAwaitingTailOutput, selectSessionBackgroundRunCount } from '../session/runtimeState';
import type { Metadata } from '../session/sessionMetadata';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import { EMPTY_CHAT_ITEMS, EMPTY_MACHINE_IDS, EMPTY_SESSIONS, EMPTY_SUBMISSIONS } from './emptyRecords';
import { deriveSessionListItems, type SessionListItem } from './sessionList';
import { useStorage } from './storage';
import type { Session, StorageState } from './types';

type Sessions = StorageState['sessions'];
type Transcripts = StorageState['sessionMessages'];

const NO_TIMES: ReadonlyMap<string, number> = new Map();

export function useSession(sessionId: string): Session | null {
  return useStorage(useShallow((state) => state.sessions.get(sessionId) ?? null));
}

/** A session's row never contains live text. */
export const useSessionWithoutStreaming = useSession;

export function useSessionMetadata(sessionId: string): Metadata | null {
  return useStorage(useShallow((state) => state.sessions.get(sessionId)?.metadata ?? null));
}

export function useSessionHomeDir(sessionId: string): string | undefined {
  return useStorage((state) => state.sessions.get(sessionId)?.metadata?.homeDir);
}

export function useSessionControlledByUser(sessionId: string): boolean {
  return useStorage((state) => state.sessions.get(sessionId)?.agentState?.controlledByUser === true);
}

export function useSessionBackgroundRunCount(sessionId: string): number | null {
  return useStorage((state) => {
    const session = state.sessions.get(sessionId);
    return session ? selectSessionBackgroundRunCount(session) : null;
  });
}

/** Whether the user waits for output and nothing on screen indicates it yet. */
export function useSessionAwaitingTailOutput(sessionId: string | null | undefined): boolean {
  return useStorage((state) => {
    if (!sessionId) return false;
    return selectSessionAwaitingTailOutput({
      session: state.sessions.get(sessionId),
      submissions: state.sessionSubmissions.get(sessionId) ?? EMPTY_SUBMISSIONS,
      chatItems: state.sessionMessages.get(sessionId)?.chatItems ?? EMPTY_CHAT_ITEMS,
    });
  });
}

/** The most recently updated first. */
export function useAllSessions(): readonly Session[] {
  return useList((state) => (state.isDataReady ? byUpdate(state.sessions) : EMPTY_SESSIONS));
}

/** Null until the first load is over. */
export function useSessions(): readonly SessionListItem[] | null {
  return useList((state) => (state.isDataReady ? deriveSessionListItems(state.sessions) : null));
}

/** In the order of the ids; those without a session are left out. */
export function useSessionsByIds(ids: readonly string[]): readonly Session[] {
  return useList((state) =>
    state.isDataReady && ids.length > 0 ? sessionsByIds(state.sessions)(ids) : EMPTY_SESSIONS,
  );
}

export function useSessionMachineIds(): readonly string[] {
  return useList((state) => (state.isDataReady ? machineIds(state.sessions) : EMPTY_MACHINE_IDS));
}

export function useSessionsSyncing(): boolean {
  return useStorage((state) => state.sessionsSyncing);
}

/** When the user last wrote in each session, as far as its transcript is resident. */
export function useSessionLastMessageTimes(ids: readonly string[]): ReadonlyMap<string, number> {
  return useStorage(
    useShallow((state) =>
      state.isDataReady && ids.length > 0 ? lastMessageTimes(state.sessionMessages)(ids) : NO_TIMES,
    ),
  );
}

/** Returns the same list until its members change. `useShallow` would copy both lists to compare them. */
function useList<List extends readonly unknown[] | null>(select: (state: StorageState) => List): List {
  const [keep] = useState(() => {
    let previous: List | undefined;
    return (list: List): List => {
      if (previous === undefined || !hasSameMembers(previous, list)) previous = list;
      return previous;
    };
  });
  return useStorage((state) => keep(select(state)));
}

function hasSameMembers(one: readonly unknown[] | null, other: readonly unknown[] | null): boolean {
  if (one === other || !one || !other) return one === other;
  return one.length === other.length && one.every((member, index) => member === other[index]);
}

const byUpdate = rememberEach((sessions: Sessions) =>
  [...sessions.values()].sort((a, b) => b.updatedAt - a.updatedAt),
);

const sessionsByIds = rememberEach((sessions: Sessions) =>
  rememberEach((ids: readonly string[]) => {
    const found: Session[] = [];
    for (const id of ids) {
      const session = sessions.get(id);
      if (session) found.push(session);
    }
    return found;
  }),
);

const machineIds = rememberEach((sessions: Sessions) => {
  const ids = new Set<string>();
  for (const { metadata } of sessions.values()) {
    if (metadata?.machineId) ids.add(metadata.machineId);
  }
  return [...ids].sort();
});

const lastMessageTimes = rememberEach((transcripts: Transcripts) =>
  rememberEach((ids: readonly string[]) => {
    const times = new Map<string, number>();
    for (const id of ids) {
      const transcript = transcripts.get(id);
      const time = transcript && newestUserTextTime(transcript.messages);
      if (time !== undefined) times.set(id, time);
    }
    return times;
  }),
);

const newestUserTextTime = rememberEach(
  (messages: readonly DisplayMessage[]) => messages.findLast(({ kind }) => kind === 'user-text')?.createdAt,
);
