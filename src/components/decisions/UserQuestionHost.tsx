/** Keeps the questions of agents fresh, and announces each question and new permission that no view shows. Draws nothing. */
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { useShallow } from 'zustand/react/shallow';
import { type OpenRequest, useOpenRequestStore } from '@/attention/openRequests';
import { parseUserQuestion, type UserQuestion } from '@/attention/userQuestion';
import { refreshUserQuestions } from '@/attention/userQuestionOperations';
import { userQuestionStore, useUnclaimedUserQuestions } from '@/attention/userQuestionStore';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { requestWords } from '@/components/tools/permission/permissionDetails';
import { useOverlayActive } from '@/components/ui/sheet/overlayStore';
import { showActionToast } from '@/components/ui/toast/toast';
import { useCurrentToast } from '@/components/ui/toast/toastPresenter';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { nowOf } from '@/utils/otherClocks';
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
 * unseen. Dialogs and sheets come first, since a notice would cover their buttons, and lead to a page beneath them.
 */
function useAnnouncements(): void {
  const questions = useUnclaimedUserQuestions();
  const permissions = useNewPermissions();
  const claims = useStore(userQuestionStore, (state) => state.claims);
  const toast = useCurrentToast();
  const isCovered = useOverlayActive();
  const announced = useRef(new Set<string>());
  const notice = useRef<{ id: string; dismiss: () => boolean }>(undefined);
  useEffect(() => {
    const inFront = permissions.filter(({ sessionId }) => claims.has(sessionId));
    const elsewhere = permissions.filter((permission) => !inFront.includes(permission));
    const notices = [...questions.map(questionNotice), ...elsewhere.map(permissionNotice)];
    const shown = notice.current;
    if (shown && (isCovered || !notices.some(({ id }) => id === shown.id))) {
      const wasInterrupted = shown.dismiss() && isCovered;
      if (wasInterrupted) announced.current.delete(shown.id);
      notice.current = undefined;
    }

    // A question that a view has shown and closed unanswered is announced again. A permission is announced only once, and
    // not at all after the user has seen it.
    const seen = inFront.map(({ request }) => request.id);
    const known = new Set([...notices.map(({ id }) => id), ...seen]);
    announced.current = new Set([...announced.current, ...seen].filter((id) => known.has(id)));
    const next = toast || isCovered ? undefined : notices.find(({ id }) => !announced.current.has(id));
    if (!next) return;
    const timer = setTimeout(() => {
      announced.current.add(next.id);
      notice.current = { id: next.id, dismiss: announce(next) };
    }, ANNOUNCE_AFTER_MS);
    return () => clearTimeout(timer);
  }, [questions, permissions, claims, toast, isCovered]);
}

/** Leaves out the permissions that waited already when the app started. The counts in the lists tell of these. */
function useNewPermissions(): readonly PermissionRequest[] {
  const [startedAt] = useState(Date.now);
  return useOpenRequestStore(
    useShallow(({ requests }) =>
      requests.filter(
        (request): request is PermissionRequest =>
          request.kind === 'permission' &&
          (request.request.createdAt ?? 0) > nowOf(request.machineId, startedAt),
      ),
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

function announce({ title, message, sessionId, machineId }: Notice): () => boolean {
  return showActionToast({
    title,
    message,
    actionLabel: t(sessionId ? 'i18nSession.goChoose' : 'i18nSession.gotIt'),
    onAction: () => sessionId && openConversation(sessionId, { machineId }),
    icon: 'help-circle-outline',
  });
}
