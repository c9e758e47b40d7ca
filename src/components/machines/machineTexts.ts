/** The texts of a machine's row in the list. */

import { getMachineDisplayName } from '@/sync/machines/getMachineDisplayName';
import type { MachinePresence } from '@/sync/machines/machinePresence';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';

export function getMachineTitle(machine: Machine): string {
  return machine.metadata ? getMachineDisplayName(machine) : t('i18nSettings.deviceKeyImportRequired');
}

export function presenceWord(presence: MachinePresence | null): string {
  // Null gives an empty string, which both subtitle functions filter out. Every presence other
  // than "unknown" is used directly as the end of a text key, so a new presence value needs a
  // matching status text.
  return presence === null ? '' : t(presence === 'unknown' ? 'status.reconnecting' : `status.${presence}`);
}

export function getMachineSubtitle(
  { metadata }: Machine,
  { isLocal, presence }: { isLocal: boolean; presence: MachinePresence | null },
): string {
  if (!metadata) return t('i18nSettings.exportTheKeyFromAnotherThenImportItHere');
  const { displayName, host, platform } = metadata;
  // An empty host also becomes the word for unknown, because || is used and not ??. With the
  // display name "Big" and no host, the subtitle therefore contains "unknown".
  const hostName = host || t('status.unknown');
  const parts = [
    isLocal ? t('i18nSettings.localConnection') : t('i18nSettings.remoteConnection'),
    // Left out if the title shows it already.
    displayName && displayName !== hostName ? hostName : '',
    platform,
    presenceWord(presence),
  ];
  return parts.filter(Boolean).join(' • ');
}
