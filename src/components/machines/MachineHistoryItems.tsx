/** Lists the ids under which a computer was registered before, below its row. */
import { useState } from 'react';
import { Item } from '@/components/ui/Item';
import { RowIcon } from '@/components/ui/page/RowIcon';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';

/**
 * Remembers which machines have their earlier registrations unfolded, and returns the props for one machine. The list
 * keeps this state, because its rows unmount while it reloads.
 */
export function useExpandedHistory(): (machineId: string) => { isOpen: boolean; onToggle: () => void } {
  const [openIds, setOpenIds] = useState<readonly string[]>([]);
  return (machineId) => {
    const isOpen = openIds.includes(machineId);
    const others = openIds.filter((id) => id !== machineId);
    return { isOpen, onToggle: () => setOpenIds(isOpen ? others : [...others, machineId]) };
  };
}

export function MachineHistoryItems({
  history,
  isOpen,
  onToggle,
  onSelect,
}: {
  history: readonly Machine[];
  isOpen: boolean;
  onToggle: () => void;
  onSelect: (machineId: string) => void;
}) {
  if (history.length === 0) return null;
  return (
    <>
      <Item
        title={t('i18nSettings.historyCount', { count: history.length })}
        subtitle={t('i18nSettings.previousRegistrationsOfThisMachineVersionChangesNowOffline')}
        icon={<RowIcon name="time-outline" />}
        rightElement={<RowIcon name={isOpen ? 'chevron-up' : 'chevron-down'} />}
        onPress={onToggle}
        testID="machine-history"
      />
      {isOpen &&
        history.map(({ id, metadata }) => (
          <Item
            key={id}
            title={metadata?.displayName || metadata?.host || id}
            subtitle={[
              t('i18nSettings.previousIdentity'),
              metadata?.pelluCliVersion && `v${metadata.pelluCliVersion}`,
              t('status.offline'),
            ]
              .filter(Boolean)
              .join(' • ')}
            icon={<RowIcon name="archive-outline" />}
            onPress={() => onSelect(id)}
            testID="machine-earlier"
          />
        ))}
    </>
  );
}
