import { useAction } from '@/hooks/useAction';
import { type MachineAnswer, unwrapOrThrow } from '@/sync/ops/envelope';
import { t } from '@/text';
import { isUnansweredChange } from '@/utils/rpcError';

export type MachineChanges = {
  /** `onSaved` is called before the section reloads. */
  run: (operation: () => Promise<MachineAnswer>, onSaved?: () => void) => Promise<boolean>;
  busy: boolean;
};

/** Changes a section of a machine's settings, one change at a time. Failures are shown in an alert with this title. */
export function useMachineChange(failureTitle: string, reload: () => Promise<unknown>): MachineChanges {
  const { run, busy } = useAction();
  const change = async (operation: () => Promise<MachineAnswer>) => {
    try {
      return unwrapOrThrow(await operation(), t('i18nSettings.operationFailed'));
    } catch (failure) {
      // The change may have been made all the same.
      if (isUnansweredChange(failure)) void reload();
      throw failure;
    }
  };
  return {
    busy,
    run: (operation, onSaved) =>
      run(() => change(operation), {
        failureTitle,
        onDone: () => {
          onSaved?.();
          return reload();
        },
      }),
  };
}
