type MachineId = string | null | undefined;

/** The machine is this very device. Two machines that nobody knows are not the same. */
export function isLocalMachineTarget(machineId: MachineId, localMachineId: MachineId): boolean {
  return Boolean(machineId) && machineId === localMachineId;
}
