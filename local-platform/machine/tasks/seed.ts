/**
 * The first work items of a new machine's personas: one in every state that needs no running agent, and some that were
 * done long ago.
 */
import type { RecordStore } from '../../contract';
import type { Schedules } from './schedules';
import type { Todo, WorkPlans } from './workPlans';

const SEEDED_KEY = 'machine/seeded/tasks';
const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;
/**
 * With pages of 20, as the tests ask for, these items alone need three pages.
 */
const WEEKS_DONE = 45;

type Seed = Partial<Todo> & { todoId: string; title: string };

/**
 * The items differ in status, in whom they wait for and in their threads. Fields left out here are
 * passed on as missing to `WorkPlans`.
 */
const CLOVER: Seed[] = [
  {
    todoId: 'clover-fence',
    title: 'Paint the fence',
    todoStatus: 'in_progress',
    waitingOn: 'user',
    ask: 'Which colour shall it have?',
    note: 'The paint shop closes at six.',
  },
  { todoId: 'clover-beans-work', title: 'Collect recipes for beans', threadIds: ['clover-beans'] },
  { todoId: 'clover-rain-work', title: 'Read the rain gauge every morning', threadIds: ['clover-rain'] },
  { todoId: 'clover-shed-work', title: 'List the tools in the shed', threadIds: ['clover-shed'] },
  { todoId: 'clover-spring', title: 'Plan the spring beds', todoStatus: 'in_progress' },
  {
    todoId: 'clover-seeds',
    title: 'Order the seeds',
    todoStatus: 'in_progress',
    waitingOn: 'external',
    note: 'The shop answers on Monday.',
  },
  { todoId: 'clover-meadow', title: 'Mow the meadow' },
  {
    todoId: 'clover-watering-work',
    title: 'Work out the weekly watering',
    todoStatus: 'completed',
    threadIds: ['clover-watering'],
  },
];

/** Runs only once, so that a removed item doesn't come back. */
export function seedTasks(store: RecordStore, plans: WorkPlans, schedules: Schedules, now: number): void {
  if (store.get(SEEDED_KEY)) return;
  store.set(SEEDED_KEY, true);
  const weekly = Array.from({ length: WEEKS_DONE }, (_, index): Seed => {
    const weeks = index + 1;
    // Goes from 7 days ago for the first item to 315 days ago for the last.
    const atMs = now - weeks * 7 * DAY_MS;
    return {
      todoId: `clover-week-${weeks}`,
      title: weeks === 1 ? 'Water the beds last week' : `Water the beds ${weeks} weeks ago`,
      todoStatus: 'completed',
      createdAtMs: atMs,
      updatedAtMs: atMs,
    };
  });
  const lately = CLOVER.map((todo, index) => {
    // The first item is 27 hours old and each further one an hour older, so the eighth is 34 hours
    // old. All are newer than the latest weekly item, at 168 hours.
    const atMs = now - (index + 27) * HOUR_MS;
    return { ...todo, createdAtMs: atMs, updatedAtMs: atMs };
  });
  // Passed from the newest to the oldest: the recent items first, then the weekly ones by growing
  // age.
  plans.add('clover', ...lately, ...weekly);

  // Ties the first two tasks to this conversation. The other two are created without one.
  const ofClover = { session_id: 'clover-main' };
  // No status is given, so `create` makes it active. It is the one task here that gets a next run.
  schedules.create({
    ...ofClover,
    id: 'weekly-report',
    name: 'Garden report',
    task_prompt: 'Write a short report about the garden.',
    schedule: { kind: 'cron', expr: '30 7 1 * *' },
  });
  // Being paused, it has no planned run until its status is set to active. The interval of six
  // hours then counts from that moment.
  schedules.create({
    ...ofClover,
    id: 'frost-warning',
    name: 'Warn of frost',
    task_prompt: 'Tell me when there will be frost tonight.',
    schedule: { kind: 'every', every_seconds: 6 * 3600 },
    status: 'paused',
  });
  // The completed status makes `create` skip its check for a time to come, so seeding also works
  // after this date.
  schedules.create({
    id: 'seed-swap',
    name: 'Remember the seed swap',
    task_prompt: 'Remind me of the seed swap at the library.',
    schedule: { kind: 'at', at: '2026-03-14T10:00:00' },
    workdir: '',
    status: 'completed',
  });
  // A manual schedule never yields a time, so this task runs when someone starts it.
  schedules.create({
    id: 'old-tool-list',
    name: 'Look through the tool list',
    task_prompt: 'Look through the tool list, and tell me what is missing.',
    schedule: { kind: 'manual' },
    workdir: '',
    status: 'paused',
  });
}
