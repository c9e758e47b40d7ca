/** The vault of a machine. No value passes through here on its way in: those are typed in the secure input dialog. */
import { asJsonObject, isJsonObject } from '@/utils/json';
import { refusalError } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { VAULT_PLUGIN_ID } from '../ops/profileCredentials';
import { localOwnerOnlyRpc, type RpcParams } from '../socket/localHost';
import {
  parseVaultEntries,
  parseVaultStatus,
  type VaultEntry,
  type VaultStatus,
  validateSecretId,
} from './vaultRecords';

export type RevealFailure =
  'invalid-id' | 'failed' | 'locked' | 'not-owner-gui' | 'agent-driving' | 'uninitialized';

export type RevealResult = { ok: true; value: string } | { ok: false; code: RevealFailure; error: string };

const KNOWN_FAILURES: readonly RevealFailure[] = [
  'locked',
  'not-owner-gui',
  'agent-driving',
  'uninitialized',
  'invalid-id',
];

export async function fetchVaultStatus(machineId: string): Promise<VaultStatus | null> {
  return parseVaultStatus(await callVault(machineId, 'status'));
}

export async function fetchVaultEntries(machineId: string): Promise<VaultEntry[]> {
  return parseVaultEntries(await callVault(machineId, 'list'));
}

/** An empty description clears it. */
export const describeVaultEntry = (machineId: string, id: string, description: string) =>
  callVault(machineId, 'describe', { id, description });

export async function deleteVaultEntry(machineId: string, id: string): Promise<void> {
  const mistake = validateSecretId(id);
  if (mistake) throw new Error(mistake);
  await callVault(machineId, 'delete', { id });
}

export const lockVault = (machineId: string) => callVault(machineId, 'lock');

export const importLegacyVault = (machineId: string) => callVault(machineId, 'import-legacy');

/** Asks the daemon of this very computer, by a road that no other device has. Never fails. */
export async function revealVaultEntry(id: string): Promise<RevealResult> {
  const mistake = validateSecretId(id);
  if (mistake) return { ok: false, code: 'invalid-id', error: mistake };
  let answer: Record<string, unknown>;
  try {
    answer = asJsonObject(await localOwnerOnlyRpc('secret-reveal', { id }));
  } catch {
    return { ok: false, code: 'failed', error: 'local daemon unavailable' };
  }
  const { value } = asJsonObject(answer.data);
  if (answer.success === true && typeof value === 'string') return { ok: true, value };
  const code = KNOWN_FAILURES.find((known) => known === answer.code) ?? 'failed';
  return { ok: false, code, error: typeof answer.error === 'string' ? answer.error : 'reveal failed' };
}

async function callVault(machineId: string, method: string, params: RpcParams = {}): Promise<unknown> {
  const call = { pluginId: VAULT_PLUGIN_ID, method, params };
  const answer = await apiSocket.machineRPC(machineId, 'plugin-rpc', call);
  const { success, error, data } = isJsonObject(answer) ? answer : { success: false };
  if (success === false) throw refusalError(typeof error === 'string' && error ? error : `${method} failed`);
  return data;
}
