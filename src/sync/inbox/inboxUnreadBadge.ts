/** How many of a machine's inbox rooms, the conversations into which its sources deliver, have something unread. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { withEntry } from '@/utils/mapEntries';
import { createSharedRuns } from '@/utils/sharedRuns';
import { startMachinePoll } from '../machines/machinePoll';
import { inboxSourceLists, machineInboxSourceSessionsStrict } from '../ops/inboxSources';
import { useStorage } from '../store/storage';
import type { StorageState } from '../store/types';

const REFRESH_MS = 60_000;
const NO_ROOMS: readonly string[] = [];

/** The ids of their sessions, by machine. */
const useInboxRooms = create<{ byMachine: ReadonlyMap<string, readonly string[]> }>()(() => ({
  byMachine: new Map(),
}));
const keepRoomsFresh = createSharedRuns(startRefreshing);

/** Without `enabled` it sends no request, and counts what is known. */
export function useInboxUnreadBadge(machineId: string | null | undefined, enabled = true): number {
  useEffect(() => {
    if (machineId && enabled) return keepRoomsFresh(machineId);
  }, [machineId, enabled]);
  // Each refresh brings a new list.
  const rooms = useInboxRooms(useShallow(({ byMachine }) => byMachine.get(machineId ?? '') ?? NO_ROOMS));
  return useStorage(({ sessions }) => countUnreadRooms(rooms, sessions));
}

export function countUnreadRooms(rooms: readonly string[], sessions: StorageState['sessions']): number {
  return rooms.filter((id) => sessions.get(id)?.unread).length;
}

function startRefreshing(machineId: string): () => void {
  const refresh = async () => {
    const rows = await machineInboxSourceSessionsStrict(machineId);
    const rooms = [...new Set(rows.map(({ sessionId }) => sessionId))].filter(Boolean);
    useInboxRooms.setState(({ byMachine }) => ({ byMachine: withEntry(byMachine, machineId, rooms) }));
  };
  // A machine that can't be reached keeps its rooms.
  const watch = (readSoon: () => void) => inboxSourceLists.subscribe(machineId, readSoon);
  return startMachinePoll(machineId, refresh, { everyMs: REFRESH_MS, watch }).stop;
}
