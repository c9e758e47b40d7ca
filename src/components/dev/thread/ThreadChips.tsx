/** The chips of the simple composer: attachments and options of the next message, and the agent's model. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { composerControl } from '@/components/composer/composerControl';
import { RemovableChip } from '@/components/composer/RemovableChip';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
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
  // Otherwise the goal has a button of its own.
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

export function ThreadModelButton({ name, onPress }: { name?: string; onPress?: () => void }) {
  const { textSecondary } = useUnistyles().theme.colors;
  if (!name || !onPress) return null;
  const press = () => {
    hapticsLight();
    onPress();
  };
  return (
    <PlainPressable feedback="fill" onPress={press} style={styles.model}>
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
  model: { ...composerControl.chip, maxWidth: 160, paddingHorizontal: ui.space[3] },
  label: { ...ui.type.label, flexShrink: 1, color: theme.colors.text },
}));
