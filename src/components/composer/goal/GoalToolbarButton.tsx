/**
 * The button for the conversation's goal among the composer's controls. It also shows that the next message will start
 * one.
 */
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { Modal } from '@/modal';
import { hapticsLight } from '@/platform/haptics';
import type { GoalState } from '@/sync/session/goalState';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { composerControl } from '../composerControl';
import { type ApplyGoalAction, openGoalMenu } from './goalMenu';
import { GOAL_LOOKS, goalStatusColor } from './goalRules';

/** The hit area doesn't grow sideways, where the neighbours are. */
const TOUCH_SLOP = { top: 5, bottom: 10 };

export type GoalToolbarButtonProps = {
  goal?: GoalState | null;
  /** The next message starts a goal. */
  goalModeActive?: boolean;
  onGoalModeClick?: () => void;
  onGoalModeClose?: () => void;
  onGoalAction?: ApplyGoalAction;
};

export function GoalToolbarButton({
  goal,
  goalModeActive = false,
  onGoalModeClick,
  onGoalModeClose,
  onGoalAction,
}: GoalToolbarButtonProps) {
  const { colors } = useUnistyles().theme;
  const restColor = goalModeActive ? colors.textLink : colors.button.secondary.tint;
  const color = goal ? goalStatusColor(goal.status, colors) : restColor;
  const icon = goal ? GOAL_LOOKS[goal.status].icon : goalModeActive ? 'flag' : 'flag-outline';

  const press = () => {
    if (goal && onGoalAction) {
      openGoalMenu(goal, onGoalAction);
      return;
    }
    hapticsLight();
    if (!goalModeActive) {
      onGoalModeClick?.();
      return;
    }
    Modal.alert(t('i18nOther.goalMode'), t('i18nOther.nextGoal'), [
      { text: t('i18nOther.disableGoalMode'), style: 'destructive', onPress: onGoalModeClose },
      { text: t('i18nOther.cancel'), style: 'cancel' },
    ]);
  };

  return (
    <PlainPressable
      hitSlop={TOUCH_SLOP}
      onPress={press}
      pressedStyle={styles.pressed}
      style={styles.pill}
      testID="goal-toolbar-button"
    >
      <Icon name={icon} size={14} color={color} />
      <Text numberOfLines={1} style={[styles.label, { color: inkOf(color, colors) }]}>
        {t('i18nOther.goal')}
      </Text>
    </PlainPressable>
  );
}

const styles = StyleSheet.create({
  pill: { ...composerControl.chip, flexShrink: 0, paddingHorizontal: ui.space[2] },
  pressed: { opacity: 0.7 },
  label: { ...ui.type.label, ...semiBoldText() },
});
