/** When an entry of the vault was created and last used, in words. */
import { t } from '@/text';
import { formatDay, formatMoment, isToday } from '@/text/formatMoment';
import { clockTime } from '@/utils/clockTime';
import type { VaultEntry } from './vaultRecords';

/** Today's with the time of day alone, those of earlier years without it. */
export function formatVaultTime(ms: number | null, now = Date.now()): string | null {
  if (ms === null) return null;
  const at = new Date(ms);
  if (isToday(ms, now)) return t('i18nOther.vaultToday', { time: clockTime(at) });
  const isThisYear = at.getFullYear() === new Date(now).getFullYear();
  return isThisYear ? formatMoment(ms, { now }) : formatDay(ms, { now });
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
