import { MachineDetailPanel } from './MachineDetailPanel';

export function MachineDetailScreen() {
  return <MachineDetailPanel />;
}
