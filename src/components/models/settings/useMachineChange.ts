import { useAction } from '@/hooks/useAction';
import { type MachineAnswer, unwrapOrThrow } from '@/sync/ops/envelope';
import { t } from '@/text';

export type MachineChanges = {
  /** `onSaved` is called before the section reloads. */
  run: (operation: () => Promise<MachineAnswer>, onSaved?: () => void) => Promise<boolean>;
  busy: boolean;
};

/** Changes a section of a machine's settings, one change at a time. Failures are shown in an alert with this title. */
export function useMachineChange(failureTitle: string, reload: () => Promise<unknown>): MachineChanges {
  const { run, busy } = useAction();
  return {
    busy,
    run: (operation, onSaved) =>
      run(async () => unwrapOrThrow(await operation(), t('i18nSettings.operationFailed')), {
        failureTitle,
        onDone: () => {
          onSaved?.();
          return reload();
        },
      }),
  };
}
