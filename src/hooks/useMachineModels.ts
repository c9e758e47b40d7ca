/** The models of a machine, shared by all views that show them and kept up to date with every change. */
import { useMachineReader } from '@/loading/useMachineReader';
import { modelLists, profileLists } from '@/sync/ops/modelLists';
import type { ModelList } from '@/sync/ops/models';
import { getCurrentLanguage, useLanguage } from '@/text';

const NO_MODELS: ModelList = { models: [], defaultModelId: 'default' };

/**
 * The models that conversations can use; `list` is empty until they are known. While `isPaused`, changes wait, and the list
 * stays as it is.
 */
export function useMachineModels(machineId: string | null | undefined, isPaused = false) {
  const part = useLanguage();
  const load = useMachineReader(modelLists, isPaused ? null : machineId, {
    part,
    keepDataWithin: machineId,
    initialData: machineId ? modelLists.cached(machineId, part) : undefined,
  });
  return { load, list: withDefault(load.data) };
}

/** The same for a callback that may run long after the render. */
export function currentMachineModels(machineId: string | undefined): ModelList {
  return withDefault(machineId ? modelLists.cached(machineId, getCurrentLanguage()) : undefined);
}

/** The machine's whole list of profiles, with what it uses each of them for. */
export function useMachineProfiles(machineId: string | null | undefined) {
  return useMachineReader(profileLists, machineId, { part: useLanguage(), keepDataWithin: machineId });
}

function withDefault(list: ModelList | undefined): ModelList {
  if (!list) return NO_MODELS;
  return list.defaultModelId ? list : { ...list, defaultModelId: NO_MODELS.defaultModelId };
}
