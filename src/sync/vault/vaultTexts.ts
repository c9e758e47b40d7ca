/** When an entry of the vault was created and last used, in words. */
import { t } from '@/text';
import { clockTime, pad2 } from '@/utils/clockTime';
import type { VaultEntry } from './vaultRecords';

/** In local time: today's with the time of day alone, those of earlier years without it. */
export function formatVaultTime(ms: number | null, now = Date.now()): string | null {
  if (ms === null) return null;
  const at = new Date(ms);
  const today = new Date(now);
  const time = clockTime(at);
  const date = `${pad2(at.getMonth() + 1)}-${pad2(at.getDate())}`;
  if (at.toDateString() === today.toDateString()) return t('i18nOther.vaultToday', { time });
  return at.getFullYear() === today.getFullYear() ? `${date} ${time}` : `${at.getFullYear()}-${date}`;
}

export function vaultEntryMeta({ createdAtMs, lastUsedAtMs }: VaultEntry, now = Date.now()): string {
  const created = formatVaultTime(createdAtMs, now);
  const used = formatVaultTime(lastUsedAtMs, now);
  return [
    created && t('i18nOther.vaultCreated', { time: created }),
    used ? t('i18nOther.vaultUsed', { time: used }) : t('i18nOther.unused'),
  ]
    .filter(Boolean)
    .join(' · ');
}
