/** Keeps the questions of agents fresh, and announces each question and permission that no view shows. Draws nothing. */
import { useEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { type OpenRequest, useOpenRequestStore } from '@/attention/openRequests';
import { parseUserQuestion, type UserQuestion } from '@/attention/userQuestion';
import { refreshUserQuestions } from '@/attention/userQuestionOperations';
import { userQuestionStore, useUnclaimedUserQuestions } from '@/attention/userQuestionStore';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { requestWords } from '@/components/tools/permission/permissionDetails';
import { showActionToast } from '@/components/ui/toast/toast';
import { useCurrentToast } from '@/components/ui/toast/toastPresenter';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { storage, useStorage } from '@/sync/store/storage';
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { useRequestRouting } from './useRequestRouting';

type PermissionRequest = Extract<OpenRequest, { kind: 'permission' }>;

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

type Notice = {
  id: string;
  title: string;
  message?: string;
  sessionId: string | null;
  machineId: string | null;
};

/**
 * One at a time: a notice takes the place of the one before, so that of two questions asked at once the first would go
 * unseen. A question that a view has shown and closed unanswered is announced again.
 */
function useAnnouncements(): void {
  const questions = useUnclaimedUserQuestions();
  const permissions = useUnclaimedPermissions();
  const answerable = useAnswerable(permissions);
  const toast = useCurrentToast();
  const announced = useRef<ReadonlySet<string>>(new Set());
  const notice = useRef<{ id: string; dismiss: () => void }>(undefined);
  useEffect(() => {
    const open = [...questions, ...permissions.map(({ request }) => request)];
    const isOpen = (openId: string) => open.some(({ id }) => id === openId);
    announced.current = new Set([...announced.current].filter(isOpen));
    if (notice.current && !isOpen(notice.current.id)) {
      notice.current.dismiss();
      notice.current = undefined;
    }
    const notices = [...questions.map(questionNotice), ...answerable.map(permissionNotice)];
    const next = toast ? undefined : notices.find(({ id }) => !announced.current.has(id));
    if (!next) return;
    const timer = setTimeout(() => {
      announced.current = new Set(announced.current).add(next.id);
      notice.current = { id: next.id, dismiss: announce(next) };
    }, ANNOUNCE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [questions, permissions, answerable, toast]);
}

function useUnclaimedPermissions(): readonly PermissionRequest[] {
  const claims = useStore(userQuestionStore, (state) => state.claims);
  return useOpenRequestStore(
    useShallow(({ requests }) =>
      requests.filter(
        (request): request is PermissionRequest =>
          request.kind === 'permission' && !claims.has(request.sessionId),
      ),
    ),
  );
}

/** Leaves out the permissions that can't be given now, because their machine is away. */
function useAnswerable(permissions: readonly PermissionRequest[]): readonly PermissionRequest[] {
  return useStorage(
    useShallow(({ sessions }) =>
      permissions.filter(({ sessionId }) => sessions.get(sessionId)?.presence === 'online'),
    ),
  );
}

function questionNotice({ id, sessionId, machineId, questions: [first] }: UserQuestion): Notice {
  return { id, title: t('i18nSession.choiceNeeded'), message: first?.question, sessionId, machineId };
}

function permissionNotice({ request, sessionId, machineId }: PermissionRequest): Notice {
  const { metadata = null } = storage.getState().sessions.get(sessionId) ?? {};
  const { label, value } = requestWords(request, metadata);
  return { id: request.id, title: label, message: value, sessionId, machineId };
}

function announce({ title, message, sessionId, machineId }: Notice): () => void {
  return showActionToast({
    title,
    message,
    actionLabel: t(sessionId ? 'i18nSession.goChoose' : 'i18nSession.gotIt'),
    onAction: () => sessionId && openConversation(sessionId, { machineId }),
    icon: 'help-circle-outline',
  });
}
