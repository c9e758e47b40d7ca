/*
 * Pits a resident plan of time 200 against snapshots that are older, as old or missing, and checks
 * which plan `hydratePlanSnapshot` returns.
 */
import { expect, test } from 'vitest';
import { hydratePlanSnapshot } from './planSnapshot';
import type { LivePlan } from './reducerTypes';

const resident: LivePlan = { todos: [{ id: 'x', content: 'mine', status: 'pending' }], timestamp: 200 };
const todos = [
  { id: 'given', content: 'one', status: 'completed' as const, priority: 'high' as const },
  { content: 'two', status: 'pending' as const },
];
/**
 * The second step gets its id from its index, 1. The first loses its `high`, because the priority
 * is set after the step's own fields are spread.
 */
const hydrated = [
  { id: 'given', content: 'one', status: 'completed', priority: 'medium' },
  { id: 'todo-1', content: 'two', status: 'pending', priority: 'medium' },
];

// Unless `keepResident` is set, the resident plan must be strictly newer (200 > 100, but not 200 >
// 200) and the snapshot must name no entry.
test.each([
  { snapshot: 'older', given: { todos, timestamp: 100 }, kept: true },
  { snapshot: 'as old', given: { todos, timestamp: 200 }, kept: false },
  { snapshot: 'older, with its entry', given: { todos, timestamp: 100, sourceEntryId: 'e' }, kept: false },
])('a snapshot that is $snapshot', ({ given, kept }) => {
  expect(hydratePlanSnapshot(resident, given)).toEqual(kept ? resident : { ...given, todos: hydrated });
  expect(hydratePlanSnapshot(null, given)).toEqual({ ...given, todos: hydrated });
  expect(hydratePlanSnapshot(resident, given, true)).toBe(resident);
});

test('a machine without a plan ends the resident one; a machine that sends none does not', () => {
  expect(hydratePlanSnapshot(resident, null)).toBeNull();
  expect(hydratePlanSnapshot(resident, null, true)).toBe(resident);
  expect(hydratePlanSnapshot(resident, undefined)).toBe(resident);
});
