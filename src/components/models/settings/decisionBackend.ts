/** Determines which settings of a decision model the user can change, and saves them. */
import {
  type DecisionBackend,
  machineSetDecisionEndpoint,
  machineSetDecisionKey,
  machineSetDecisionModel,
} from '@/sync/ops/generationBackends';
import { storeProfileCredential, VAULT_REFERENCE_PREFIX } from '@/sync/ops/profileCredentials';

const VAULT_PREFIX = `${VAULT_REFERENCE_PREFIX}vault/`;

/** A setting that the user may change. */
export type BackendValue = 'endpoint' | 'key';
export type BackendControls = Record<BackendValue, boolean>;

/** If a machine doesn't report these fields, the backend's kind decides. */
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

/** An empty address clears the endpoint. The model is saved only after the endpoint. */
export async function saveDecisionEndpoint(
  machineId: string,
  backendId: string,
  { url, model }: { url: string; model: string },
) {
  const answer = await machineSetDecisionEndpoint(machineId, backendId, url.trim() || null);
  if (answer.success !== true) return answer;
  return machineSetDecisionModel(machineId, backendId, model.trim());
}

/** If the user typed the key itself, it is sealed into the vault, and the reference to it is saved. */
export async function saveDecisionKey(machineId: string, backendId: string, typed: string) {
  const reference = await storeProfileCredential(machineId, typed.trim());
  return machineSetDecisionKey(machineId, backendId, reference);
}
