import { useState } from 'react';
import { keyId } from '@/loading/useKeyedInstance';
import { createKeyQueue } from '@/utils/keyQueue';
import { withEntry, withoutEntry } from '@/utils/mapEntries';

type Pressed = { enabled: boolean };

/**
 * The switches of a list that were pressed, until the machine has answered. They are laid over the list: one that was
 * loaded before the press would undo them.
 */
export function usePressedSwitches(machineId: string | undefined) {
  const [pressed, setPressed] = useState<ReadonlyMap<string, Pressed>>(new Map());
  const [queue] = useState(createKeyQueue);
  const rowOf = (id: string) => keyId([machineId, id]);
  return {
    /** Undefined for a switch that shows what the list says. */
    pressedTo: (id: string): boolean | undefined => pressed.get(rowOf(id))?.enabled,
    /** Returns the function that releases the switch, unless it was pressed again meanwhile. */
    press: (id: string, enabled: boolean): (() => void) => {
      const row = rowOf(id);
      const press: Pressed = { enabled };
      setPressed((current) => withEntry(current, row, press));
      return () =>
        setPressed((current) => (current.get(row) === press ? withoutEntry(current, row) : current));
    },
    /** Each press on a switch waits for the one before it, so that the last one counts. */
    inTurn: <T>(id: string, change: () => Promise<T>): Promise<T> => queue.run(rowOf(id), change),
  };
}
