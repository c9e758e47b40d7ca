/** The profiles and models of each machine. Simultaneous readers share one call. */
import { createMachineReader } from '@/loading/machineReader';
import { settleWithin } from '@/net/withTimeout';
import { getCurrentLanguage } from '@/text';
import type { RpcParams } from '../socket/localHost';
import { askMachine, type MachineAnswer } from './envelope';
import type { ModelList, ProfileList } from './models';

const PROFILES_TIMEOUT_MS = 8_000;
const MODELS_TIMEOUT_MS = 12_000;
const REFRESH_TIMEOUT_MS = 10_000;

const changedBy = ['norvo:llm-profiles-updated'] as const;
/** Loaded when first needed: conversations open before their models are known. */
const reading = () => import('./models');

/** Each part is the list in one language: machines translate some fields into the language of the interface. */
export const profileLists = createMachineReader<ProfileList>(
  'model profiles',
  (machineId, language = getCurrentLanguage()) => {
    const profiles = reading().then(({ fetchProfiles }) => fetchProfiles(machineId, language));
    return settleWithin(profiles, PROFILES_TIMEOUT_MS, 'Profile loading timed out');
  },
  { freshMs: 0, changedBy },
);

/** Computed for each read, since the default also depends on what this device chose last. */
export const modelLists = createMachineReader<ModelList>(
  'models',
  (machineId, language) => {
    const profiles = profileLists.read(machineId, { part: language });
    const models = Promise.all([reading(), profiles]).then(([{ modelsOf }, list]) =>
      modelsOf(machineId, list),
    );
    return settleWithin(models, MODELS_TIMEOUT_MS, 'Model loading timed out');
  },
  { freshMs: 0, changedBy },
);

export const machineListProfiles = (machineId: string, { force }: { force?: boolean } = {}) =>
  profileLists.read(machineId, { part: getCurrentLanguage(), force });

export const machineListModels = (machineId: string) =>
  modelLists.read(machineId, { part: getCurrentLanguage() });

/**
 * Every operation that changes what the machine lists of its models goes through this, so that all views show the change.
 * `params` may be a function that first seals a key among them.
 */
export function changeModels(
  machineId: string,
  method: string,
  params: RpcParams | (() => Promise<RpcParams>) = {},
): Promise<MachineAnswer> {
  const change = async () =>
    askMachine(machineId, method, typeof params === 'function' ? await params() : params);
  // The models are derived from the profiles: a call for these that began before the change must not serve them.
  return modelLists.change(machineId, () => profileLists.change(machineId, change));
}

export function invalidateModels(machineId: string): void {
  profileLists.invalidate(machineId);
  modelLists.invalidate(machineId);
}

/** The machine fetches the platform's models anew. */
export function machineRefreshProxyProfiles(machineId: string): Promise<MachineAnswer> {
  const refresh = changeModels(machineId, 'refresh-proxy-profiles');
  return settleWithin(refresh, REFRESH_TIMEOUT_MS, 'Proxy model refresh timed out');
}
