/** Keeps the questions of agents fresh, and tells the user of each that no view shows. Draws nothing. */
import { useEffect, useRef } from 'react';
import { parseUserQuestion } from '@/attention/userQuestion';
import { refreshUserQuestions } from '@/attention/userQuestionOperations';
import { userQuestionStore, useUnclaimedUserQuestions } from '@/attention/userQuestionStore';
import { showActionToast } from '@/components/ui/toast/toast';
import { openConversation } from '@/components/wobba/useOpenConversation';
import { watchWindowFocus } from '@/platform/appState';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { subscribeAppEvent } from '@/sync/engine/appEvents';
import { useLocalMachineId, useMachineFilter } from '@/sync/store/machineHooks';
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';

export function UserQuestionHost() {
  useRouting();
  useEffect(() => {
    const ends = [
      subscribeAppEvent('norvo:user-question-updated', applyEvent),
      watchWindowFocus(() => void refreshUserQuestions()),
    ];
    return () => {
      for (const end of ends) end();
    };
  }, []);
  useAnnouncements();
  return null;
}

/** Where the questions are listed, and by which way they are answered. */
function useRouting(): void {
  const { machineId } = useMachineFilter();
  const localMachineId = useLocalMachineId();
  useEffect(() => {
    const hasLocalIpc = hasLocalDaemon();
    const listTarget = hasLocalIpc || !machineId ? 'local' : { machineId };
    userQuestionStore.getState().setRouting({ listTarget, localMachineId, hasLocalIpc });
    void refreshUserQuestions();
  }, [machineId, localMachineId]);
}

function applyEvent(event: unknown): void {
  const { action, question } = asJsonObject(event);
  userQuestionStore
    .getState()
    .applyEvent(typeof action === 'string' ? action : '', parseUserQuestion(question));
}

/** One that a view has shown and let go of unanswered is told again. */
function useAnnouncements(): void {
  const announced = useRef<ReadonlySet<string>>(new Set());
  const questions = useUnclaimedUserQuestions();
  useEffect(() => {
    const told = announced.current;
    announced.current = new Set(questions.map(({ id }) => id));
    for (const { id, sessionId, questions: items } of questions) {
      if (told.has(id)) continue;
      showActionToast({
        title: t('i18nSession.choiceNeeded'),
        message: items[0]?.question,
        actionLabel: t(sessionId ? 'i18nSession.goChoose' : 'i18nSession.gotIt'),
        onAction: () => sessionId && openConversation(sessionId),
        icon: 'help-circle-outline',
      });
    }
  }, [questions]);
}
