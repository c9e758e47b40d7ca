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
import { setMinimized } from '@/live/activeCall';
import { subscribeAppEvent } from '@/sync/machines/appEvents';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { asJsonObject } from '@/utils/json';
import { nowOf } from '@/utils/otherClocks';
import { useNotices } from './useNotices';
import { useRequestRouting } from './useRequestRouting';

type PermissionRequest = Extract<OpenRequest, { kind: 'permission' }>;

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

function useAnnouncements(): void {
  const questions = useUnclaimedUserQuestions();
  const permissions = useNewPermissions();
  const claims = useStore(userQuestionStore, (state) => state.claims);
  const isOverlaid = useOverlayActive();
  const announced = useRef(new Set<string>());
  const inFront = permissions.filter(({ sessionId }) => claims.has(sessionId));
  const elsewhere = permissions.filter((permission) => !inFront.includes(permission));
  const notices = [...questions.map(questionNotice), ...elsewhere.map(permissionNotice)];
  const next = () => {
    // A question that a view has shown and closed unanswered is announced again. A permission is announced only once, and
    // not at all after the user has seen it. One that came under a drawer or a dialog may still be left unseen.
    const shown = inFront.map(({ request }) => request.id);
    const known = new Set([...notices.map(({ id }) => id), ...shown]);
    const seen = isOverlaid ? [] : shown;
    announced.current = new Set([...announced.current, ...seen].filter((id) => known.has(id)));
    return notices.find(({ id }) => !announced.current.has(id));
  };
  useNotices({
    next,
    isOpen: (shown) => notices.some(({ id }) => id === shown.id),
    setAnnounced: ({ id }, isAnnounced) => announced.current[isAnnounced ? 'add' : 'delete'](id),
    show: announce,
  });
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
    onAction: () => {
      if (!sessionId) return;
      // The screen of a call would cover the conversation.
      setMinimized(true);
      openConversation(sessionId, { machineId });
    },
    icon: 'help-circle-outline',
  });
}
