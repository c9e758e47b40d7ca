import { PageTitleBlock } from '@/components/ui/page/PageTitleBlock';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import { useMachine } from '@/sync/store/machineHooks';
import { machineName } from '@/utils/machineName';

/** While the chosen machine is off, the page works on another one. Nothing else on screen would tell which. */
export function InboxTitle({ title, machineId }: { title: string; machineId: string | undefined }) {
  const machine = useMachine(machineId);
  const isStandIn = useWobbaMachineId() !== machineId;
  return <PageTitleBlock title={title} subtitle={machine && isStandIn ? machineName(machine) : undefined} />;
}
