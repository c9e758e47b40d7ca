/** Lets the user choose the machine to which something moves, among those that its current machine has listed. */
import { useState } from 'react';
import { View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { ChoiceRow } from '@/components/models/ChoiceRow';
import { Icon } from '@/components/ui/icons/Icon';
import { SectionHeading } from '@/components/ui/SectionHeading';
import type { MigrationTarget } from '@/sync/inbox/connectorMove';
import { t } from '@/text';
import { MoveDialog, MoveWarning, NoMoveTarget } from './MoveDialog';

/**
 * The kind travels with the machine, so the receiver needn't look the target up again.
 */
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
  /** Not called when the dialog closes without a choice. */
  onResolve: (choice: MigrationChoice) => void;
  onClose: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  // Starts with the first eligible target, not simply the first: if the first of three is
  // ineligible, the second is chosen provided that it is eligible. If none is, selected stays
  // undefined.
  const [selected, select] = useState(() => targets.find(({ eligible }) => eligible));
  // Only an empty list gets the notice. A list of nothing but ineligible targets still opens the
  // dialog, with its rows disabled and no move to press, so that the user can read their details.
  if (targets.length === 0) {
    return (
      <NoMoveTarget title={t('migration.noTargets')} hint={t('migration.noTargetsHint')} onClose={onClose} />
    );
  }
  // An empty category counts as none and falls back to the kind. The Set below keeps the order in
  // which groups first occur: the categories "a", "b", "a" give the group "a" with two rows, then
  // "b" with one. The groups share one selection, so a choice in one clears the choice in another.
  const groupOf = ({ category, kind }: MigrationTarget) => category || kind;
  return (
    <MoveDialog
      title={title}
      subtitle={description}
      moveLabel={t('migration.move')}
      onMove={selected && (() => onResolve({ targetMachineId: selected.machineId, kind: selected.kind }))}
      onClose={onClose}
      testID="migration-targets"
    >
      {[...new Set(targets.map(groupOf))].map((group) => (
        <View key={group} role="radiogroup" aria-label={group}>
          <SectionHeading title={group} />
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
      {!!selected?.warning && <MoveWarning icon="warning-outline" text={selected.warning} />}
      <MoveWarning icon="shield-outline" text={t('migration.trustWarning')} />
    </MoveDialog>
  );
}
