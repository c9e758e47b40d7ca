/** Changes the goal of a conversation, on the screen at once and then on its machine. */
import { machineIdForSession } from '@/sync/ops/envelope';
import type { GoalAction, getSessionGoal, setSessionGoal } from '@/sync/ops/interactions';
import type { GoalState } from '@/sync/session/goalState';
import { storage } from '@/sync/store/storage';
import { type Clock, systemClock } from '@/utils/clock';
import { nowOf } from '@/utils/otherClocks';

/** A goal reaches its machine with a message, which may not have arrived yet. */
const READS_BEFORE_CHANGE = 10;
const READ_PAUSE_MS = 400;
/** For this long after a message has set a goal, the machine may still return the previous one. */
const GOAL_ARRIVES_WITHIN_MS = 8_000;

type GoalServices = {
  read: typeof getSessionGoal;
  change: typeof setSessionGoal;
  reportFailure: (error: unknown) => void;
};

/** The goal that shows until the machine has answered. */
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

/** All times are the machine's. */
function isOvertaken(goal: GoalState, current: GoalState | null, machineNowMs: number): boolean {
  const currentSince = Date.parse(current?.createdAt ?? '');
  return Date.parse(goal.createdAt) < currentSince && machineNowMs - currentSince < GOAL_ARRIVES_WITHIN_MS;
}

export function createGoalControl(
  sessionId: string,
  { read, change, reportFailure }: GoalServices,
  clock: Clock = systemClock,
) {
  let changesUnderWay = 0;
  let changes = 0;
  const machineNow = () => nowOf(machineIdForSession(sessionId));
  const currentGoal = () => storage.getState().sessions.get(sessionId)?.goal ?? null;
  const show = (goal: GoalState | null) => storage.getState().updateSessionGoal(sessionId, goal);

  /** Ignores an answer that was requested before a change, since it would undo the change on the screen. */
  const refresh = async (): Promise<void> => {
    const changesBefore = changes;
    if (changesUnderWay > 0) return;
    const goal = await read(sessionId);
    if (goal && changes === changesBefore && !isOvertaken(goal, currentGoal(), machineNow())) show(goal);
  };

  const untilMachineHasGoal = async (): Promise<void> => {
    for (let left = READS_BEFORE_CHANGE; left > 0 && !(await read(sessionId)); left--) {
      await new Promise<void>((resolve) => clock.after(READ_PAUSE_MS, resolve));
    }
  };

  return {
    refresh,
    /** Resolves with whether the machine has made the change, and never rejects. */
    async apply(action: GoalAction): Promise<boolean> {
      changes += 1;
      changesUnderWay += 1;
      const before = currentGoal();
      show(goalAfter(before, action, new Date(machineNow()).toISOString()));
      const expected = currentGoal();
      let isDone = false;
      try {
        if (action.action !== 'clear') await untilMachineHasGoal();
        await change(sessionId, action);
        isDone = true;
      } catch (error) {
        // A machine that is away can't tell its goal.
        if (currentGoal() === expected) show(before);
        reportFailure(error);
      } finally {
        changesUnderWay -= 1;
      }
      await refresh();
      return isDone;
    },
  };
}
