type MachineId = string | null | undefined;

/** Whether the machine is this device. False when neither id is known. */
export function isLocalMachineTarget(machineId: MachineId, localMachineId: MachineId): boolean {
  return Boolean(machineId) && machineId === localMachineId;
}
