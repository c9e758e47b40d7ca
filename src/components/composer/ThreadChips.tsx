/** What the next message of the simple composer carries besides words. A press on a chip takes it away. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { composerControl } from './composerControl';
import type { ThreadChatInputProps } from './ThreadChatInput';

export function ThreadChips({
  selectedSkills = [],
  onRemoveSkill,
  permissionMode,
  onExitPlanMode,
  goalModeActive,
  goalControlSupported,
  onGoalModeClick,
  onGoalModeClose = onGoalModeClick,
}: ThreadChatInputProps) {
  const isPlanning = permissionMode === 'plan';
  // The goal's own button shows it otherwise.
  const startsGoal = goalModeActive && !goalControlSupported;
  if (selectedSkills.length === 0 && !isPlanning && !startsGoal) return null;
  return (
    <View style={styles.chips}>
      {selectedSkills.map(({ id, name }) => (
        <RemovableChip key={id} label={`@${name}`} onRemove={() => onRemoveSkill?.(id)} />
      ))}
      {isPlanning && (
        <RemovableChip
          icon="list-outline"
          label={t('i18nSession.planMode')}
          onRemove={() => onExitPlanMode?.()}
        />
      )}
      {startsGoal && (
        <RemovableChip
          icon="flag-outline"
          label={t('i18nSession.goalMode')}
          onRemove={() => onGoalModeClose?.()}
        />
      )}
    </View>
  );
}

export function RemovableChip({
  icon,
  label,
  onRemove,
}: {
  icon?: IconName;
  label: string;
  onRemove: () => void;
}) {
  const { textSecondary } = useUnistyles().theme.colors;
  return (
    <PlainPressable feedback="fill" onPress={onRemove} style={styles.chip}>
      {icon && <Icon name={icon} size={14} color={textSecondary} />}
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
      <Icon name="close-circle" size={14} color={textSecondary} />
    </PlainPressable>
  );
}

export function ThreadModelButton({ name, onPress }: { name?: string; onPress?: () => void }) {
  const { textSecondary } = useUnistyles().theme.colors;
  if (!name || !onPress) return null;
  const press = () => {
    hapticsLight();
    onPress();
  };
  return (
    <PlainPressable feedback="fill" onPress={press} style={[styles.chip, styles.model]}>
      <Text numberOfLines={1} style={styles.label}>
        {name}
      </Text>
      <Icon name="chevron-down" size={14} color={textSecondary} />
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  chips: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: ui.space[2],
    paddingHorizontal: ui.space[3],
    paddingTop: ui.space[3],
  },
  chip: {
    ...composerControl.chip,
    maxWidth: '100%',
    paddingHorizontal: ui.space[3],
    backgroundColor: theme.colors.chat.panel,
  },
  model: { maxWidth: 160, backgroundColor: 'transparent' },
  label: { ...ui.type.label, flexShrink: 1, color: theme.colors.text },
}));
