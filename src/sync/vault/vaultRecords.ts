/** The records of a machine's vault plugin, and which names its entries may have. */
import { z } from 'zod';
import { t } from '@/text';
import { asJsonObject, isJsonObject } from '@/utils/json';
import { readRows } from '@/utils/lenient';

/** Offered by a daemon that can show its owner the value of an entry. */
export const SECRET_REVEAL_CAPABILITY = 'secret-reveal-v1';

export type VaultStatus = {
  initialized: boolean;
  unlocked: boolean;
  /** A vault of the earlier edition was found, and could be imported. */
  legacyVaultAvailable?: true;
};

export type VaultState = 'uninitialized' | 'locked' | 'unlocked';

export type VaultEntry = z.infer<typeof VaultEntrySchema>;

const ID_MAX_CHARS = 128;

const timeOrNull = z.number().positive().nullable().catch(null);

const VaultEntrySchema = z.object({
  id: z.string().min(1),
  description: z
    .string()
    .refine((text) => text.trim() !== '')
    .nullable()
    .catch(null),
  createdAtMs: timeOrNull,
  updatedAtMs: timeOrNull,
  lastUsedAtMs: timeOrNull,
});

export function parseVaultStatus(data: unknown): VaultStatus | null {
  const { initialized, unlocked, legacyVaultAvailable } = asJsonObject(data);
  if (typeof initialized !== 'boolean') return null;
  return {
    initialized,
    unlocked: unlocked === true,
    ...(!initialized && legacyVaultAvailable === true && { legacyVaultAvailable }),
  };
}

/** Older plugins send only the names. */
export function parseVaultEntries(data: unknown): VaultEntry[] {
  if (!isJsonObject(data)) return [];
  const named = readRows(data.ids, z.string()).map((id) => ({ id }));
  const entries = new Map<string, VaultEntry>();
  for (const entry of readRows([...readRows(data.entries, z.unknown()), ...named], VaultEntrySchema)) {
    if (!entries.has(entry.id)) entries.set(entry.id, entry);
  }
  return [...entries.values()].sort((a, b) => a.id.localeCompare(b.id));
}

export function vaultState(status: VaultStatus | null): VaultState | null {
  if (!status) return null;
  if (!status.initialized) return 'uninitialized';
  return status.unlocked ? 'unlocked' : 'locked';
}

/** What is wrong with the name of an entry, for the user to read. */
export function validateSecretId(name: string): string | null {
  const id = name.trim();
  if (id === '') return t('i18nOther.nameEmpty');
  if (id.length > ID_MAX_CHARS) return t('i18nOther.nameLong');
  if (id.startsWith('-')) return t('i18nOther.nameDash');
  if (id.includes('..')) return t('i18nOther.nameDots');
  return /^[\w.@/-]+$/.test(id) ? null : t('i18nOther.nameCharacters');
}

/** Only the computer itself has the old folder. */
export function canOfferLegacyImport({
  legacyVaultAvailable,
  targetIsThisComputer,
}: {
  legacyVaultAvailable?: boolean;
  targetIsThisComputer: boolean;
}): boolean {
  return legacyVaultAvailable === true && targetIsThisComputer;
}
