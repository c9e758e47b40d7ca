/** The mounted sources of a machine, and the actions that are running on them. */
import { useEffect } from 'react';
import { type Action, useAction } from '@/hooks/useAction';
import { usePolledLoad } from '@/hooks/usePolledLoad';
import type { LoadRequest } from '@/loading/keyedLoader';
import type { KeyedLoad } from '@/loading/useKeyedLoad';
import { useReaderChanges } from '@/loading/useMachineReader';
import {
  inboxSourceLists,
  machineInboxConnectorTemplates,
  machineInboxSourceSessionsStrict,
  machineInboxSourceStatusStrict,
  machineInboxSubscriptionList,
} from '@/sync/ops/inboxSources';
import { WOBBA_ADOPT_CAPABILITY } from '@/sync/socket/daemonCapabilities';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import type { PersonaCatchUp } from './personaCatchUp';

const REFRESH_MS = 8000;

export type Rooms = Awaited<ReturnType<typeof loadRooms>>;

export type InboxRoomsState = {
  load: KeyedLoad<Rooms>;
  changes: Action;
  /** Moves one source at a time. Its rows are the sources. */
  moves: Action;
};

export function useInboxRooms(
  machineId: string | undefined,
  catchUpPersonas: PersonaCatchUp,
): InboxRoomsState {
  const load = usePolledLoad(machineId, loadRooms, { intervalMs: REFRESH_MS });
  useReaderChanges(inboxSourceLists, machineId, load.reload);
  const mounts = load.data?.mounts;
  const canAdopt = useDaemonSupports(machineId, WOBBA_ADOPT_CAPABILITY);
  useEffect(() => {
    if (!machineId || !canAdopt || !mounts) return;
    catchUpPersonas(
      machineId,
      mounts.map(({ sessionId }) => sessionId),
    );
  }, [machineId, canAdopt, mounts, catchUpPersonas]);
  return { load, changes: useAction({ parallelRows: true }), moves: useAction() };
}

async function loadRooms(machineId: string, request: LoadRequest) {
  const [mounts, statuses, subscriptions, templates] = await Promise.all([
    machineInboxSourceSessionsStrict(machineId, request),
    machineInboxSourceStatusStrict(machineId, request),
    // Platforms get their names from these two.
    machineInboxSubscriptionList(machineId, request),
    machineInboxConnectorTemplates(machineId, request),
  ]);
  const states = new Map(statuses.map(({ source, state }) => [source, state]));
  return { mounts, states, subscriptions, templates };
}
