/** What a row of the machine list says of its machine. */

import { machineName } from '@/sync/machines/machineName';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';

export function getMachineTitle(machine: Machine): string {
  return machine.metadata ? machineName(machine) : t('i18nSettings.deviceKeyImportRequired');
}

export function getMachineSubtitle(
  { metadata }: Machine,
  { isLocal, isReachable }: { isLocal: boolean; isReachable: boolean },
): string {
  if (!metadata) return t('i18nSettings.exportTheKeyFromAnotherThenImportItHere');
  const { displayName, host, platform } = metadata;
  const hostName = host || t('status.unknown');
  const parts = [
    isLocal ? t('i18nSettings.localConnection') : t('i18nSettings.remoteConnection'),
    // Only where the title doesn't say it.
    displayName && displayName !== hostName ? hostName : '',
    platform,
    isReachable ? t('status.online') : t('status.offline'),
  ];
  return parts.filter(Boolean).join(' • ');
}
