import { memo } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import type { ToolStepEntry } from '@/sync/transcript/items/toolGroup';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { toolStepTrailModel } from './toolSteps';

export type ToolStepTrailProps = {
  steps: readonly ToolStepEntry[];
  /** Shown for a group without steps. */
  fallbackTitle: string;
  /** When expanded, the list shows the calls themselves, and the trail only its title. */
  expanded: boolean;
  onPress: () => void;
};

const MARK = 14;
const RUNNING_DOT = 8;
const STEP_DOT = 5;

/** The header of a group of tool calls: whether the agent still works, and its last few steps. */
export const ToolStepTrail = memo(function ToolStepTrail({
  steps,
  fallbackTitle,
  expanded,
  onPress,
}: ToolStepTrailProps) {
  const { colors } = useUnistyles().theme;
  const { running, total, shown } = toolStepTrailModel(steps);
  const progress = running ? t('chatList.stepsRunning') : t('chatList.stepsDone', { count: total });
  const title = total > 0 ? progress : fallbackTitle;

  return (
    <PlainPressable
      testID="tool-step-trail"
      aria-label={title}
      aria-expanded={expanded}
      onPress={onPress}
      style={styles.trail}
    >
      <View style={styles.row}>
        {running ? (
          <StatusDot isPulsing size={RUNNING_DOT} color={colors.textLink} style={styles.runningDot} />
        ) : (
          <Icon name="checkmark-circle-outline" size={MARK} color={colors.textSecondary} />
        )}
        <Text numberOfLines={1} style={[styles.label, running ? styles.current : styles.title]}>
          {title}
        </Text>
        <Icon name={expanded ? 'chevron-down' : 'chevron-forward'} size={13} color={colors.textSecondary} />
      </View>
      {!expanded && total > 0 && (
        <View style={styles.steps}>
          {shown.map(({ id, label, state, current }) => {
            const failed = state === 'error';
            const dot = failed ? colors.textDestructive : current ? colors.textLink : colors.divider;
            return (
              <View key={id} style={styles.row}>
                <StatusDot size={STEP_DOT} color={dot} />
                <Text
                  numberOfLines={1}
                  style={[styles.label, current && styles.current, failed && styles.failed]}
                >
                  {label}
                </Text>
              </View>
            );
          })}
        </View>
      )}
    </PlainPressable>
  );
});

const styles = StyleSheet.create((theme) => ({
  trail: {
    alignSelf: 'flex-start',
    maxWidth: '100%',
    padding: ui.space[2],
    gap: ui.space[1],
    marginVertical: ui.space[1],
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.surface,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  runningDot: { marginHorizontal: (MARK - RUNNING_DOT) / 2 },
  steps: {
    marginLeft: MARK / 2,
    paddingLeft: ui.space[3],
    gap: ui.space[1],
    borderLeftWidth: 2 * StyleSheet.hairlineWidth,
    borderLeftColor: theme.colors.divider,
  },
  label: { ...ui.type.label, flexShrink: 1, color: theme.colors.textSecondary },
  title: { ...semiBoldText(), color: theme.colors.textSecondary },
  current: { ...semiBoldText(), color: theme.colors.text },
  failed: { textDecorationLine: 'line-through', color: theme.colors.textSecondary },
}));
