import { router } from 'expo-router';
import { useOpenRequests } from '@/components/decisions/useOpenRequests';
import { WobbaPendingCards } from '@/components/decisions/WobbaPendingCards';
import { usePendingCount } from '@/components/decisions/WobbaPendingEntry';
import { useTasksFailure } from '@/components/tasks/useConversationTasks';
import { dockStyles } from '@/components/ui/request/dockStyles';
import { Text } from '@/components/ui/Text';
import { useWobbaForMainThread } from '@/sync/personas/useWobbas';
import { useStorage } from '@/sync/store/storage';
import { buildTaskList } from '@/sync/tasks/taskList';
import { useWobbaWorkItems } from '@/sync/tasks/useWobbaWorkItems';
import { t } from '@/text';
import { taskHref } from '../detail/detailRoutes';
import { LinkList, LinkRow, Section } from './RailSection';

/**
 * Shows what waits for the user in a conversation. A persona's main conversation always has this section, since users
 * look there.
 */
export function RailPendingSection({ sessionId }: { sessionId: string }) {
  const wobba = useWobbaForMainThread(sessionId);
  const machineId = useStorage(({ sessions }) => sessions.get(sessionId)?.metadata?.machineId);
  // A persona's cards may come from any machine on which it works.
  const sourceMachineId = machineId || (wobba ? undefined : null);
  const cardCount = usePendingCount(sessionId, sourceMachineId);
  // These requests show in the conversation itself, above its composer.
  const { count: requestCount } = useOpenRequests(sessionId);
  const workItems = useWobbaWorkItems(machineId, wobba?.id);
  // A task may wait for the user without a card.
  const tasks =
    workItems.mode === 'ok'
      ? buildTaskList(workItems.data).open.filter(
          ({ display, openCardCount }) => display === 'needs_you' && openCardCount === 0,
        )
      : [];
  const count = cardCount + requestCount + tasks.length;
  // The section says that nothing is waiting only once that is known. An empty id avoids a subscription to the
  // transcript, which changes often and doesn't matter here.
  const tasksFailure = useTasksFailure('', machineId ?? '', wobba?.id);
  const isKnown = !wobba || (workItems.mode !== 'loading' && !tasksFailure);
  if (!wobba && cardCount === 0) return null;
  return (
    <Section
      title={t('i18nOther.pending')}
      icon="file-tray-outline"
      trailing={isKnown || count > 0 ? count : undefined}
      trailingTestID="session-rail-pending-count"
      testID="session-rail-pending"
    >
      {cardCount === 0 && requestCount > 0 && (
        <Text style={dockStyles.hint}>{t('i18nFinal.threadWaiting')}</Text>
      )}
      {(cardCount > 0 || (isKnown && count === 0)) && (
        <WobbaPendingCards
          wobbaId={sessionId}
          sourceMachineId={sourceMachineId}
          quoteSessionId={sessionId}
          dense
        />
      )}
      {tasks.length > 0 && (
        <LinkList>
          {tasks.map(({ taskId, title, ask }) => (
            <LinkRow
              key={taskId}
              icon="list-outline"
              title={title}
              detail={ask ?? ''}
              endIcon="chevron-forward"
              onPress={() => router.push(taskHref(sessionId, taskId, wobba?.name))}
              testID={`session-rail-${taskId}`}
            />
          ))}
        </LinkList>
      )}
    </Section>
  );
}
