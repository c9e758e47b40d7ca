import { useSessionTodoList } from '@/components/todos/useSessionTodoList';
import { t } from '@/text';
import { useCompletedTodoPages } from './useCompletedTodoPages';
import { WobbaTodoList } from './WobbaTodoList';

export type TodosTabProps = { sessionId: string };

export function TodosTab({ sessionId }: TodosTabProps) {
  return (
    <WobbaTodoList
      todos={useSessionTodoList(sessionId)}
      completed={useCompletedTodoPages(sessionId)}
      emptyText={t('i18nWobba.noTodosOther')}
    />
  );
}
