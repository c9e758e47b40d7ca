/**
 * Lists what waits for the user in other conversations of a persona and that none of its open tasks shows, such as a card
 * in a finished task.
 */
import { router } from 'expo-router';
import { decisionTitleFor } from '@/attention/cardTitles';
import { awaitingCards } from '@/attention/decisionViews';
import type { OpenRequest } from '@/attention/openRequests';
import { openConversation } from '@/components/navigation/useOpenConversation';
import { requestWords } from '@/components/tools/permission/permissionDetails';
import { Item } from '@/components/ui/Item';
import { ItemGroup } from '@/components/ui/ItemGroup';
import { RowIcon } from '@/components/ui/page/RowIcon';
import { getSessionName } from '@/sync/session/sessionPresentation';
import { storage } from '@/sync/store/storage';
import type { TaskRow } from '@/sync/tasks/taskList';
import { t } from '@/text';
import { revealHidden } from '@/utils/revealHidden';
import { openCardPage } from './openCardPage';
import { useDecisionView, useRequestsElsewhere } from './useDecisionViews';

export function RequestsElsewhere({
  mainThreadId,
  openTasks,
}: {
  mainThreadId: string;
  openTasks: readonly Pick<TaskRow, 'cards' | 'threads'>[];
}) {
  const inTasks = openTasks.flatMap(({ cards }) => cards.filter(({ open }) => open));
  // A new card is known before the machine lists it in its task. It would show here for a moment.
  const atWork = new Set([
    mainThreadId,
    ...openTasks.flatMap(({ threads }) => threads.map(({ threadId }) => threadId)),
  ]);
  const waiting = [
    ...awaitingCards(useDecisionView(mainThreadId))
      .filter(
        ({ id, sessionId }) => !atWork.has(sessionId ?? '') && !inTasks.some(({ cardId }) => cardId === id),
      )
      .map((card) => ({
        id: card.id,
        sessionId: card.sessionId,
        title: decisionTitleFor(card),
        open: () => openCardPage(router, card),
      })),
    ...useRequestsElsewhere(mainThreadId).map((request) => ({
      id: request.request.id,
      sessionId: request.sessionId,
      title: requestTitle(request),
      open: () => openConversation(request.sessionId, { machineId: request.machineId }),
    })),
  ];
  if (waiting.length === 0) return null;
  const { sessions } = storage.getState();
  return (
    <ItemGroup title={t('i18nWobba.pendingCount', { count: waiting.length })} testID="requests-elsewhere">
      {waiting.map(({ id, sessionId, title, open }) => {
        const session = sessions.get(sessionId ?? '');
        return (
          <Item
            key={id}
            title={title}
            subtitle={session && getSessionName(session)}
            icon={<RowIcon name="help-circle-outline" />}
            onPress={open}
          />
        );
      })}
    </ItemGroup>
  );
}

export function requestTitle({ kind, request, sessionId }: OpenRequest): string {
  switch (kind) {
    case 'permission':
      return requestWords(request, storage.getState().sessions.get(sessionId)?.metadata ?? null).value;
    case 'secret':
      return revealHidden(request.label);
    case 'question':
      return revealHidden(request.questions[0]?.question ?? '');
  }
}
