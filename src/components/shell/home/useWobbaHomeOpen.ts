import { useState } from 'react';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { useWobbaCapability, useWobbaHomeSnapshot } from '@/sync/personas/useHomeMode';
import { openWobba, refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { wobbaHomeSeed } from './wobbaHomeSeed';

export type OpenedWobba = { machineId: string; wobbaId: string; mainThreadId: string };

/** Opens a persona on its machine (by default, the machine's default one), and returns what to show meanwhile. */
export function useWobbaHomeOpen(machineId: string, wobbaId: string | undefined) {
  const capability = useWobbaCapability(machineId);
  const snapshot = useWobbaHomeSnapshot(machineId);
  const known = useWobbaStore(({ wobbas }) =>
    wobbas.find((wobba) => (wobbaId ? wobba.id === wobbaId : wobba.isDefault)),
  );
  const [lastOpened, setOpened] = useState<OpenedWobba | null>(null);

  const opened = lastOpened?.machineId === machineId ? lastOpened : null;
  const seed = wobbaHomeSeed({
    requestedWobbaId: wobbaId,
    snapshot,
    openedWobbaId: opened?.wobbaId,
    openedMainThreadId: opened?.mainThreadId,
    known,
  });
  const supported = capability === 'supported';

  const { error, loading, reload } = useKeyedLoad(
    machineId && [machineId, wobbaId, supported],
    async (_key, { signal }) => {
      // The saved persona is shown until the machine can be reached.
      if (!supported && seed.wobbaId) return;
      const result = await openForCurrentAccount(machineId, wobbaId, signal);
      if (!signal.aborted) setOpened(result);
    },
    { isLasting: true },
  );

  return { seed, supported, snapshot, error: loading ? null : error, retry: () => void reload() };
}

/**
 * Receiving the first profile after a sign-in counts as a change of account, which aborts all calls under
 * way. In that case this tries again.
 */
function openForCurrentAccount(
  machineId: string,
  wobbaId: string | undefined,
  signal: AbortSignal,
): Promise<OpenedWobba> {
  const accountId = storage.getState().profile.id;
  return openListed(machineId, wobbaId).catch((failure: unknown) => {
    if (signal.aborted || storage.getState().profile.id === accountId)
      throw failure || new Error('wobba-open failed');
    return openForCurrentAccount(machineId, wobbaId, signal);
  });
}

async function openListed(machineId: string, wobbaId: string | undefined): Promise<OpenedWobba> {
  // The list isn't needed to open a persona. If it fails to load, the sidebar reports it.
  await refreshWobbas(machineId, { fresh: true }).catch(() => {});
  const { id, mainThreadId } = await openWobba(machineId, wobbaId);
  if (!useWobbaStore.getState().wobbas.some((wobba) => wobba.id === id)) {
    await refreshWobbas(machineId).catch(() => {});
  }
  return { machineId, wobbaId: id, mainThreadId };
}
