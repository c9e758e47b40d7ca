/** Warns that a machine's disk is filling up. */
import { onDemand } from '@/components/ui/onDemand';
import { useDiskHint } from './useDiskHint';

const DiskPressureCard = onDemand(() => import('./DiskPressureCard').then((card) => card.DiskPressureCard));

export function DiskPressureBanner({
  machineId,
  mainThreadId,
  onOpenStorage,
}: {
  machineId: string | null | undefined;
  /** Where the agent can be asked for help. */
  mainThreadId?: string | null;
  /** Without the machine the storage page would show the chosen one, which may be another. */
  onOpenStorage?: (machineId: string) => void;
}) {
  const hint = useDiskHint(machineId ?? '');
  if (!machineId || !hint) return null;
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
