import { beforeEach, expect, test, vi } from 'vitest';
import type { GoalAction } from '@/sync/ops/interactions';
import type { GoalState } from '@/sync/session/goalState';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import { requestsByHand, settled } from '@/sync/transcript/windowSync/requestsByHand.fixture';
import { manualClock } from '@/utils/manualClock.fixture';
import { noteTime } from '@/utils/otherClocks';
import { createGoalControl, goalAfter } from './goalControl';

const GOAL: GoalState = {
  objective: 'Weed the bed',
  status: 'active',
  tokenBudget: null,
  tokensUsed: 0,
  consecutiveFailures: 0,
  createdAt: '',
  updatedAt: '',
};

const shown = () => storage.getState().sessions.get('a')?.goal;

beforeEach(() => {
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow()]);
  storage.getState().updateSessionGoal('a', GOAL);
});

test.each<[GoalAction, Partial<GoalState> | null]>([
  [{ action: 'pause' }, { status: 'paused' }],
  [{ action: 'edit_objective', objective: '' }, { objective: GOAL.objective }],
  [{ action: 'set_budget', tokenBudget: 5 }, { tokenBudget: 5 }],
  [{ action: 'clear' }, null],
])('%o shows at once', (action, change) => {
  expect(goalAfter(GOAL, action, 'now')).toEqual(change && { ...GOAL, updatedAt: 'now', ...change });
  expect(goalAfter(null, action, 'now')).toBeNull();
});

test('a change waits for a goal that has not arrived yet, and no older answer undoes it on the screen', async () => {
  const reads = requestsByHand<[sessionId: string], GoalState | null>();
  const changes = requestsByHand<[sessionId: string, action: GoalAction], void>();
  const clock = manualClock();
  const reportFailure = vi.fn();
  const control = createGoalControl('a', { read: reads.ask, change: changes.ask, reportFailure }, clock);
  void control.refresh();
  const paused = control.apply({ action: 'pause' });
  reads.next().answer(GOAL);
  reads.next().answer(null);
  await settled();
  expect(shown()?.status).toBe('paused');
  expect(changes.waiting).toEqual([]);

  clock.pass(400);
  await settled();
  reads.next().answer(GOAL);
  await settled();
  changes.next().fail();
  await settled();
  expect(reportFailure).toHaveBeenCalledOnce();
  expect(shown()?.status).toBe('active');
  reads.next().answer(null);
  expect(await paused).toBe(false);
  expect(shown()?.status).toBe('active');
});

test.each([
  [0, 0, 'Sow'],
  // The message did not arrive.
  [8_100, 0, GOAL.objective],
  [0, -3_600_000, 'Sow'],
  [8_100, 3_600_000, GOAL.objective],
])(
  '%i ms after a message has set a goal, its machine, %i ms ahead, may return the previous one',
  async (age, lead, objective) => {
    noteTime('m', Date.now() + lead);
    const read = async () => ({ ...GOAL, createdAt: new Date(0).toISOString() });
    const control = createGoalControl('a', {
      read,
      change: vi.fn(),
      reportFailure: vi.fn(),
    });
    const createdAt = new Date(Date.now() + lead - age).toISOString();
    storage.getState().updateSessionGoal('a', { ...GOAL, objective: 'Sow', createdAt });
    await control.refresh();
    expect(shown()?.objective).toBe(objective);
  },
);
