import { useState } from 'react';
import { quickCreateSession } from '@/components/conversation/start/quickCreateSession';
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

/** Asks what kind of conversation it is to be, starts it, and opens it after `onNavigate`. */
export function useNewConversation(onNavigate?: () => void) {
  const { machineId } = useMachineFilter();
  const [busy, setBusy] = useState(false);

  const start = (create: () => Promise<string | null>) => {
    setBusy(true);
    create()
      .then((sessionId) => {
        if (!sessionId) return;
        onNavigate?.();
        openConversation(sessionId);
      })
      .catch((error: unknown) => Modal.alert(t('common.error'), failureText(error)))
      .finally(() => setBusy(false));
  };

  const launch = () => {
    let hasChosen = false;
    const choose = (create: () => Promise<string | null>) => {
      // A second press may come before the dialog has gone.
      if (hasChosen) return;
      hasChosen = true;
      Modal.hide(dialog);
      start(create);
    };
    const dialog = Modal.show({
      component: NorvoLauncher,
      props: {
        title: t('newSession.selectAgent'),
        onChange: (agent: string) => choose(() => createPlain(machineId, agent)),
        onCreateGoalSession: () => choose(createWithGoal),
      },
    });
  };

  return { busy, launch };
}

async function createPlain(machineId: string | undefined, agent: string): Promise<string> {
  if (!machineId) throw new Error(t('thread.noMachine'));
  const place = { machineId, workdir: CHAT_WORKDIR };
  storage.getState().upsertThreadProject(place);
  const empty = findReusableEmptyThread(place);
  if (empty) return empty.id;
  const thread = await machineCreateThread(machineId, { agent, workdir: CHAT_WORKDIR });
  if (!thread) throw new Error(t('loadError.actionHint'));
  storage.getState().applySessions([thread]);
  return thread.id;
}

/** Null when the user thought better of it. */
async function createWithGoal(): Promise<string | null> {
  const answer = await Modal.prompt(t('i18nAuth.goal'), t('i18nAuth.goalPrompt'), {
    placeholder: t('i18nAuth.goalExample'),
    confirmText: t('i18nAuth.start'),
  });
  const objective = answer?.trim();
  if (!objective) return null;
  const result = await quickCreateSession({ vendor: OWN_AGENT, initialGoal: { objective } });
  if (result.ok) return result.sessionId;
  if (result.cancelled) return null;
  throw new Error(result.error);
}
