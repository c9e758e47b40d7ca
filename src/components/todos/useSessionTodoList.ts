import { useSessionTodos } from '@/sync/store/transcriptHooks';
import { activeTodos } from '@/sync/transcript/reducer/planTodos';
import type { PlanItem } from '@/sync/transcript/reducer/reducerTypes';

/** Returns the open items of a conversation's plan, or null if it never had one. */
export function useSessionTodoList(sessionId: string): readonly PlanItem[] | null {
  return activeTodos(useSessionTodos(sessionId));
}
