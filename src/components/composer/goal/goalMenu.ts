/** The dialogs that change a goal. */
import { onDemand } from '@/components/ui/onDemand';
import { Modal } from '@/modal';
import { hapticsLight } from '@/platform/haptics';
import type { GoalAction } from '@/sync/ops/interactions';
import type { GoalState } from '@/sync/session/goalState';
import { t } from '@/text';
import { GOAL_LOOKS, parseBudgetInput } from './goalRules';

const GoalEditModal = onDemand(async () => (await import('./GoalEditModal')).GoalEditModal);

/** Shows its own errors, and resolves with whether the change was made. */
export type ApplyGoalAction = (action: GoalAction) => Promise<boolean>;

export function openGoalMenu(goal: GoalState, onGoalAction: ApplyGoalAction): void {
  hapticsLight();
  const isActive = goal.status === 'active';
  Modal.alert(t(GOAL_LOOKS[goal.status].title), goal.objective, [
    { text: t('i18nOther.editGoal'), onPress: () => openEditObjective(goal, onGoalAction) },
    {
      text: t(isActive ? 'i18nOther.pause' : 'i18nOther.resume'),
      onPress: () => void onGoalAction({ action: isActive ? 'pause' : 'resume' }),
    },
    { text: t('i18nOther.setBudget'), onPress: () => void promptSetBudget(goal, onGoalAction) },
    {
      text: t('i18nOther.clearGoal'),
      style: 'destructive',
      onPress: () => void onGoalAction({ action: 'clear' }),
    },
    { text: t('i18nOther.cancel'), style: 'cancel' },
  ]);
}

export function openEditObjective(goal: GoalState, onGoalAction: ApplyGoalAction): void {
  const save = async (objective: string) =>
    objective === goal.objective || onGoalAction({ action: 'edit_objective', objective });
  Modal.show({ component: GoalEditModal, props: { objective: goal.objective, save } });
}

export async function promptSetBudget(goal: GoalState, onGoalAction: ApplyGoalAction): Promise<void> {
  const answer = await Modal.prompt(t('i18nOther.setBudget'), t('i18nOther.budgetHint'), {
    defaultValue: goal.tokenBudget?.toString() ?? '',
    placeholder: t('i18nOther.budgetExample'),
    inputType: 'numeric',
  });
  const tokenBudget = parseBudgetInput(answer);
  if (tokenBudget !== undefined) await onGoalAction({ action: 'set_budget', tokenBudget });
}
