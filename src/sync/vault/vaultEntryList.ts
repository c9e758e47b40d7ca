/** Which entries of a vault the user sees, in which order, and whether their values can be shown here. */
import type { VaultEntry } from './vaultRecords';

export type VaultOrder = 'name' | 'recent';
/** "remote": only the computer that holds the vault shows values. "unsupported": its daemon is too old. */
export type RevealBlock = 'remote' | 'unsupported';

/** The entries that have every word of the query in their name or purpose. */
export function filterVaultEntries(entries: readonly VaultEntry[], query: string): VaultEntry[] {
  const words = query.toLowerCase().split(/\s+/).filter(Boolean);
  return entries.filter(({ id, description }) => {
    const text = `${id}\n${description ?? ''}`.toLowerCase();
    return words.every((word) => text.includes(word));
  });
}

export function sortVaultEntries(entries: readonly VaultEntry[], order: VaultOrder): VaultEntry[] {
  const byName = [...entries].sort((a, b) => a.id.localeCompare(b.id));
  return order === 'name' ? byName : byName.sort((a, b) => (b.lastUsedAtMs ?? 0) - (a.lastUsedAtMs ?? 0));
}

export function revealBlock({
  hasLocalDaemon,
  targetIsLocal,
  daemonSupports,
}: {
  hasLocalDaemon: boolean;
  targetIsLocal: boolean;
  daemonSupports: boolean;
}): RevealBlock | null {
  if (!hasLocalDaemon || !targetIsLocal) return 'remote';
  return daemonSupports ? null : 'unsupported';
}
