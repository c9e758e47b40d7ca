/** The model that the user last chose on each machine, as this device remembers it. */
import { openKeyValueStore } from '@/platform/keyValueStore';
import { isJsonObject } from '@/utils/json';

const KEY = 'last-selected-models-v1';
const OWN_VENDOR = 'norvo';

const store = openKeyValueStore('last-selected-model');

export function loadLastSelectedModelId(machineId: string): string | null {
  const models = loadAll();
  const modelId = Object.hasOwn(models, machineId) ? models[machineId] : null;
  return typeof modelId === 'string' && modelId ? modelId : null;
}

export function saveLastSelectedModelId(machineId: string, modelId: string): void {
  if (machineId && modelId) saveAll({ ...loadAll(), [machineId]: modelId });
}

/** From then on, new conversations begin with the machine's own default. */
export function forgetLastSelectedModelId(machineId: string): void {
  const { [machineId]: _, ...others } = loadAll();
  saveAll(others);
}

/** Only the platform's own agent is pinned: other vendors' agents know nothing of these models. */
export function pinnedModelIdForNewSession(
  machineId: string | null | undefined,
  vendor?: string | null,
): string | undefined {
  if (!machineId || (vendor && vendor !== OWN_VENDOR)) return undefined;
  return loadLastSelectedModelId(machineId) ?? undefined;
}

export function resolveEffectiveDefaultModelId(
  machineId: string,
  models: readonly { id: string }[],
  fallbackId: string,
): string {
  const lastId = loadLastSelectedModelId(machineId);
  return lastId !== null && models.some(({ id }) => id === lastId) ? lastId : fallbackId;
}

function saveAll(models: Record<string, unknown>): void {
  try {
    store.set(KEY, JSON.stringify(models));
  } catch {
    // A full store may have kept half of the text: no record is better than a wrong one.
    store.delete(KEY);
  }
}

function loadAll(): Record<string, unknown> {
  try {
    const models: unknown = JSON.parse(store.getString(KEY) ?? '');
    return isJsonObject(models) ? models : {};
  } catch {
    return {};
  }
}
