/*
 * Checks work items, flows, scheduled tasks and cron times. The tests of the first two drive a
 * whole test machine through its messages. The schedule test builds `Schedules` directly with a
 * test clock and a fake run, and the cron tests call `nextCronTime` alone. A machine is kept in a
 * shared variable so that it is ended after its test, even a failed one.
 */
import { afterEach, expect, test } from 'vitest';
import { memoryStore, startTestMachine, TestClock, type TestMachine } from '../testMachine';
import { nextCronTime } from './cron';
import { type Schedule, Schedules } from './schedules';

type Head = {
  revision: number;
  items: {
    todoId: string;
    title: string;
    acceptance: string;
    threads: { state: string }[];
    cards: unknown[];
  }[];
  doneTotal: number;
  doneNextCursor: string | null;
};

/**
 * Stays null in tests that start no machine, and the hook below then has nothing to end.
 */
let machine: TestMachine | null = null;
afterEach(async () => {
  await machine?.end();
  machine = null;
});

const headOf = (test: TestMachine, wobbaId: string) =>
  test.onMachine<Head>('wobba-work-items', { wobbaId, doneLimit: 20 });

test("a dispatched thread is listed as the persona's work until it is removed", async () => {
  machine = await startTestMachine();
  const { waitForEvent, send, onMachine } = machine;
  await send('welcome', 'dispatch decide with me');
  // The card comes from a running agent, so the list is read after the card is announced.
  await waitForEvent('daemon-notification', ({ channel }) => channel === 'card-updated');
  const asking = await headOf(machine, 'default');
  // `toMatchObject` compares the length of arrays, so there must be exactly one item with one
  // thread and one card.
  expect(asking.items).toMatchObject([{ threads: [{ state: 'running' }], cards: [{ open: true }] }]);

  await onMachine('wobba-task-remove', { wobbaId: 'default', todoId: asking.items[0]?.todoId });
  const { cards } = await onMachine<{ cards: unknown[] }>('card-list', { status: 'pending' });
  // Removing the item must also withdraw the question that its thread had asked.
  expect(cards).toEqual([]);
  const after = await headOf(machine, 'default');
  expect(after.items).toEqual([]);
  // The removal has to raise the revision, as a change to the list.
  expect(after.revision).toBeGreaterThan(asking.revision);
});

test('items that were done long ago are loaded page by page', async () => {
  machine = await startTestMachine();
  const head = await headOf(machine, 'clover');
  // The set drops order and repetition, so the check is that these three states occur and no
  // others.
  const states = head.items.flatMap(({ threads }) => threads.map(({ state }) => state));
  expect(new Set(states)).toEqual(new Set(['handed_back', 'failed', 'stopped']));
  let cursor = head.doneNextCursor;
  // The head already holds the first page, as `headOf` asks for 20 done items. The 45 weekly items
  // of the seed are enough to fill it.
  let count = 20;
  while (cursor) {
    const page = await machine.onMachine<{ items: unknown[]; nextCursor: string | null }>(
      'wobba-work-items-page',
      { wobbaId: 'clover', section: 'done', cursor, limit: 20 },
    );
    count += page.items.length;
    cursor = page.nextCursor;
  }
  // A page that skipped or repeated items would make the sum differ from the total.
  expect(count).toBe(head.doneTotal);
});

test('a running flow reports its steps, and appears among the background work', async () => {
  machine = await startTestMachine();
  const { send, idle, session, onMachine, waitForEvent } = machine;
  await send('empty-conversation', 'show me a flow');
  await waitForEvent('daemon-notification', ({ channel }) => channel === 'host-event');
  await idle('empty-conversation');
  const { projection } = await session('empty-conversation');
  const { flow } = await onMachine<{ flow: { nodes: { status: string }[] } }>('get-orchestration-flow', {
    profileId: projection.surface.ownerProfileId,
  });
  // Comparing with an array of five also fixes the number of steps.
  expect(flow.nodes.map(({ status }) => status)).toEqual(Array(5).fill('completed'));
  const { data } = await onMachine<{ data: { kind: string; status: string }[] }>('list-work-items', {
    sessionId: 'empty-conversation',
  });
  // Order matters here: the thread is listed first, then one entry for each of the five steps.
  expect(data.map(({ kind }) => kind)).toEqual(['task_thread', ...Array(5).fill('dag_node')]);
});

test('scheduled tasks run when they are due, and end after their last run', async () => {
  const clock = new TestClock();
  const runs: [string, number][] = [];
  const events = { scheduledTasksChanged: () => {} };
  const schedules = new Schedules(memoryStore(), events, clock, '/', ({ name }) => {
    // `start` is declared further down. That works because runs begin in `keepTime`, after it has
    // been set.
    runs.push([name, clock.now() - start]);
    return { sessionId: 's', outcome: Promise.resolve({ errored: false, reported: false, summary: '' }) };
  });
  const start = clock.now();
  const add = (name: string, schedule: Schedule) => schedules.create({ name, task_prompt: name, schedule });
  add('often', { kind: 'every', every_seconds: 60 });
  // Half a minute after the first run of `often`, so that the two tasks take turns.
  const once = add('once', { kind: 'at', at: new Date(start + 90_000).toISOString() });
  // With an interval of one second it would be the first to run if pausing had no effect.
  schedules.setStatus(add('paused', { kind: 'every', every_seconds: 1 }).id, 'paused');
  const done = schedules.keepTime();
  // The third run is the second of `often`. By then `once` has run and its outcome has been
  // recorded.
  await clock.until(() => runs.length === 3);
  expect(runs).toEqual([
    ['often', 60_000],
    ['once', 90_000],
    ['often', 120_000],
  ]);
  expect(schedules.get(once.id)).toMatchObject({ status: 'completed', state: { total_runs: 1 } });
  // The update is refused before anything is saved.
  expect(() => schedules.update(once.id, { schedule: { kind: 'at', at: '' } })).toThrow('no time to come');
  schedules.close();
  // Waiting for the promise shows that closing really ends the loop.
  await done;
});

test('a schedule follows the local time of its zone, also after a change to summer time', () => {
  const next = (after: number) => nextCronTime('0 9 * * *', after, 'America/New_York');
  // 15:00 UTC is 10:00 in New York, so nine o'clock is over for that day. Summer time begins the
  // next morning, which makes 9:00 equal to 13:00 UTC instead of 14:00.
  expect(next(Date.UTC(2030, 2, 9, 15))).toBe(Date.UTC(2030, 2, 10, 13));
  // 13:00 UTC is 8:00 there, still in winter time, so the run comes an hour later on the same day.
  expect(next(Date.UTC(2030, 2, 9, 13))).toBe(Date.UTC(2030, 2, 9, 14));
});

/**
 * Months count from 0, so this is 7 January. It is exactly 9:00, which shows that a matching start
 * minute isn't returned itself: `0 9 * * *` gives the next day.
 */
const MONDAY = new Date(2030, 0, 7, 9, 0);

// The null cases fail in different ways. 31 February is valid but isn't found in the 1830 days
// searched, hour 25 is out of range, and the words aren't a cron expression. 29 February is found
// in 2032, the next leap year.
test.each([
  ['0 9 * * *', new Date(2030, 0, 8, 9, 0)],
  ['*/20 9-10 * * 1', new Date(2030, 0, 7, 9, 20)],
  ['30 8 1,15 * *', new Date(2030, 0, 15, 8, 30)],
  ['0 0 29 2 *', new Date(2032, 1, 29)],
  ['0 0 31 2 *', null],
  ['0 25 * * *', null],
  ['every day', null],
])('%s comes next at %s', (expression, next) => {
  // No zone is passed, so the default of `nextCronTime` applies, while the expected dates are
  // built in local time.
  expect(nextCronTime(expression, MONDAY.getTime())).toBe(next?.getTime() ?? null);
});
