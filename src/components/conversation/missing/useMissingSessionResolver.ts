/** Finds a conversation that is opened by its id alone: on this device first, then on the user's machines. */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useLayoutEffect, useState } from 'react';
import { forgetRecentSession, loadRecentSession, rememberRecentSession } from '@/sync/cache/recentSessions';
import { forgetExplicitSession, holdExplicitSession } from '@/sync/engine/sessionPruning';
import { machineProbeSession } from '@/sync/ops/sessionLists';
import { readSessionRow } from '@/sync/ops/sessionRow';
import { type MissingSessionView, resolveSessionAcrossMachines } from '@/sync/sessionExistence';
import { useAllMachines } from '@/sync/store/machineHooks';
import { useIsDataReady } from '@/sync/store/settingsHooks';
import { storage } from '@/sync/store/storage';
import type { Session } from '@/sync/store/types';
import { isMachineOnline } from '@/utils/machineUtils';
import { routeMachineFilter } from '../routes/routeMachineFilter';
import { searchForSession } from './searchForSession';

/** `view` counts only while there is no session. */
export function useMissingSessionResolver(sessionId: string, session: Session | null) {
  const routeMachineId = routeMachineFilter(useLocalSearchParams());
  const isSearching = useIsDataReady() && !session;
  const online = useAllMachines().flatMap((machine) => (isMachineOnline(machine) ? machine.id : []));
  const [retries, setRetries] = useState(0);
  /** A search begins anew when any of this changes. */
  const search = JSON.stringify([sessionId, online.sort(), retries]);
  const [shown, setShown] = useState<{ search: string; view: MissingSessionView } | null>(null);

  useLayoutEffect(() => {
    const { sessions, applySessions } = storage.getState();
    const cached = sessions.has(sessionId) ? null : loadRecentSession(sessionId);
    const row = cached && readSessionRow(cached, cached.metadata?.machineId ?? '');
    if (row) applySessions([row]);
    return holdExplicitSession(sessionId);
  }, [sessionId]);

  const version = session && `${session.updatedAt}:${session.metadataVersion}`;
  useEffect(() => {
    const held = version && storage.getState().sessions.get(sessionId);
    if (held) rememberRecentSession(held);
  }, [sessionId, version]);

  useEffect(() => {
    if (!isSearching) return;
    return searchForSession(
      () => askMachines(sessionId, routeMachineId),
      (view) => setShown({ search, view }),
    );
  }, [isSearching, sessionId, routeMachineId, search]);

  const view: MissingSessionView = shown?.search === search ? shown.view : 'resolving';
  return { view, retry: () => setRetries(retries + 1) };
}

async function askMachines(sessionId: string, explicitMachineId: string | undefined) {
  const { machines, localMachineId, applySessions } = storage.getState();
  const result = await resolveSessionAcrossMachines({
    sessionId,
    machines: [...machines.values()],
    explicitMachineId,
    localMachineId,
    isOnline: (machine) => isMachineOnline(machine),
    probe: machineProbeSession,
  });
  if (result.kind === 'found') {
    const row = readSessionRow(result.session, result.machineId);
    if (!row) return 'unknown';
    applySessions([row]);
  } else if (result.kind === 'notFound') {
    forgetRecentSession(sessionId);
    forgetExplicitSession(sessionId);
  }
  return result.kind;
}
