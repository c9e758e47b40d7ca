/** Warns that a machine's disk is almost full. */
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
  /** The conversation in which the user can ask the agent for help. */
  mainThreadId?: string | null;
  /** The storage page gets the machine's id, since it would otherwise show the chosen machine. */
  onOpenStorage?: (machineId: string) => void;
  /** Another notice, which is shown while there is no warning. */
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
