/** Tells whether a computer that was let into the account is still on its way, or has not come. */
import { useEffect, useState } from 'react';
import { isMachineOnline } from '@/sync/machines/machinePresence';
import { useFromMachines } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import type { Machine } from '@/sync/store/types';

export type Arrival = 'awaited' | 'late';

type AwaitedComputer = {
  /** The computers that were online before the approval, since a new one may be faster than the answer. */
  known: readonly string[];
  state: Arrival;
};

/** Computers connect within seconds. */
const LATE_AFTER_MS = 30_000;

export function useComputerArrival(): {
  state: Arrival | null;
  /** Returns the result of the approval, after which the computer is awaited. */
  awaitAfter: (approval: Promise<boolean>) => Promise<boolean>;
} {
  const [awaited, setAwaited] = useState<AwaitedComputer | null>(null);
  const hasCome = useFromMachines((machines) =>
    onlineIds(machines).some((id) => awaited !== null && !awaited.known.includes(id)),
  );
  useEffect(() => {
    if (hasCome) return setAwaited(null);
    if (awaited?.state !== 'awaited') return;
    const timer = setTimeout(() => setAwaited({ ...awaited, state: 'late' }), LATE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [awaited, hasCome]);
  return {
    state: awaited?.state ?? null,
    awaitAfter: async (approval) => {
      const known = onlineIds(storage.getState().machines.values());
      const isApproved = await approval;
      if (isApproved) setAwaited({ known, state: 'awaited' });
      return isApproved;
    },
  };
}

const onlineIds = (machines: Iterable<Machine>): string[] =>
  [...machines].flatMap((machine) => (isMachineOnline(machine) ? machine.id : []));
