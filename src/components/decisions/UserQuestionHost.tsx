/** Keeps the questions of agents fresh, and announces each one that no view shows. Draws nothing. */
import { useEffect, useRef } from 'react';
import { parseUserQuestion, type UserQuestion } from '@/attention/userQuestion';
import { refreshUserQuestions } from '@/attention/userQuestionOperations';
import { userQuestionStore, useUnclaimedUserQuestions } from '@/attention/userQuestionStore';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { showActionToast } from '@/components/ui/toast/toast';
import { useCurrentToast } from '@/components/ui/toast/toastPresenter';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { useRequestRouting } from './useRequestRouting';

/** While the app starts, the conversation that will show a question may be a moment behind. */
const ANNOUNCE_AFTER_MS = 400;

export function UserQuestionHost() {
  useRequestRouting(userQuestionStore.getState().setRouting, refreshUserQuestions);
  useEffect(() => subscribeAppEvent('norvo:user-question-updated', applyEvent), []);
  useAnnouncements();
  return null;
}

function applyEvent(event: unknown): void {
  const { action, question } = asJsonObject(event);
  userQuestionStore
    .getState()
    .applyEvent(typeof action === 'string' ? action : '', parseUserQuestion(question));
}

/**
 * One at a time: a notice takes the place of the one before, so that of two questions asked at once the first would go
 * unseen. A question that a view has shown and closed unanswered is announced again.
 */
function useAnnouncements(): void {
  const questions = useUnclaimedUserQuestions();
  const toast = useCurrentToast();
  const announced = useRef<ReadonlySet<string>>(new Set());
  const notice = useRef<{ questionId: string; dismiss: () => void }>(undefined);
  useEffect(() => {
    const isOpen = (questionId: string) => questions.some(({ id }) => id === questionId);
    announced.current = new Set([...announced.current].filter(isOpen));
    if (notice.current && !isOpen(notice.current.questionId)) {
      notice.current.dismiss();
      notice.current = undefined;
    }
    const next = toast ? undefined : questions.find(({ id }) => !announced.current.has(id));
    if (!next) return;
    const timer = setTimeout(() => {
      announced.current = new Set(announced.current).add(next.id);
      notice.current = { questionId: next.id, dismiss: announce(next) };
    }, ANNOUNCE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [questions, toast]);
}

function announce({ sessionId, machineId, questions: [first] }: UserQuestion): () => void {
  return showActionToast({
    title: t('i18nSession.choiceNeeded'),
    message: first?.question,
    actionLabel: t(sessionId ? 'i18nSession.goChoose' : 'i18nSession.gotIt'),
    onAction: () => sessionId && openConversation(sessionId, { machineId }),
    icon: 'help-circle-outline',
  });
}
