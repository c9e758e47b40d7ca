import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useAction } from '@/hooks/useAction';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import type { MachineModels } from './machineModels';

/** What an open model picker shows: the list as it is now. Opening it asks the machine for changes. */
export function useModelPicker(source: MachineModels) {
  const { models, defaultModelId, systemDefaultModelId } = useStore(source.list);
  const [isAsking, setAsking] = useState(true);
  const [loadError, setLoadError] = useState<unknown>(null);
  const [hasFailed, setFailed] = useState(false);
  const refreshing = useAction();
  useEffect(() => {
    void source
      .load()
      .catch(setLoadError)
      .finally(() => setAsking(false));
  }, [source]);
  const retry = () => source.load().then(() => setLoadError(null), setLoadError);
  useMachineReturn(loadError === null ? null : source.machineId, retry);

  const { refresh } = source;
  return {
    models,
    defaultModelId,
    systemDefaultModelId,
    /** There may be models; the machine has not said yet. */
    isLoading: isAsking && models.length === 0,
    /** The machine did not answer, and no list is there from before. */
    failure: loadError !== null && models.length === 0 ? { error: loadError, onRetry: retry } : null,
    refresh:
      refresh &&
      (() => {
        setFailed(false);
        void refreshing.run(refresh, { onFailure: () => setFailed(true) });
      }),
    isRefreshing: refreshing.busy,
    hasFailed,
  };
}
