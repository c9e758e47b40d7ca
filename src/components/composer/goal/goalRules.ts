/** The icons, texts and colours for the states of a goal, and the formatting of its numbers. */
import type { IconName } from '@/components/ui/icons/Icon';
import type { GoalState } from '@/sync/session/goalState';
import type { TextKey } from '@/text';
import type { ThemeColors } from '@/theme/themeTypes';

type GoalStatus = GoalState['status'];

export const GOAL_LOOKS = {
  active: { icon: 'flag', label: 'i18nOther.ongoingGoal', title: 'i18nOther.goalActive' },
  paused: { icon: 'pause-circle-outline', label: 'i18nOther.paused', title: 'i18nOther.goalPaused' },
  blocked: { icon: 'alert-circle-outline', label: 'i18nOther.blocked', title: 'i18nOther.goalBlocked' },
  usage_limited: {
    icon: 'speedometer-outline',
    label: 'i18nOther.usageLimit',
    title: 'i18nOther.usageLimit',
  },
  budget_limited: { icon: 'wallet-outline', label: 'i18nOther.budgetLimit', title: 'i18nOther.budgetLimit' },
  complete: {
    icon: 'checkmark-circle-outline',
    label: 'i18nOther.completed',
    title: 'i18nOther.goalComplete',
  },
} as const satisfies Record<GoalStatus, { icon: IconName; label: TextKey; title: TextKey }>;

export function goalStatusColor(status: GoalStatus, { permission, success, textLink }: ThemeColors): string {
  switch (status) {
    case 'paused':
      return permission.bypass;
    case 'blocked':
    case 'usage_limited':
    case 'budget_limited':
      return permission.yolo;
    case 'complete':
      return success;
    case 'active':
      return textLink;
  }
}

export function formatElapsed(createdAt: string, now: number): string {
  const seconds = Math.max(0, Math.floor((now - Date.parse(createdAt)) / 1000));
  if (Number.isNaN(seconds)) return '0s';
  if (seconds < 60) return `${seconds}s`;
  return seconds < 3600 ? `${Math.floor(seconds / 60)}m` : `${Math.floor(seconds / 3600)}h`;
}

/** Null removes the budget. Undefined means that the user cancelled or typed no valid number. */
export function parseBudgetInput(text: string | null): number | null | undefined {
  if (text === null) return undefined;
  if (!text.trim()) return null;
  const budget = Math.round(Number(text.replace(/[,\s]/g, '')));
  return Number.isFinite(budget) && budget > 0 ? budget : undefined;
}
