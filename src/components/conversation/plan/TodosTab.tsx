import { useIsTranscriptLoaded, useTranscriptFailure } from '@/components/tasks/useConversationTasks';
import { useSessionTodoList } from '@/components/todos/useSessionTodoList';
import { CenteredNotice } from '@/components/ui/CenteredNotice';
import { LoadErrorState } from '@/components/ui/LoadErrorState';
import { t } from '@/text';
import { useCompletedTodoPages } from './useCompletedTodoPages';
import { WobbaTodoList } from './WobbaTodoList';

export type TodosTabProps = { sessionId: string };

export function TodosTab({ sessionId }: TodosTabProps) {
  const todos = useSessionTodoList(sessionId);
  const completed = useCompletedTodoPages(sessionId);
  const isLoaded = useIsTranscriptLoaded(sessionId);
  const failure = useTranscriptFailure(sessionId);
  if (!todos && failure) return <LoadErrorState error={failure.error} onRetry={failure.retry} />;
  if (!todos && !isLoaded) return <CenteredNotice />;
  return <WobbaTodoList todos={todos} completed={completed} emptyText={t('i18nWobba.noTodosOther')} />;
}
