/** Decides on which machine a screen, a new session or the session list works. */
import { isMachineOnline, isMachineReachable, type PresentMachine } from '@/sync/machines/machinePresence';

type MachineId = string | null | undefined;

export type TargetMachineInput = {
  machines: readonly PresentMachine[];
  /** Always wins, even if no machine has this id. */
  explicitMachineId?: MachineId;
  /** The machine that the user has chosen on this device. */
  selectedMachineIdFilter?: MachineId;
  localMachineId?: MachineId;
  preferLocalMachine?: boolean;
  /** The last one used comes first. */
  recentMachineIds?: readonly string[];
  sessionMachineIds?: readonly string[];
};

export function resolveTargetMachineId(input: TargetMachineInput): string | undefined {
  const { machines, recentMachineIds = [] } = input;
  if (input.explicitMachineId) return input.explicitMachineId;

  const onlineIds = machines.filter((machine) => isMachineOnline(machine)).map((machine) => machine.id);
  const local = findMachine(machines, input.localMachineId)?.id;
  const selected = findMachine(machines, input.selectedMachineIdFilter)?.id;

  if (input.preferLocalMachine && local) return local;
  if (selected && (onlineIds.length === 0 || onlineIds.includes(selected))) return selected;
  return (
    recentMachineIds.find((id) => findMachine(machines, id)) ??
    local ??
    // Read only here: callers may go through all sessions for it.
    input.sessionMachineIds?.find((id) => onlineIds.includes(id)) ??
    onlineIds[0] ??
    machines[0]?.id
  );
}

export type SelectedMachineInput = Pick<
  TargetMachineInput,
  'machines' | 'selectedMachineIdFilter' | 'localMachineId'
>;

/** The machine to write into the device's machine choice, so that one is chosen as soon as there are any. */
export function machineSelectionToPin(input: SelectedMachineInput): string | null {
  const { machines, selectedMachineIdFilter, localMachineId } = input;
  if (findMachine(machines, selectedMachineIdFilter)) return null;
  const machine =
    findMachine(machines, localMachineId) ??
    machines.find((candidate) => isMachineOnline(candidate)) ??
    machines[0];
  return machine?.id ?? null;
}

/** The machine of the persona screens; empty while it isn't known yet. */
export function resolveWobbaMachineId(input: SelectedMachineInput & { machinesReady?: boolean }): string {
  const { machines, selectedMachineIdFilter: selected, localMachineId, machinesReady = true } = input;
  if (selected && findMachine(machines, selected)) return selected;
  // Another machine was chosen and may still turn up in the list.
  if (!machinesReady && selected && selected !== localMachineId) return '';
  return (
    resolveTargetMachineId({ machines, selectedMachineIdFilter: selected, localMachineId }) ??
    localMachineId ??
    ''
  );
}

/** The machines whose session lists are to be fetched: the target, and this device's own. */
export function sessionListRefreshTargets(input: TargetMachineInput): string[] {
  const { machines, localMachineId } = input;
  const isReachable = (id: MachineId) => {
    const machine = findMachine(machines, id);
    return machine !== undefined && isMachineReachable(machine, localMachineId);
  };
  const targets = new Set([resolveTargetMachineId(input), localMachineId]);
  return [...targets].flatMap((id) => (id && isReachable(id) ? id : []));
}

function findMachine(machines: readonly PresentMachine[], id: MachineId): PresentMachine | undefined {
  return machines.find((machine) => machine.id === id);
}
