import { useState } from 'react';

/**
 * Whether another machine was chosen since the details of a source were opened. A source with the same id there must
 * not replace them.
 */
export function useIsOtherMachine(machineId: string | undefined, openSourceId: string | null): boolean {
  const [openedOn, setOpenedOn] = useState(machineId);
  const isOther = !!openedOn && openedOn !== machineId;
  if (openedOn !== machineId && !(openSourceId && isOther)) setOpenedOn(machineId);
  return isOther;
}
