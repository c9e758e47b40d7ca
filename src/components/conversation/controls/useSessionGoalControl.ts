/** Keeps the displayed goal of a conversation in sync with its machine, and changes it for the user. */
import { useEffect, useState } from 'react';
import { useActivePoll } from '@/hooks/useActivePoll';
import { useMachineReturn } from '@/hooks/useMachineReturn';
import { Modal } from '@/modal';
import { type GoalAction, getSessionGoal, setSessionGoal } from '@/sync/ops/interactions';
import type { GoalState } from '@/sync/session/goalState';
import { useDaemonSupports } from '@/sync/store/machineHooks';
import { useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';
import { createGoalControl } from './goalControl';

const REFRESH_MS = 4_000;

const SERVICES = {
  read: getSessionGoal,
  change: setSessionGoal,
  reportFailure: (error: unknown) => Modal.alert(t('i18nWobba.goalMode'), failureText(error)),
};

export function useSessionGoalControl(
  sessionId: string,
  machineId: string | undefined,
  isAgentWorking: boolean,
): {
  supported: boolean;
  goal: GoalState | null;
  applyGoalAction: (action: GoalAction) => Promise<boolean>;
} {
  const supported = useDaemonSupports(machineId, 'goal-control');
  const goal = useStorage((state) => state.sessions.get(sessionId)?.goal ?? null);
  const [control] = useState(() => createGoalControl(sessionId, SERVICES));
  useEffect(() => {
    // This runs at the start, and after each turn.
    if (supported && !isAgentWorking) void control.refresh();
  }, [control, supported, isAgentWorking]);
  useMachineReturn(supported ? machineId : null, control.refresh);
  useActivePoll(control.refresh, REFRESH_MS, supported && goal?.status === 'active');
  return { supported, goal, applyGoalAction: control.apply };
}
