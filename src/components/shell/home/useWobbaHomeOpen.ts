import { useEffect, useEffectEvent, useState } from 'react';
import { apiSocket } from '@/sync/apiSocket';
import { useWobbaCapability, useWobbaHomeSnapshot } from '@/sync/personas/useHomeMode';
import { openWobba, refreshWobbas } from '@/sync/personas/wobbaRefresh';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { PAGE_LOAD_TIMEOUT_MS, withLoadTimeout } from '@/utils/loadError';
import { wobbaHomeSeed } from './wobbaHomeSeed';

export type OpenedWobba = { machineId: string; wobbaId: string; mainThreadId: string };

/** Opens a persona on its machine (the default one, without an id) and tells what to show meanwhile. */
export function useWobbaHomeOpen(machineId: string, wobbaId: string | undefined) {
  const capability = useWobbaCapability(machineId);
  const snapshot = useWobbaHomeSnapshot(machineId);
  const known = useWobbaStore(({ wobbas }) =>
    wobbas.find((wobba) => (wobbaId ? wobba.id === wobbaId : wobba.isDefault)),
  );
  const [lastOpened, setOpened] = useState<OpenedWobba | null>(null);
  const [error, setError] = useState<unknown>(null);
  const [retries, setRetries] = useState(0);

  const opened = lastOpened?.machineId === machineId ? lastOpened : null;
  const seed = wobbaHomeSeed({
    isRootHome: !wobbaId,
    capability,
    snapshot,
    openedWobbaId: opened?.wobbaId,
    openedMainThreadId: opened?.mainThreadId,
    known,
  });
  const supported = capability === 'supported';
  const isOffline = useEffectEvent(() => seed.offline);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a retry, and a machine that is back, open it again
  useEffect(() => {
    // Also when nothing is opened: the failure was that of another machine, or saved history takes its place.
    setError(null);
    if (!machineId || isOffline()) return;
    let isCurrent = true;
    const accountId = storage.getState().profile.id;
    withLoadTimeout(openListed(machineId, wobbaId), PAGE_LOAD_TIMEOUT_MS).then(
      (result) => isCurrent && setOpened(result),
      (failure: unknown) => {
        if (!isCurrent) return;
        // The first profile after a sign-in counts as a change of account, which ends every call that is under way.
        if (storage.getState().profile.id !== accountId) setRetries((count) => count + 1);
        else setError(failure || new Error('wobba-open failed'));
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [machineId, wobbaId, supported, retries]);

  useEffect(() => {
    if (error) return apiSocket.onReconnected(() => setRetries((count) => count + 1));
  }, [error]);

  return { seed, supported, snapshot, error, retry: () => setRetries((count) => count + 1) };
}

async function openListed(machineId: string, wobbaId: string | undefined): Promise<OpenedWobba> {
  await refreshWobbas(machineId, { fresh: true });
  const { id, mainThreadId } = await openWobba(machineId, wobbaId);
  if (!useWobbaStore.getState().wobbas.some((wobba) => wobba.id === id)) await refreshWobbas(machineId);
  return { machineId, wobbaId: id, mainThreadId };
}
