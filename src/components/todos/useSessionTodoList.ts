import { useSessionTodos } from '@/sync/store/transcriptHooks';
import { activeTodos } from '@/sync/transcript/reducer/planTodos';
import type { PlanItem } from '@/sync/transcript/reducer/reducerTypes';

/** What is left of a conversation's plan; null when it never had one. */
export function useSessionTodoList(sessionId: string): readonly PlanItem[] | null {
  return activeTodos(useSessionTodos(sessionId));
}
