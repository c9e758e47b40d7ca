/** Decides which plan is kept when a page of the transcript brings the machine's own. */
import type { LivePlan, PlanItem } from './reducerTypes';

/** The session's plan, as its machine sends it with a page. */
export type PlanSnapshot = {
  todos: (Pick<PlanItem, 'content' | 'status'> & Partial<PlanItem>)[];
  timestamp: number;
  /** The transcript entry from which it was taken. */
  sourceEntryId?: string;
};

/**
 * Null means that the session has no plan.
 * @param snapshot null when the machine has no plan, undefined when it sent none
 * @param keepResident the resident plan changed while the page was on its way
 */
export function hydratePlanSnapshot(
  resident: LivePlan | null | undefined,
  snapshot: PlanSnapshot | null | undefined,
  keepResident = false,
): LivePlan | null {
  if (keepResident || snapshot === undefined) return resident ?? null;
  if (snapshot === null) return null;
  if (resident && !snapshot.sourceEntryId && resident.timestamp > snapshot.timestamp) return resident;
  return {
    ...snapshot,
    todos: snapshot.todos.map((todo, index) => ({
      ...todo,
      id: todo.id || `todo-${index}`,
      priority: 'medium',
    })),
  };
}
