/** What the user may set about a model for decisions, and how it is saved. */
import {
  type DecisionBackend,
  machineSetDecisionEndpoint,
  machineSetDecisionKey,
  machineSetDecisionModel,
} from '@/sync/ops/generationBackends';
import { storeProfileCredential, VAULT_REFERENCE_PREFIX } from '@/sync/ops/profileCredentials';

const VAULT_PREFIX = `${VAULT_REFERENCE_PREFIX}vault/`;

/** What the user may set of a backend. */
export type BackendValue = 'endpoint' | 'key';
export type BackendControls = Record<BackendValue, boolean>;

/** Machines that don't say it leave it to the backend's kind. */
export function backendControls({
  kind,
  acceptsKey = kind === 'byok' || kind === 'custom',
  endpointConfigurable = true,
}: Pick<DecisionBackend, 'kind' | 'acceptsKey' | 'endpointConfigurable'>): BackendControls {
  const hasOwnEndpoint = kind === 'self-hosted' || kind === 'custom';
  return { endpoint: endpointConfigurable && hasOwnEndpoint, key: acceptsKey };
}

export function proposedReference({ suggestedVaultId = '' }: Pick<DecisionBackend, 'suggestedVaultId'>) {
  return VAULT_PREFIX + suggestedVaultId;
}

/** An empty address clears the endpoint. The model is set only once the endpoint is. */
export async function saveDecisionEndpoint(
  machineId: string,
  backendId: string,
  { url, model }: { url: string; model: string },
) {
  const answer = await machineSetDecisionEndpoint(machineId, backendId, url.trim() || null);
  if (answer.success !== true) return answer;
  return machineSetDecisionModel(machineId, backendId, model.trim());
}

/** Whoever types the key itself has it sealed into the vault, and its reference saved. */
export async function saveDecisionKey(machineId: string, backendId: string, typed: string) {
  const reference = await storeProfileCredential(machineId, typed.trim());
  return machineSetDecisionKey(machineId, backendId, reference);
}
