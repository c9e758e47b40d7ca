/** Reads the state of a machine's software, starts its update and follows it. */
import { useEffect, useRef } from 'react';
import { useAction } from '@/hooks/useAction';
import { useActivePoll } from '@/hooks/useActivePoll';
import { useKeyedLoad } from '@/loading/useKeyedLoad';
import { fetchMachineUpdate, type MachineUpdateState, startMachineUpdate } from '@/sync/api/apiMachineUpdate';
import { isMachineUpdateInFlight } from '@/sync/machines/machineUpdateOperation';
import { t } from '@/text';

const POLL_MS = 5_000;

export function useMachineUpdate(machineId: string, enabled: boolean) {
  const loaded = useKeyedLoad(enabled ? machineId : null, (id) => fetchMachineUpdate(id));
  const { data: state, loading, reload, update } = loaded;
  const { run, isBusy } = useAction({ key: machineId, parallelRows: true });
  const inFlight = isMachineUpdateInFlight(state?.operation);
  const poll = () => {
    if (!loading) void reload({ force: false });
  };
  useActivePoll(poll, POLL_MS, inFlight);

  const shownId = useRef<string>(null);
  useEffect(() => {
    shownId.current = machineId;
    return () => {
      shownId.current = null;
    };
  }, [machineId]);

  return {
    /** Undefined until the first load has succeeded. A failed reload keeps the previous state. */
    state,
    inFlight,
    checking: isBusy('check'),
    starting: isBusy('start'),
    /** The outcome isn't reported if the machine is no longer shown. */
    check: (onChecked: (state: MachineUpdateState) => void) =>
      run(() => fetchMachineUpdate(machineId), {
        row: 'check',
        failureTitle: t('settings.checkUpdateFailed'),
        onDone: (answer) => {
          update(() => answer);
          if (shownId.current === machineId) onChecked(answer);
        },
      }),
    start: async (failureTitle: string) => {
      const isStarted = await run(() => startMachineUpdate(machineId), {
        row: 'start',
        failureTitle,
        onDone: () => reload(),
      });
      // The update may still be running: it was started elsewhere, or the answer to the request was lost.
      if (!isStarted) await reload();
    },
  };
}
