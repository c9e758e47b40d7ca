import { useCardMachineSync } from '@/attention/useCardSync';
import { isMachineReachable } from '@/sync/machines/machinePresence';
import { useFromMachines, useLocalMachineId } from '@/sync/store/machineHooks';

/** Keeps the cards of every machine that can be reached fresh while the app runs. Draws nothing. */
export function DecisionCardFleetSync() {
  const localMachineId = useLocalMachineId();
  const reachableIds = useFromMachines((machines) =>
    machines.flatMap((machine) => (isMachineReachable(machine, localMachineId) ? machine.id : [])),
  );
  return reachableIds.map((id) => <MachineCardSync key={id} machineId={id} />);
}

function MachineCardSync({ machineId }: { machineId: string }) {
  useCardMachineSync(machineId);
  return null;
}
