/** The vault of a machine. No value passes through here on its way in: those are typed in the secure input dialog. */
import { asJsonObject, isJsonObject } from '@/utils/json';
import { refusalError } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { askOnce, nameOf, type Operation } from '../ops/confirmChange';
import { VAULT_PLUGIN_ID } from '../ops/profileCredentials';
import { localOwnerOnlyRpc, type RpcParams } from '../socket/localHost';
import type { SecureInputRequest } from './secureInput';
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
  changeVault(machineId, 'describe', { id, description }, async () => {
    const entry = await findEntry(machineId, id);
    return entry?.description === (description.trim() ? description : null);
  });

export async function deleteVaultEntry(machineId: string, id: string): Promise<void> {
  const mistake = validateSecretId(id);
  if (mistake) throw new Error(mistake);
  await changeVault(machineId, { removal: 'delete' }, { id }, async () => !(await findEntry(machineId, id)));
}

export const lockVault = (machineId: string) =>
  changeVault(machineId, 'lock', {}, async () => (await fetchVaultStatus(machineId))?.unlocked === false);

export const importLegacyVault = (machineId: string) =>
  changeVault(
    machineId,
    'import-legacy',
    {},
    async () => (await fetchVaultStatus(machineId))?.initialized === true,
  );

/**
 * For what the user types for the vault. Call it before the value is sent: the function that it returns looks whether the
 * vault has taken the value, which serves a lost answer.
 */
export function watchVault(machineId: string, { action, args }: SecureInputRequest): () => Promise<boolean> {
  if (action === 'init') return async () => (await fetchVaultStatus(machineId))?.initialized === true;
  if (action === 'unlock') return async () => (await fetchVaultStatus(machineId))?.unlocked === true;
  const find = () => findEntry(machineId, String(args?.id));
  const known = find();
  known.catch(() => {});
  return async () => {
    const before = await known;
    const entry = await find();
    return !!entry && entry.updatedAtMs !== before?.updatedAtMs;
  };
}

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

const findEntry = async (machineId: string, id: string) =>
  (await fetchVaultEntries(machineId)).find((entry) => entry.id === id);

/** `isDone` looks whether the change was made, if its answer is lost. */
async function changeVault(
  machineId: string,
  operation: Operation,
  params: RpcParams,
  isDone: () => Promise<boolean>,
): Promise<void> {
  const method = nameOf(operation);
  const call = { pluginId: VAULT_PLUGIN_ID, method, params };
  const done = { success: true };
  const find = async () => (await isDone()) && done;
  await askOnce(machineId, operation, call, find, async () => {
    await callVault(machineId, method, params);
    return done;
  });
}

async function callVault(machineId: string, method: string, params: RpcParams = {}): Promise<unknown> {
  const call = { pluginId: VAULT_PLUGIN_ID, method, params };
  const answer = await apiSocket.machineRPC(machineId, 'plugin-rpc', call);
  const { success, error, data } = isJsonObject(answer) ? answer : { success: false };
  if (success === false) throw refusalError(typeof error === 'string' && error ? error : `${method} failed`);
  return data;
}
