/** Below a computer in a list: the ids under which it was registered before. */
import { useState } from 'react';
import { useUnistyles } from 'react-native-unistyles';
import { Item } from '@/components/ui/Item';
import { Icon } from '@/components/ui/icons/Icon';
import type { Machine } from '@/sync/store/types';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';

export function MachineHistoryItems({
  history,
  onSelect,
}: {
  history: readonly Machine[];
  onSelect: (machineId: string) => void;
}) {
  const color = useUnistyles().theme.colors.textSecondary;
  const [isOpen, setIsOpen] = useState(false);
  if (history.length === 0) return null;
  return (
    <>
      <Item
        title={t('i18nSettings.historyCount', { count: history.length })}
        subtitle={t('i18nSettings.previousRegistrationsOfThisMachineVersionChangesNowOffline')}
        icon={<Icon name="time-outline" size={ui.space[6]} color={color} />}
        rightElement={<Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={ui.space[6]} color={color} />}
        onPress={() => setIsOpen(!isOpen)}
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
            icon={<Icon name="archive-outline" size={ui.space[6]} color={color} />}
            onPress={() => onSelect(id)}
            testID="machine-earlier"
          />
        ))}
    </>
  );
}
