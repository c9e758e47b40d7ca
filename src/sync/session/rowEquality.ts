/**
 * Checks whether a session's row brings anything new. Rows that don't are kept as they are, so that no screen renders
 * again; each refresh of the list compares thousands of them.
 */
import { plainDataEqual } from '@/utils/plainDataEqual';
import { type GoalState, goalStateEqual } from './goalState';

type Row = Readonly<Record<string, unknown>> & { goal?: GoalState | null };

/** Whether `next` differs in anything but the time of its last sign of life. */
export function sessionRowChanged(previous: Row | null | undefined, next: Row): boolean {
  if (!previous) return true;
  if (previous === next) return false;
  for (const key in next) {
    if (fieldChanged(key, previous, next)) return true;
  }
  for (const key in previous) {
    if (!(key in next) && fieldChanged(key, previous, next)) return true;
  }
  return false;
}

function fieldChanged(key: string, previous: Row, next: Row): boolean {
  if (key === 'activeAt') return false;
  if (key === 'goal') return !goalStateEqual(previous.goal, next.goal);
  return !plainDataEqual(previous[key], next[key]);
}
