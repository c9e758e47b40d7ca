/** The order and the texts of the list of all machines. */
import { isLocalMachineTarget } from '@/sync/machines/localMachineTarget';
import { isMachineReachable, type MachinePresence } from '@/sync/machines/machinePresence';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { groupMachineIdentities, type MachineIdentityGroup } from '../machineIdentity';
import { getMachineTitle, presenceWord } from '../machineTexts';

/**
 * The collator follows the runtime's default locale and is shared by all title comparisons.
 * Accented names sort next to their base letter: "éclair" comes between "Door" and "Yard", where a
 * plain string comparison would put it after "Zoo".
 */
const collator = new Intl.Collator();

export function machineListSubtitle(
  { id, metadata }: Machine,
  localMachineId: string | null,
  presence: MachinePresence | null,
): string {
  if (!metadata) return t('i18nSettings.exportTheKeyFromAnotherThenImportItHere');
  // Empty parts are filtered out before joining, so a null presence, whose word is '', leaves no
  // dangling separator.
  return [
    isLocalMachineTarget(id, localMachineId)
      ? t('i18nSettings.thisMachine')
      : t('i18nSettings.remoteMachine'),
    metadata.host,
    metadata.platform,
    presenceWord(presence),
  ]
    .filter(Boolean)
    .join(' • ');
}

/** Returns each computer once. Reachable ones come first, then all are sorted by name. */
export function machineListGroups(
  machines: readonly Machine[],
  localMachineId: string | null,
): MachineIdentityGroup<Machine>[] {
  // The rank and title are computed once per group, before sorting. Titles are compared only if
  // the ranks are equal, because a difference of 0 falls through to the collator.
  return groupMachineIdentities(machines, localMachineId)
    .map((group) => ({
      group,
      rank: isMachineReachable(group.primary, localMachineId) ? 0 : 1,
      title: getMachineTitle(group.primary),
    }))
    .sort((a, b) => a.rank - b.rank || collator.compare(a.title, b.title))
    .map(({ group }) => group);
}
