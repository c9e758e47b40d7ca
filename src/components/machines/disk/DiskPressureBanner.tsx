/** Warns that a machine's disk is filling up. */
import type { ReactElement } from 'react';
import { onDemand } from '@/components/ui/onDemand';
import { useDiskHint } from './useDiskHint';

const DiskPressureCard = onDemand(() => import('./DiskPressureCard').then((card) => card.DiskPressureCard));

export function DiskPressureBanner({
  machineId,
  mainThreadId,
  onOpenStorage,
  children,
}: {
  machineId: string | null | undefined;
  /** Where the agent can be asked for help. */
  mainThreadId?: string | null;
  /** Without the machine the storage page would show the chosen one, which may be another. */
  onOpenStorage?: (machineId: string) => void;
  /** A notice that waits until this one is gone. */
  children?: ReactElement | false;
}) {
  const hint = useDiskHint(machineId ?? '');
  if (!machineId || !hint) return children || null;
  return (
    <DiskPressureCard
      key={machineId}
      machineId={machineId}
      mainThreadId={mainThreadId}
      pressure={hint.pressure}
      onOpenStorage={onOpenStorage && (() => onOpenStorage(machineId))}
      onDismiss={hint.dismiss}
    />
  );
}
