/**
 * Lists the sessions of the machine that the user works with and of this device's own. The cached lists show at once, until
 * the machines' answers replace them.
 */

import { machineSelectionToPin, sessionListRefreshTargets } from '@/sync/machines/machineSelection';
import { captureAccount } from '@/sync/server/captureAccount';
import { errorText } from '@/utils/errorText';
import { InflightDedupe } from '@/utils/InflightDedupe';
import { frontendLog } from '@/utils/tauri';
import { whenIdle } from '@/utils/whenIdle';
import {
  cachedSessionListMachineIds,
  loadSessionListCache,
  saveSessionListCache,
} from '../cache/sessionListCache';
import { reconcileProjectArchives } from '../ops/projectArchive';
import { machineListSessionsOrThrow } from '../ops/sessionLists';
import { readSessionRow } from '../ops/sessionRow';
import { storage } from '../store/storage';
import type { StorageState } from '../store/types';
import type { FirstLoads } from './firstLoads';
import { InvalidateSync } from './invalidateSync';
import { pruneSessionsMissingFromList } from './sessionPruning';
import type { SyncMembers } from './syncMembers';

export function createSessionListRefresh(
  { finishFirstLoad }: Pick<FirstLoads, 'finishFirstLoad'>,
  sync: Pick<SyncMembers, 'encryption' | 'transcriptCursor' | 'transcriptSyncRunner'>,
) {
  const sessionsSync = new InvalidateSync(fetchSessions);
  /** Machines whose session list is shown, from the machine itself or from the cache. */
  const shownMachineIds = new Set<string>();
  let isFollowing = false;

  async function fetchSessions(): Promise<void> {
    const { setSessionsSyncing } = storage.getState();
    setSessionsSyncing(true);
    try {
      const lists = refreshTargets().map(refreshList);
      if (lists.length > 0) await Promise.race(lists);
      finishFirstLoad('sessionsSync');
      await Promise.all(lists);
    } finally {
      setSessionsSyncing(false);
    }
  }

  const requests = new InflightDedupe<void>();

  /** Never fails: the previous list of a machine that doesn't answer stays. */
  function refreshList(machineId: string): Promise<void> {
    // A machine's return may change the choice and also refresh all lists. One request serves both, but not a later event.
    setTimeout(() => requests.clear());
    return requests.run(machineId, () =>
      fetchMachineSessionList(machineId).catch((error) => {
        frontendLog(`📡 fetchSessions: ${machineId.slice(0, 12)} failed: ${errorText(error)}`, 'warn');
      }),
    );
  }

  async function fetchMachineSessionList(machineId: string): Promise<void> {
    const startedAt = Date.now();
    const { sessions: rowsAtRequestStart } = storage.getState();
    const isSameAccount = captureAccount();
    const sessions = await machineListSessionsOrThrow(machineId);
    shownMachineIds.add(machineId);
    storage.getState().applySessions(sessions, rowsAtRequestStart);
    pruneSessionsMissingFromList(sync, machineId, new Set(sessions.map(({ id }) => id)), rowsAtRequestStart);
    frontendLog(
      `📡 fetchSessions: ${machineId.slice(0, 12)} — ${sessions.length} sessions in ${Date.now() - startedAt}ms`,
    );
    const save = () => {
      if (isSameAccount()) saveSessionListCache(machineId, sessions, startedAt);
    };
    whenIdle(save, { key: `session-list-cache:${machineId}` });
    reconcileProjectArchives(machineId).catch((error) => {
      frontendLog(`Project archive reconciliation failed: ${errorText(error)}`, 'warn');
    });
  }

  /** Sessions that are in the store already are newer than the cache. */
  function showCachedLists(machineIds: readonly string[]): void {
    const { sessions } = storage.getState();
    const rows = machineIds
      .filter((machineId) => !shownMachineIds.has(machineId))
      .flatMap((machineId) => {
        shownMachineIds.add(machineId);
        return (loadSessionListCache(machineId) ?? []).flatMap((row) => readSessionRow(row, machineId) ?? []);
      })
      .filter(({ id }) => !sessions.has(id));
    if (rows.length > 0) storage.getState().applySessions(rows);
  }

  /** Shows all cached lists of the account, and from then on follows the choice of the machine. */
  function showSessionLists(): void {
    shownMachineIds.clear();
    showCachedLists(cachedSessionListMachineIds());
    if (isFollowing) return;
    isFollowing = true;
    followChosenMachine((machineId, isFirst) => {
      showCachedLists([machineId]);
      // The start itself refreshes the first one's list.
      if (!isFirst) void refreshList(machineId);
    });
  }

  return {
    sessionsSync,
    refreshSessions: () => sessionsSync.invalidateAndAwait(),
    /** Another machine than the chosen one may have conversations on screen, which would stay disconnected. */
    refreshSessionsOfReturned: (machineId: string): void => {
      sessionsSync.invalidate();
      const isListed = refreshTargets().includes(machineId);
      if (!isListed && knownSessionMachineIds().includes(machineId)) void refreshList(machineId);
    },
    showSessionLists,
  };
}

/** Chooses a machine as soon as there are any, and calls `onChosen` for each machine whose sessions are to be listed. */
function followChosenMachine(onChosen: (machineId: string, isFirst: boolean) => void): void {
  let followedId: string | undefined;
  const follow = () => {
    if (machineToPin()) {
      // Not within the current change, of which other subscribers have yet to be notified.
      queueMicrotask(pinMachine);
      return;
    }
    const [machineId] = refreshTargets();
    if (!machineId || machineId === followedId) return;
    const isFirst = followedId === undefined;
    followedId = machineId;
    onChosen(machineId, isFirst);
  };
  storage.subscribe((state, previous) => {
    const isSame =
      state.machines === previous.machines &&
      state.localSettings === previous.localSettings &&
      state.isDataReady === previous.isDataReady;
    if (!isSame) follow();
  });
  follow();
}

function refreshTargets(): string[] {
  return sessionListRefreshTargets({
    ...machineChoice(storage.getState()),
    sessionMachineIds: knownSessionMachineIds(),
  });
}

function machineChoice({ machines, localSettings, localMachineId }: StorageState) {
  return {
    machines: [...machines.values()],
    selectedMachineIdFilter: localSettings.selectedMachineIdFilter,
    localMachineId,
  };
}

function knownSessionMachineIds(): string[] {
  const ids = [...storage.getState().sessions.values()].flatMap(({ metadata }) => metadata?.machineId || []);
  return [...new Set(ids)].sort();
}

/** Until all machines are known, the chosen one may still turn up. */
function machineToPin(): string | null {
  const state = storage.getState();
  const mayTurnUp = Boolean(state.localSettings.selectedMachineIdFilter) && !state.isDataReady;
  return mayTurnUp ? null : machineSelectionToPin(machineChoice(state));
}

function pinMachine(): void {
  const machineId = machineToPin();
  if (machineId) storage.getState().applyLocalSettings({ selectedMachineIdFilter: machineId });
}
