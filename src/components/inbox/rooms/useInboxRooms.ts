/** What the page knows of a machine's mounted sources, and what it is busy with. */
import { useEffect } from 'react';
import { type Action, useAction } from '@/hooks/useAction';
import { usePolledLoad } from '@/hooks/usePolledLoad';
import type { KeyedLoad } from '@/loading/useKeyedLoad';
import {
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
  /** One at a time. Its rows are the sources. */
  moves: Action;
};

export function useInboxRooms(
  machineId: string | undefined,
  catchUpPersonas: PersonaCatchUp,
): InboxRoomsState {
  const load = usePolledLoad(machineId, loadRooms, { intervalMs: REFRESH_MS });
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

async function loadRooms(machineId: string) {
  const [mounts, statuses, subscriptions, templates] = await Promise.all([
    machineInboxSourceSessionsStrict(machineId),
    machineInboxSourceStatusStrict(machineId),
    // Without these two, platforms have no name.
    machineInboxSubscriptionList(machineId),
    machineInboxConnectorTemplates(machineId),
  ]);
  const states = new Map(statuses.map(({ source, state }) => [source, state]));
  return { mounts, states, subscriptions, templates };
}
