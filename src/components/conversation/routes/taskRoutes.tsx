/** The pages that open from the tasks of a conversation: a task, one of its cards, and one of its threads. */
import { router, useLocalSearchParams } from 'expo-router';
import type { ReactNode } from 'react';
import { decisionTitleFor } from '@/attention/cardTitles';
import { useDecisionDockStore } from '@/attention/decisionDockStore';
import { InteractionRequest } from '@/components/decisions/InteractionRequest';
import { MissingSessionState } from '@/components/navigation/missing/MissingSessionState';
import { useMissingSessionResolver } from '@/components/navigation/missing/useMissingSessionResolver';
import { useDismissPanels, useLeavePage, useNavBack } from '@/components/navigation/navActions';
import { TaskCardBody } from '@/components/tasks/pages/TaskCardBody';
import { TaskDetailBody } from '@/components/tasks/pages/TaskDetailBody';
import { TaskPageChrome, type TaskPageChromeProps } from '@/components/tasks/pages/TaskPageChrome';
import { useConversationTasks, useTasksFailure } from '@/components/tasks/useConversationTasks';
import { useTaskRemove } from '@/components/tasks/useTaskRemove';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { useSession } from '@/sync/store/sessionHooks';
import { cardTaskId, findTask } from '@/sync/tasks/taskList';
import { taskThreadTitle } from '@/sync/tasks/taskTexts';
import { t } from '@/text';
import { cardHref, taskThreadHref } from '../detail/detailRoutes';
import { ThreadSessionPage } from '../page/ThreadSessionPage';
import { NavSheetFrame } from './NavSheetFrame';

/**
 * Shows one task of the conversation. The list may still be loading or may have failed to load, so
 * the task can be undefined at first and appear in a later render.
 */
export function TaskRoute() {
  const { id, taskId, back } = useLocalSearchParams<{ id: string; taskId: string; back?: string }>();
  const { list, ownerName, machineId, wobba, loading } = useConversationTasks(id);
  const leave = useLeavePage(conversationHref(id));
  const dismiss = useDismissPanels();
  // Handed on below only for a task of kind 'item'. For other kinds, `onRemove` is undefined.
  const remove = useTaskRemove(wobba, machineId, leave);
  const failure = useTasksFailure(id, machineId, wobba?.id);
  const task = findTask(list, taskId);
  // A task counts as missing only once loading has ended without a failure. Until then the title
  // stays empty, so the panel doesn't announce a missing task too early.
  const isMissing = !task && !loading && !failure;
  const title = task?.title ?? (isMissing ? t('i18nAuth.taskDetails') : '');
  // The error and the waiting state both require that there is no task. One that is already in the
  // list stays visible during a reload or after a failed one. `TaskDetailBody` gets an undefined
  // task only when it is missing.
  return (
    <TaskPanel sessionId={id} kind="detail" title={title} backLabel={back}>
      {failure && !task ? (
        <LoadErrorState error={failure.error} onRetry={failure.retry} />
      ) : loading && !task ? (
        <WaitingForConversation sessionId={id} />
      ) : (
        <TaskDetailBody
          task={task}
          machineId={machineId}
          ownerName={ownerName}
          onBackToChat={dismiss}
          onRemove={task?.kind === 'item' ? remove : undefined}
          onOpenCard={(cardId) => router.push(cardHref(id, cardId, taskId, title))}
          onOpenThread={(thread) =>
            router.push(taskThreadHref(id, thread.threadId, taskThreadTitle(thread), title, machineId))
          }
        />
      )}
    </TaskPanel>
  );
}

/**
 * Shows one card, reached from its task or directly by a link. `taskId` is therefore optional, and
 * `task` is null without it.
 */
export function CardRoute() {
  const { id, cardId, taskId, back } = useLocalSearchParams<{
    id: string;
    cardId: string;
    taskId?: string;
    back?: string;
  }>();
  const { list, machineId } = useConversationTasks(id);
  // If the task consists only of this card, its page below would be empty, so it closes too.
  const leave = useLeavePage(conversationHref(id), taskId === cardTaskId(cardId) ? 2 : 1);
  const task = taskId ? findTask(list, taskId) : null;
  // A link can open a card that belongs to no task.
  const openCard = useDecisionDockStore(({ cards }) =>
    cards.find((card) => card.id === cardId && card.sourceMachineId === machineId),
  );
  // The title in the task's own list wins. A card outside any task takes its title from the open
  // cards, and with neither the title is empty.
  const title =
    task?.cards.find((card) => card.cardId === cardId)?.title ?? (openCard ? decisionTitleFor(openCard) : '');
  // The request is addressed by machine and card id together, so the card can't show before the
  // machine is known.
  return (
    <TaskPanel sessionId={id} kind="card" title={title} backLabel={back}>
      {machineId ? (
        <TaskCardBody
          task={task}
          cardId={cardId}
          renderCard={(requestId, onCompleted) => (
            <InteractionRequest target={{ machineId, requestId }} onCompleted={onCompleted} />
          )}
          onCompleted={leave}
          onOpenThread={(threadId, name) => router.push(taskThreadHref(id, threadId, name, title, machineId))}
        />
      ) : (
        <WaitingForConversation sessionId={id} />
      )}
    </TaskPanel>
  );
}

/** Shows the thread itself, which the user can read and answer without leaving the conversation. */
export function TaskThreadRoute() {
  // `title` travels in the address, so the panel has a heading before the thread's session is in
  // the store. Without it, the session's name is used once it is there.
  const { id, threadId, title, back } = useLocalSearchParams<{
    id: string;
    threadId: string;
    title?: string;
    back?: string;
  }>();
  const thread = useSession(threadId);
  return (
    <TaskPanel
      sessionId={id}
      kind="thread"
      title={title || (thread ? getSessionName(thread) : '')}
      backLabel={back}
    >
      <ThreadSessionPage key={threadId} id={threadId} presentation="drawer" />
    </TaskPanel>
  );
}

/** The address may name a conversation that no longer exists. */
function WaitingForConversation({ sessionId }: { sessionId: string }) {
  const session = useSession(sessionId);
  const { view, retry } = useMissingSessionResolver(sessionId, session);
  // If the session is in the store, only its other data is awaited, so a plain notice is enough.
  // If not, the resolver's view shows, with a way to retry.
  return session ? <CenteredNotice /> : <MissingSessionState view={view} onRetry={retry} />;
}

/**
 * The common shell of the three routes above. The frame and the back button share one fallback,
 * the conversation itself, while the close button uses `dismiss` instead of going back.
 */
function TaskPanel({
  sessionId,
  children,
  ...chrome
}: Pick<TaskPageChromeProps, 'kind' | 'title' | 'backLabel'> & { sessionId: string; children: ReactNode }) {
  const fallback = conversationHref(sessionId);
  const goBack = useNavBack(fallback);
  const dismiss = useDismissPanels();
  // The title can be empty while data loads. The frame then takes a general label, so it isn't
  // left without one, but the chrome still gets the empty title.
  return (
    <NavSheetFrame
      kind="panel"
      label={chrome.title || t('i18nSession.progress')}
      fallback={fallback}
      testID={`task-panel-${chrome.kind}`}
    >
      <TaskPageChrome {...chrome} onBack={goBack} onClose={dismiss}>
        {children}
      </TaskPageChrome>
    </NavSheetFrame>
  );
}

/** Where going back leads if the page was opened by its address. */
function conversationHref(id: string) {
  // `as const` keeps the path a literal type, not just a string.
  return { pathname: '/session/[id]', params: { id } } as const;
}
