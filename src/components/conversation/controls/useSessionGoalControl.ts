/** Keeps the goal of the conversation on screen in step with its machine, and changes it for the user. */
import { useEffect, useState } from 'react';
import { useActivePoll } from '@/hooks/useActivePoll';
import { Modal } from '@/modal';
import { type GoalAction, getSessionGoal, setSessionGoal } from '@/sync/ops/interactions';
import type { GoalState } from '@/sync/session/goalState';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import { storage, useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { type Clock, systemClock } from '@/utils/clock';
import { failureText } from '@/utils/errorText';

const REFRESH_MS = 4_000;
/** A goal reaches its machine with a message, which may still be on its way. */
const READS_BEFORE_CHANGE = 10;
const READ_PAUSE_MS = 400;

export function useSessionGoalControl(
  sessionId: string,
  machineId: string | undefined,
  isAgentWorking: boolean,
): { supported: boolean; goal: GoalState | null; applyGoalAction: (action: GoalAction) => Promise<void> } {
  const supported = useDaemonSupports(machineId, 'goal-control');
  const goal = useStorage((state) => state.sessions.get(sessionId)?.goal ?? null);
  const [control] = useState(() => createGoalControl(sessionId));
  useEffect(() => {
    // At the start, and when a turn is over.
    if (supported && !isAgentWorking) void control.refresh();
  }, [control, supported, isAgentWorking]);
  useActivePoll(control.refresh, REFRESH_MS, supported && goal?.status === 'active');
  return { supported, goal, applyGoalAction: control.apply };
}

/** What the user sees until the machine has answered. */
export function goalAfter(goal: GoalState | null, change: GoalAction, now: string): GoalState | null {
  if (!goal || change.action === 'clear') return null;
  const changed = { ...goal, updatedAt: now };
  switch (change.action) {
    case 'pause':
      return { ...changed, status: 'paused' };
    case 'resume':
      return { ...changed, status: 'active' };
    case 'edit_objective':
      return { ...changed, objective: change.objective || goal.objective };
    case 'set_budget':
      return { ...changed, tokenBudget: change.tokenBudget };
  }
}

export function createGoalControl(
  sessionId: string,
  { read, change }: { read: typeof getSessionGoal; change: typeof setSessionGoal } = {
    read: getSessionGoal,
    change: setSessionGoal,
  },
  clock: Clock = systemClock,
) {
  let changesUnderWay = 0;
  let changes = 0;
  const show = (goal: GoalState | null) => storage.getState().updateSessionGoal(sessionId, goal);

  /** An answer from before a change would take that back on the screen. */
  const refresh = async (): Promise<void> => {
    const changesBefore = changes;
    if (changesUnderWay > 0) return;
    const goal = await read(sessionId);
    if (goal && changes === changesBefore) show(goal);
  };

  const untilMachineHasGoal = async (): Promise<void> => {
    for (let left = READS_BEFORE_CHANGE; left > 0; left--) {
      if (await read(sessionId)) return;
      await new Promise<void>((resolve) => clock.after(READ_PAUSE_MS, resolve));
    }
  };

  return {
    refresh,
    async apply(action: GoalAction): Promise<void> {
      changes += 1;
      changesUnderWay += 1;
      const held = storage.getState().sessions.get(sessionId)?.goal ?? null;
      show(goalAfter(held, action, new Date().toISOString()));
      try {
        if (action.action !== 'clear') await untilMachineHasGoal();
        await change(sessionId, action);
      } catch (error) {
        Modal.alert(t('i18nWobba.goalMode'), failureText(error));
      } finally {
        changesUnderWay -= 1;
      }
      await refresh();
    },
  };
}
