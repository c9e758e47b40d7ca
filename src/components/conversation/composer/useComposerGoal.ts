import type { SessionComposer } from '@/components/drafts/composerStore';
import { Modal } from '@/modal';
import { hapticsLight } from '@/platform/haptics';
import { t } from '@/text';
import { useSessionGoalControl } from '../controls/useSessionGoalControl';

/** The composer's props for the agent's goal, and for whether the next message sets one. */
export function useComposerGoal(
  { sessionId, setGoalMode }: SessionComposer,
  goalModeActive: boolean,
  agent: { machineId: string | undefined; isWorking: boolean; waitsForPermission: boolean },
) {
  const { supported, goal, applyGoalAction } = useSessionGoalControl(
    sessionId,
    agent.machineId,
    agent.isWorking,
  );
  const toggleGoalMode = () => {
    if (agent.waitsForPermission) {
      Modal.alert(t('i18nWobba.goalMode'), t('i18nWobba.goalPermissionPending'));
      return;
    }
    hapticsLight();
    setGoalMode(!goalModeActive);
  };
  return {
    goalModeActive,
    onGoalModeClick: toggleGoalMode,
    onGoalModeClose: () => setGoalMode(false),
    goalControlSupported: supported,
    goal,
    onGoalAction: applyGoalAction,
  };
}
