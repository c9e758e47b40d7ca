/** The list that a reader returns for a machine, kept up to date with all changes, whoever makes them. */
import { useEffect } from 'react';
import type { MachineReader } from './machineReader';
import { type KeyedLoad, type KeyedLoadOptions, useKeyedLoad } from './useKeyedLoad';

export function useMachineReader<Data>(
  reader: MachineReader<Data>,
  machineId: string | null | undefined,
  { part, ...options }: KeyedLoadOptions<NoInfer<Data>> & { part?: string } = {},
): KeyedLoad<Data> {
  const load = useKeyedLoad(
    machineId ? [machineId, part] : null,
    ([id, of], { force }) => reader.read(id, { part: of, force }),
    { initialData: machineId ? reader.cached(machineId, part) : undefined, ...options },
  );
  useReaderChanges(reader, machineId, load.reload);
  return load;
}

/** Reloads whatever a view derives from the reader's list. */
export function useReaderChanges(
  reader: Pick<MachineReader<unknown>, 'subscribe'>,
  machineId: string | null | undefined,
  reload: (options: { force: boolean }) => unknown,
): void {
  useEffect(() => {
    if (machineId) return reader.subscribe(machineId, () => void reload({ force: false }));
  }, [reader, machineId, reload]);
}
