/** The texts of a machine's row in the list. */

import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';

export function getMachineTitle(machine: Machine): string {
  return machine.metadata ? getMachineDisplayName(machine) : t('i18nSettings.deviceKeyImportRequired');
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
    // Left out if the title shows it already.
    displayName && displayName !== hostName ? hostName : '',
    platform,
    isReachable ? t('status.online') : t('status.offline'),
  ];
  return parts.filter(Boolean).join(' • ');
}
