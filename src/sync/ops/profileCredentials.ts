/**
 * API keys that the user types go to the machine's vault, sealed so that only the vault can open them; profiles
 * keep nothing but the reference that it gives back.
 */
import { z } from 'zod';
import { isUnansweredChange } from '@/utils/rpcError';
import { type LlmProfileInput, withEndpointLimits } from '../models/llmProfile';
import { askMachine } from './envelope';

export const VAULT_REFERENCE_PREFIX = 'secret://';

export const VAULT_PLUGIN_ID = 'agent-secrets';
const UNAVAILABLE = 'Secure local profile storage unavailable; retry.';
const IMPORT_FAILED = 'Local profile credential import failed; retry.';

const ChallengeSchema = z.object({ challengeId: z.string().min(1), publicKey: z.string().min(1) });
const StoredSchema = z.object({ reference: z.string().startsWith(VAULT_REFERENCE_PREFIX) });

function isVaultReference(key: string): boolean {
  return key.startsWith(VAULT_REFERENCE_PREFIX);
}

/** A key itself, and no reference, nor the beginning of one that is being typed. */
export function isTypedKey(text: string): boolean {
  return !isVaultReference(text) && !VAULT_REFERENCE_PREFIX.startsWith(text.trim());
}

/** Gives the vault's reference; a blank key or a reference stays what it is. */
export async function storeProfileCredential(machineId: string, key: string): Promise<string> {
  if (key.trim() === '' || isVaultReference(key)) return key;
  // Loaded first, so that no exchange is begun that can't be finished.
  const { sealText } = await import('@/encryption/libsodium');
  const challenge = await callVault(machineId, 'platform.secureInput.begin', { action: 'profile-store' });
  const { data: begun } = ChallengeSchema.safeParse(challenge);
  if (!begun) throw new Error(UNAVAILABLE);

  const { challengeId, publicKey } = begun;
  let sealed: string;
  try {
    sealed = sealText(key, publicKey);
  } catch (cause) {
    // What the vault sent is no public key.
    throw new Error(UNAVAILABLE, { cause });
  }
  const stored = await callVault(machineId, 'platform.secureInput.submit', { challengeId, sealed });
  const { data } = StoredSchema.safeParse(stored);
  if (!data) throw new Error(IMPORT_FAILED);
  return data.reference;
}

/**
 * The records to save, complete and without any key. One exchange follows the other, and there is one for each key:
 * profiles that share a key share its reference.
 */
export async function secureProfileInputs(
  machineId: string,
  profiles: readonly LlmProfileInput[],
): Promise<LlmProfileInput[]> {
  const references = new Map<string, string>();
  const secure = async <T extends { api_key: string }>(endpoint: T): Promise<T> => {
    const { api_key: key } = endpoint;
    const reference = references.get(key) ?? (await storeProfileCredential(machineId, key));
    references.set(key, reference);
    return { ...endpoint, api_key: reference };
  };
  const secured: LlmProfileInput[] = [];
  for (const profile of profiles.map(withEndpointLimits)) {
    const chat = await secure(profile.chat);
    secured.push({ ...profile, chat, compress: await secure(profile.compress) });
  }
  return secured;
}

async function callVault(machineId: string, method: string, params: object): Promise<unknown> {
  try {
    const answer = await askMachine(machineId, 'plugin-rpc', { pluginId: VAULT_PLUGIN_ID, method, params });
    return answer.success === false ? null : answer.data;
  } catch (error) {
    // Whatever needs the reference has not begun, so that a lost answer is a plain failure here: trying again is safe.
    if (isUnansweredChange(error)) return null;
    throw error;
  }
}
