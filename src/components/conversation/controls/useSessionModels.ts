import { useEffect } from 'react';
import { useKeyedLoad } from '@/hooks/useKeyedLoad';
import type { ModelList } from '@/sync/ops/models';

/** Conversations open before their models are known, and without the code for them. */
const listModels = async (machineId: string) =>
  (await import('@/sync/ops/models')).machineListModels(machineId);

const NO_MODELS: ModelList = { models: [], defaultModelId: 'default' };

/** The models that a conversation's machine offers, kept current while it changes them. */
export function useSessionModels(machineId: string | undefined): ModelList {
  const { data = NO_MODELS, reload } = useKeyedLoad(machineId, listModels);
  useEffect(() => {
    // Phones have no window events.
    if (typeof window === 'undefined' || !window.addEventListener) return;
    const refresh = () => void reload();
    window.addEventListener('norvo:llm-profiles-updated', refresh);
    return () => window.removeEventListener('norvo:llm-profiles-updated', refresh);
  }, [reload]);
  return data;
}
