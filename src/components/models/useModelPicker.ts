import { useState } from 'react';
import { useAction } from '@/hooks/useAction';
import { useMachineModels } from '@/hooks/useMachineModels';
import { machineListModels, machineRefreshProxyProfiles } from '@/sync/ops/modelLists';

/** The state of an open model picker. */
export function useModelPicker(machineId: string | undefined) {
  const { load, list } = useMachineModels(machineId);
  const { loading, error, reload } = load;
  const [hasFailed, setFailed] = useState(false);
  const refreshing = useAction();
  const isEmpty = list.models.length === 0;
  const refresh = async (id: string) => {
    const answer = await machineRefreshProxyProfiles(id);
    await machineListModels(id);
    return answer;
  };
  return {
    ...list,
    /** Whether the first list is still loading. */
    isLoading: loading && isEmpty && !error,
    /** Set if the machine didn't answer and there is no earlier list. */
    failure: error && isEmpty ? { error, onRetry: () => reload() } : null,
    /** Makes the machine load the platform's models again. Undefined without a machine. */
    refresh: machineId
      ? () => {
          setFailed(false);
          return refreshing.run(() => refresh(machineId), { onFailure: () => setFailed(true) });
        }
      : undefined,
    isRefreshing: refreshing.busy,
    hasFailed,
  };
}
