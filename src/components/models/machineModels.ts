/** The models that a machine offers, as a screen and the pickers that it opens share them. */
import { createStore, type StoreApi } from 'zustand/vanilla';
import type { ModelList } from '@/sync/ops/models';
import { plainDataEqual } from '@/utils/plainDataEqual';
import { frontendLog } from '@/utils/tauri';

export type MachineModels = {
  machineId?: string;
  list: StoreApi<ModelList>;
  /** A failure leaves the list as it was. */
  load: () => Promise<void>;
  /** Has the machine fetch the platform's models anew. Missing where there is no machine to ask. */
  refresh?: () => Promise<void>;
};

const NO_MODELS: ModelList = { models: [], defaultModelId: 'default' };
const LOGGED_MODELS = 20;

export function createMachineModels(machineId: string | undefined): MachineModels {
  const list = createStore<ModelList>(() => NO_MODELS);
  if (!machineId) return { list, load: async () => {} };

  let requests = 0;
  const load = async () => {
    const request = ++requests;
    // Conversations open before their models are known, and without the code for them.
    const { machineListModels } = await import('@/sync/ops/models');
    const answer = await machineListModels(machineId);
    const next = { ...answer, defaultModelId: answer.defaultModelId || NO_MODELS.defaultModelId };
    if (request !== requests || plainDataEqual(next, list.getState())) return;
    list.setState(next, true);
    frontendLog(`[SessionRuntimeModelSource] ${JSON.stringify(report(machineId, next))}`);
  };
  const refresh = async () => {
    const { machineRefreshProxyProfiles } = await import('@/sync/ops/models');
    await machineRefreshProxyProfiles(machineId);
    await load();
  };
  return { machineId, list, load, refresh };
}

function report(machineId: string, { models, defaultModelId }: ModelList) {
  const ids = models.slice(0, LOGGED_MODELS).map(({ id, chat, isProxy, sourceType, vendor = null }) => ({
    id,
    chatModel: chat.model,
    isProxy,
    sourceType,
    vendor,
  }));
  return { machineId, count: models.length, defaultModelId, ids };
}
