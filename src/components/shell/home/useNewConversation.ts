import { useState } from 'react';
import { notePlace } from '@/components/navigation/notePlace';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { onDemand } from '@/components/ui/onDemand';
import { type ActionOptions, runAction } from '@/hooks/useAction';
import { Modal } from '@/modal';
import { useWobbaMachineId } from '@/sync/personas/useWobbas';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useDaemonCapabilityStatus, useMachineFilter } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import { canCreateTask, WOBBA_TASK_CAPABILITY } from '@/sync/tasks/createTask';
import { t } from '@/text';

const NorvoLauncher = onDemand(async () => (await import('./NorvoLauncher')).NorvoLauncher);
const creation = () => import('./createConversation');
const WobbaModelPicker = onDemand(
  async () => (await import('@/components/models/WobbaModelPicker')).WobbaModelPicker,
);

/**
 * Begins a conversation that is listed with the persona's threads, and opens it. For the default persona this is a plain
 * one, which belongs to none: it first asks for its kind, and before that for its model if the user has set it so. `launch` is undefined if the machine can't begin threads of other personas.
 */
export function useNewConversation(wobba: WobbaRecord) {
  const { machineId } = useMachineFilter();
  const wobbaMachineId = useWobbaMachineId();
  const taskStatus = useDaemonCapabilityStatus(wobbaMachineId, WOBBA_TASK_CAPABILITY);
  const [busy, setBusy] = useState(false);

  const start = async (
    create: () => Promise<string>,
    { owner, onFailure }: { owner?: WobbaRecord; onFailure?: ActionOptions<string>['onFailure'] } = {},
  ): Promise<void> => {
    setBusy(true);
    const isHere = notePlace();
    await runAction(create, {
      onFailure,
      onDone: (sessionId) => {
        if (!isHere()) return;
        // The persona's list doesn't have the thread yet.
        const hints = owner && { machineId: wobbaMachineId, wobbaId: owner.id, threadId: sessionId };
        openConversation(sessionId, hints ?? { machineId });
      },
    });
    setBusy(false);
  };

  const startWithGoal = async (modelId?: string) => {
    const { confirmDisk, createWithGoal } = await creation();
    if (!(await confirmDisk(machineId))) return;
    const ask = async (message: string, defaultValue?: string) => {
      const answer = await Modal.prompt(t('i18nAuth.goal'), message, {
        defaultValue,
        placeholder: t('i18nAuth.goalExample'),
        confirmText: t('i18nAuth.start'),
      });
      const goal = answer?.trim();
      if (!goal) return;
      await start(() => createWithGoal(goal, machineId, modelId), {
        // The dialog opens again with the typed goal, which would otherwise be lost.
        onFailure: (_, words) => void ask(words, goal),
      });
    };
    await ask(t('i18nAuth.goalPrompt'));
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
        onChange: (agent: string) =>
          choose(() => start(async () => (await creation()).createPlain(machineId, agent, modelId))),
        onCreateGoalSession: () => choose(() => startWithGoal(modelId)),
      },
    });
  };

  if (wobba.isDefault) return { busy, launch };
  const startThread = () =>
    void start(async () => (await creation()).createThreadOf(wobba, wobbaMachineId), { owner: wobba });
  return { busy, launch: canCreateTask(wobba, taskStatus) ? startThread : undefined };
}
