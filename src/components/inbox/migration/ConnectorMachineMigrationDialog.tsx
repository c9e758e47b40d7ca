/** Lets the user choose the site to which a connector moves with its conversation. */
import { useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ChoiceRow } from '@/components/models/ChoiceRow';
import { Icon } from '@/components/ui/icons/Icon';
import { SectionHeading } from '@/components/ui/SectionHeading';
import { Text } from '@/components/ui/Text';
import { moneySurfaceVisible } from '@/config/storefrontPolicy';
import { type ConnectorSiteTarget, connectorSiteCapacityWarning } from '@/sync/api/apiConnectorSiteTargets';
import { t } from '@/text';
import { formatNumber } from '@/text/formatNumber';
import { ui } from '@/theme/sizeTokens';
import { MoveDialog, MoveWarning, NoMoveTarget } from './MoveDialog';

/**
 * Sizes are counted in units of 1024 * 1024 bytes, so 1,572,864 bytes come out as 1.5 in the
 * summary.
 */
const MIB_BYTES = 1024 * 1024;

/**
 * Keeps the choice in its own state and reports it only when the user presses the move button. A
 * press on a row merely changes the selection, and with it the capacity warning below the list.
 */
export function ConnectorMachineMigrationDialog({
  displayName,
  messageCount,
  sizeBytes,
  targets,
  onResolve,
  onClose,
}: {
  displayName: string;
  messageCount: number;
  sizeBytes: number;
  targets: readonly ConnectorSiteTarget[];
  /** Not called when the dialog closes without a choice. */
  onResolve: (choice: { targetMachineId: string }) => void;
  onClose: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  // The first site is chosen from the start, so the move button works at once. useState reads this
  // value only on the first render: a later change of targets leaves the selection as it was. An
  // empty list gives undefined, which leads to the notice below.
  const [selected, select] = useState(targets[0]);
  // This return has to stay below the hooks, which React needs in the same order on each render.
  // It also lets the code after it use selected without a check.
  if (!selected) {
    const [title, hint] = [t('connectorMigration.noSites'), t('connectorMigration.noSitesHint')];
    return <NoMoveTarget title={title} hint={hint} onClose={onClose} />;
  }
  // The warning concerns the chosen site alone and only informs: onMove stays available for a site
  // that is full.
  const warning = connectorSiteCapacityWarning(selected);
  const hosts = t('connectorMigration.selectHost');
  return (
    <MoveDialog
      title={t('connectorMigration.title', { name: displayName })}
      subtitle={t('connectorMigration.summary', {
        count: messageCount,
        size: `${formatNumber(sizeBytes / MIB_BYTES, 1)} MB`,
      })}
      moveLabel={t('connectorMigration.moveToSite')}
      onMove={() => onResolve({ targetMachineId: selected.machineId })}
      onClose={onClose}
      testID="connector-migration"
    >
      <View role="radiogroup" aria-label={hosts}>
        <SectionHeading title={hosts} />
        {targets.map((target) => (
          <ChoiceRow
            key={target.machineId}
            mark={<Icon name="globe-outline" size={20} color={textSecondary} />}
            title={target.sitePrefix}
            subtitle={t('connectorMigration.hostCapacity', {
              memory: target.memGiB,
              used: target.roomsHosted,
              capacity: target.roomCapacity,
            })}
            isChosen={target === selected}
            onPress={() => select(target)}
          />
        ))}
      </View>
      {!!warning && <MoveWarning icon="warning-outline" text={warning} />}
      <MoveWarning icon="shield-outline" text={t('connectorMigration.trustWarning')} />
      <Text style={styles.note}>
        {t(
          moneySurfaceVisible()
            ? 'connectorMigration.deliveryAndBillingHint'
            : 'connectorMigration.deliveryGap',
        )}
      </Text>
    </MoveDialog>
  );
}

const styles = StyleSheet.create((theme) => ({
  note: { ...ui.type.caption, paddingHorizontal: ui.space[3], color: theme.colors.textSecondary },
}));
