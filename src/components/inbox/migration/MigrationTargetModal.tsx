/** Chooses the machine to which something moves, among those that its present machine has listed. */
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ChoiceRow } from '@/components/models/ChoiceRow';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { AppModalFooter, AppModalHeader } from '@/components/ui/modalCard/AppModalZones';
import { ModalButton } from '@/components/ui/modalCard/ModalButton';
import { Surface } from '@/components/ui/Surface';
import { Text } from '@/components/ui/Text';
import type { MigrationTarget } from '@/sync/inbox/connectorMove';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';

export type MigrationChoice = { targetMachineId: string; kind: string };

export function MigrationTargetModal({
  title,
  description,
  targets,
  onResolve,
  onClose,
}: {
  title: string;
  description?: string;
  targets: readonly MigrationTarget[];
  /** Null when the dialog closes without a choice. Only the first call counts. */
  onResolve: (choice: MigrationChoice | null) => void;
  onClose: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  const [selected, select] = useState(() => targets.find(({ eligible }) => eligible));
  // Also when it is dismissed.
  useEffect(() => () => onResolve(null), [onResolve]);

  if (targets.length === 0) {
    return (
      <Surface border padding={0} style={styles.card}>
        <AppModalHeader title={t('migration.noTargets')} subtitle={t('migration.noTargetsHint')} />
        <AppModalFooter>
          <ModalButton label={t('common.ok')} onPress={onClose} />
        </AppModalFooter>
      </Surface>
    );
  }
  const move = () => {
    if (selected) onResolve({ targetMachineId: selected.machineId, kind: selected.kind });
    onClose();
  };
  const groupOf = ({ category, kind }: MigrationTarget) => category || kind;
  return (
    <Surface border padding={0} style={styles.card} testID="migration-targets">
      <AppModalHeader title={title} subtitle={description} />
      <ScrollView style={styles.list} contentContainerStyle={styles.content}>
        {[...new Set(targets.map(groupOf))].map((group) => (
          <View key={group} role="radiogroup" aria-label={group}>
            <Text style={styles.group}>{group}</Text>
            {targets
              .filter((target) => groupOf(target) === group)
              .map((target) => (
                <ChoiceRow
                  key={target.machineId}
                  mark={
                    <Icon
                      name={target.kind === 'site' ? 'globe-outline' : 'hardware-chip-outline'}
                      size={20}
                      color={textSecondary}
                    />
                  }
                  title={target.label}
                  subtitle={target.detail}
                  isChosen={target === selected}
                  disabled={!target.eligible}
                  onPress={() => select(target)}
                />
              ))}
          </View>
        ))}
        {!!selected?.warning && <MigrationWarningBox icon="warning-outline" text={selected.warning} />}
        <MigrationWarningBox icon="shield-outline" text={t('migration.trustWarning')} />
      </ScrollView>
      <AppModalFooter>
        <ModalButton label={t('common.cancel')} variant="secondary" onPress={onClose} />
        <ModalButton label={t('migration.move')} disabled={!selected} onPress={move} />
      </AppModalFooter>
    </Surface>
  );
}

export function MigrationWarningBox({ icon, text }: { icon: IconName; text: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <Surface tone="muted" padding={3} style={styles.warning}>
      <Icon name={icon} size={16} color={colors.box.warning.border} />
      <Text style={styles.warningText}>{text}</Text>
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { width: '100%', maxWidth: ui.content.dialog, borderRadius: ui.radius.dialog, overflow: 'hidden' },
  list: { flexGrow: 0, maxHeight: 520 },
  content: { gap: ui.space[2], padding: ui.space[3] },
  group: {
    ...ui.type.caption,
    ...semiBoldText(),
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[1],
    color: theme.colors.textSecondary,
  },
  warning: { flexDirection: 'row', gap: ui.space[2], marginHorizontal: ui.space[3] },
  warningText: { ...ui.type.caption, flex: 1, color: theme.colors.text },
}));
