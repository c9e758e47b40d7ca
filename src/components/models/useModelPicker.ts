import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { useAction } from '@/hooks/useAction';
import type { MachineModels } from './machineModels';

/** What an open model picker shows: the list as it is now. Opening it asks the machine for changes. */
export function useModelPicker(source: MachineModels) {
  const { models, defaultModelId } = useStore(source.list);
  const [isAsking, setAsking] = useState(true);
  const [hasFailed, setFailed] = useState(false);
  const refreshing = useAction();
  useEffect(() => {
    // The list that the conversation has stays when the machine does not answer.
    void source
      .load()
      .catch(() => {})
      .finally(() => setAsking(false));
  }, [source]);

  const { refresh } = source;
  return {
    models,
    defaultModelId,
    /** There may be models; the machine has not said yet. */
    isLoading: isAsking && models.length === 0,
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
