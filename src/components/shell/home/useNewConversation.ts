import { useState } from 'react';
import { notePlace } from '@/components/navigation/notePlace';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { onDemand } from '@/components/ui/onDemand';
import { runAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { useMachineFilter } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';

const NorvoLauncher = onDemand(async () => (await import('./NorvoLauncher')).NorvoLauncher);
const GoalEditModal = onDemand(
  async () => (await import('@/components/composer/goal/GoalEditModal')).GoalEditModal,
);
const creation = () => import('./createConversation');
const WobbaModelPicker = onDemand(
  async () => (await import('@/components/models/WobbaModelPicker')).WobbaModelPicker,
);

/**
 * Asks for the kind of the new conversation, and first for its model if the user has set it so. Then creates
 * the conversation, calls `onNavigate` and opens it.
 */
export function useNewConversation(onNavigate?: () => void) {
  const { machineId } = useMachineFilter();
  const [busy, setBusy] = useState(false);

  /** Resolves with whether the conversation was created, and shows why not. */
  const start = async (create: () => Promise<string>): Promise<boolean> => {
    setBusy(true);
    const isHere = notePlace();
    const isCreated = await runAction(create, {
      onDone: (sessionId) => {
        if (!isHere()) return;
        onNavigate?.();
        openConversation(sessionId, { machineId });
      },
    });
    setBusy(false);
    return isCreated;
  };

  const startWithGoal = async (modelId?: string) => {
    const { confirmDisk, createWithGoal } = await creation();
    if (!(await confirmDisk(machineId))) return;
    Modal.show({
      component: GoalEditModal,
      props: {
        title: t('i18nAuth.goal'),
        hint: t('i18nAuth.goalPrompt'),
        placeholder: t('i18nAuth.goalExample'),
        saveLabel: t('i18nAuth.start'),
        save: (objective: string) => start(() => createWithGoal(objective, machineId, modelId)),
      },
    });
  };

  const launch = () => {
    if (!machineId || !storage.getState().settings.useEnhancedSessionWizard) return showLauncher();
    const props = { machineId, currentModelId: 'default', onSelect: showLauncher };
    Modal.show({ component: WobbaModelPicker, props });
  };

  const showLauncher = (modelId?: string) => {
    let hasChosen = false;
    const choose = (next: () => unknown) => {
      // The dialog can be pressed a second time before it has closed.
      if (hasChosen) return;
      hasChosen = true;
      Modal.hide(dialog);
      next();
    };
    const dialog = Modal.show({
      component: NorvoLauncher,
      props: {
        title: t('newSession.selectAgent'),
        machineId,
        onChange: (agent: string) =>
          choose(() => start(async () => (await creation()).createPlain(machineId, agent, modelId))),
        onCreateGoalSession: () => choose(() => startWithGoal(modelId)),
      },
    });
  };

  return { busy, launch };
}
