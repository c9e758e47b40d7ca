import { useState } from 'react';
import { quickCreateSession } from '@/components/conversation/start/quickCreateSession';
import { onDemand } from '@/components/ui/onDemand';
import { watchPlace } from '@/components/wobba/runConversationNav';
import { openConversation } from '@/components/wobba/useOpenConversation';
import { Modal } from '@/modal';
import { machineCreateThread } from '@/sync/ops/sessionSpawn';
import { findReusableEmptyThread } from '@/sync/session/reusableThread';
import { useMachineFilter } from '@/sync/store/machineHooks';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { CHAT_WORKDIR } from '@/utils/chatWorkdir';
import { failureText } from '@/utils/errorText';
import { NorvoLauncher, OWN_AGENT } from './NorvoLauncher';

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
    const isHere = watchPlace();
    create()
      .then((sessionId) => {
        if (!sessionId || !isHere()) return;
        onNavigate?.();
        openConversation(sessionId);
      })
      .catch((error: unknown) => Modal.alert(t('common.error'), failureText(error)))
      .finally(() => setBusy(false));
  };

  const launch = () => {
    if (!machineId || !storage.getState().settings.useEnhancedSessionWizard) return showLauncher();
    const props = { machineId, currentModelId: 'default', onSelect: showLauncher };
    Modal.show({ component: WobbaModelPicker, props });
  };

  const showLauncher = (modelId?: string) => {
    let hasChosen = false;
    const choose = (create: () => Promise<string | null>) => {
      // The dialog can be pressed a second time before it has closed.
      if (hasChosen) return;
      hasChosen = true;
      Modal.hide(dialog);
      start(create);
    };
    const dialog = Modal.show({
      component: NorvoLauncher,
      props: {
        title: t('newSession.selectAgent'),
        onChange: (agent: string) => choose(() => createPlain(machineId, agent, modelId)),
        onCreateGoalSession: () => choose(() => createWithGoal(modelId)),
      },
    });
  };

  return { busy, launch };
}

async function createPlain(
  machineId: string | undefined,
  agent: string,
  modelId: string | undefined,
): Promise<string> {
  if (!machineId) throw new Error(t('thread.noMachine'));
  const place = { machineId, workdir: CHAT_WORKDIR };
  storage.getState().upsertThreadProject(place);
  // An existing empty conversation may use another model.
  const empty = modelId ? null : findReusableEmptyThread(place);
  if (empty) return empty.id;
  const thread = await machineCreateThread(machineId, { agent, workdir: CHAT_WORKDIR, modelId });
  if (!thread) throw new Error(t('loadError.actionHint'));
  storage.getState().applySessions([thread]);
  return thread.id;
}

/** Returns null if the user cancels. */
async function createWithGoal(modelId: string | undefined): Promise<string | null> {
  const answer = await Modal.prompt(t('i18nAuth.goal'), t('i18nAuth.goalPrompt'), {
    placeholder: t('i18nAuth.goalExample'),
    confirmText: t('i18nAuth.start'),
  });
  const objective = answer?.trim();
  if (!objective) return null;
  const result = await quickCreateSession({ vendor: OWN_AGENT, modelId, initialGoal: { objective } });
  if (result.ok) return result.sessionId;
  if (result.cancelled) return null;
  throw new Error(result.error);
}
