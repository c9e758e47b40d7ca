/** Which plan survives when a page of the transcript brings the machine's own. */
import type { PlanItem } from './reducerTypes';

/** The session's plan as its machine tells it with a page. */
export type PlanSnapshot = {
  todos: (Pick<PlanItem, 'content' | 'status'> & Partial<PlanItem>)[];
  timestamp: number;
  /** The transcript entry from which it was taken. */
  sourceEntryId?: string;
};
