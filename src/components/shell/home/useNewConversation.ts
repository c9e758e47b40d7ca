import { useState } from 'react';
import { notePlace } from '@/components/navigation/notePlace';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { onDemand } from '@/components/ui/onDemand';
import { Modal } from '@/modal';
import { useMachineFilter } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { failureText } from '@/utils/errorText';

const NorvoLauncher = onDemand(async () => (await import('./NorvoLauncher')).NorvoLauncher);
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

  const start = (create: () => Promise<string | null>) => {
    setBusy(true);
    const isHere = notePlace();
    create()
      .then((sessionId) => {
        if (!sessionId || !isHere()) return;
        onNavigate?.();
        openConversation(sessionId, { machineId });
      })
      .catch((error: unknown) => Modal.alert(t('common.error'), failureText(error)))
      .finally(() => setBusy(false));
  };

  const startWithGoal = async (modelId?: string) => {
    const answer = await Modal.prompt(t('i18nAuth.goal'), t('i18nAuth.goalPrompt'), {
      placeholder: t('i18nAuth.goalExample'),
      confirmText: t('i18nAuth.start'),
    });
    const objective = answer?.trim();
    if (objective) start(async () => (await creation()).createWithGoal(objective, machineId, modelId));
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
