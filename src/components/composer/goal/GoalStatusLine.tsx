/** The agent's goal, above the text of the composers. */
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { hitArea, touchGap, touchSize } from '@/components/ui/hitArea';
import { Icon, type IconName } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { useNowOf } from '@/hooks/useNow';
import { Modal } from '@/modal';
import { hapticsLight } from '@/platform/haptics';
import type { GoalState } from '@/sync/session/goalState';
import { t } from '@/text';
import { inkOf } from '@/theme/ink';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { type ApplyGoalAction, openEditObjective } from './goalMenu';
import { formatElapsed, GOAL_LOOKS, goalStatusColor } from './goalRules';

const TOUCH_SLOP = 8;

export type GoalStatusLineProps = {
  goal: GoalState;
  /** The machine that has dated the goal. */
  machineId?: string | null;
  onGoalAction: ApplyGoalAction;
  /** Ends the composer's goal mode. */
  onGoalModeClose?: () => void;
};

export function GoalStatusLine({ goal, machineId, onGoalAction, onGoalModeClose }: GoalStatusLineProps) {
  const { colors } = useUnistyles().theme;
  const { icon, label } = GOAL_LOOKS[goal.status];
  const color = goalStatusColor(goal.status, colors);
  const isActive = goal.status === 'active';

  const clear = async () => {
    const isSure = await Modal.confirm(t('i18nOther.clearGoal'), t('i18nOther.clearGoalConfirm'), {
      confirmText: t('i18nOther.clear'),
      destructive: true,
    });
    if (!isSure) return;
    await onGoalAction({ action: 'clear' });
    onGoalModeClose?.();
  };

  return (
    <View style={styles.line} testID="goal-status-line">
      <Icon name={icon} size={15} color={color} />
      <Text style={[styles.label, { color: inkOf(color, colors) }]}>{t(label)}</Text>
      <Text numberOfLines={1} style={styles.objective}>
        {goal.objective}
      </Text>
      <Elapsed since={goal.createdAt} machineId={machineId} />
      <View style={styles.buttons}>
        <LineButton
          icon="pencil"
          label={t('i18nOther.editGoal')}
          onPress={() => openEditObjective(goal, onGoalAction)}
        />
        <LineButton
          icon={isActive ? 'pause-outline' : 'play-outline'}
          label={t(isActive ? 'i18nOther.pause' : 'i18nOther.resume')}
          onPress={() => void onGoalAction({ action: isActive ? 'pause' : 'resume' })}
        />
        <LineButton icon="trash-outline" label={t('i18nOther.clearGoal')} onPress={() => void clear()} />
      </View>
    </View>
  );
}

/** A component of its own, so that the clock renders nothing else. */
function Elapsed({ since, machineId }: { since: string; machineId: GoalStatusLineProps['machineId'] }) {
  return <Text style={styles.elapsed}>{`· ${formatElapsed(since, useNowOf(machineId, 1000))}`}</Text>;
}

function LineButton({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) {
  const { textSecondary } = useUnistyles().theme.colors;
  const press = () => {
    hapticsLight();
    onPress();
  };
  return (
    <PlainPressable accessibilityLabel={label} hitSlop={TOUCH_SLOP} onPress={press} style={styles.button}>
      <Icon name={icon} size={16} color={textSecondary} />
    </PlainPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  line: {
    minHeight: touchSize(0),
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[1],
    marginHorizontal: ui.space[2],
    marginTop: ui.space[2],
    paddingHorizontal: ui.space[3],
    paddingVertical: ui.space[2],
    borderWidth: 1,
    borderColor: theme.colors.divider,
    borderRadius: ui.radius.control,
    backgroundColor: theme.colors.chat.panelLow,
  },
  label: { ...ui.type.label, ...semiBoldText(), flexShrink: 0 },
  objective: { ...ui.type.label, flex: 1, minWidth: 0, color: theme.colors.textSecondary },
  elapsed: { ...ui.type.label, flexShrink: 0, color: theme.colors.textSecondary },
  buttons: { flexDirection: 'row', gap: touchGap(ui.space[4], ui.space[3]), marginLeft: ui.space[3] },
  button: { ...hitArea(TOUCH_SLOP) },
}));
