import { beforeEach, expect, test, vi } from 'vitest';
import { manualCalls } from '@/loading/manualCalls.fixture';
import { manualClock } from '@/utils/manualClock.fixture';
import { publishAppEvent } from '../machines/appEvents';
import { loadMoreWorkItems } from './loadMoreWorkItems';
import { pageViews } from './workItemPages';
import { parseWobbaWorkItems } from './workItemRecords';
import { item, thread } from './workItems.fixture';
import { noteRemovedWorkItem, useWorkItemsStore, workItemsKey, workItemsView } from './workItemsStore';
import { watchWorkItems } from './workItemsWatcher';

const machine = vi.hoisted(() => ({ machineWobbaWorkItems: vi.fn(), machineWobbaWorkItemsPage: vi.fn() }));
vi.mock('../ops/wobbas', () => machine);

const KEY = workItemsKey('m', 'w');
const head = (revision: number, more = {}) => ({ wobbaId: 'w', revision, ...more });
const doneItems = (from: number, count: number) =>
  Array.from({ length: count }, (_, index) =>
    item(`done-${from + index}`, { todoStatus: 'completed', updatedAtMs: 1000 - from - index }),
  );
const push = (revision: number, wobbaId = 'w') =>
  publishAppEvent('norvo:work-item-updated', { wobbaId, revision, todoIds: [] });

const stored = () => useWorkItemsStore.getState().entries.get(KEY);
const pages = () => {
  const { entries, pages: all } = useWorkItemsStore.getState();
  const data = entries.get(KEY)?.data ?? expect.fail('no head');
  return pageViews(data, all.get(KEY) ?? expect.fail('no pages'));
};

let heads: ReturnType<typeof manualCalls<[machineId: string, wobbaId: string, doneLimit: number], unknown>>;
let clock: ReturnType<typeof manualClock>;

beforeEach(() => {
  useWorkItemsStore.setState({ entries: new Map(), pages: new Map() });
  clock = manualClock();
  heads = manualCalls();
  machine.machineWobbaWorkItems.mockImplementation(heads.call);
  machine.machineWobbaWorkItemsPage.mockReset();
});

test('all views of a persona share its reads, and a burst of events causes one', async () => {
  const releases = [watchWorkItems('m', 'w', true, clock), watchWorkItems('m', 'w', true, clock)];
  expect(stored()?.state).toBe('loading');
  await heads.answer(0, head(5));
  expect(stored()?.data?.revision).toBe(5);

  push(5);
  push(9, 'another persona');
  clock.pass(1000);
  expect(heads.calls).toHaveLength(1);

  for (let revision = 6; revision < 11; revision += 1) {
    push(revision);
    clock.pass(20);
  }
  clock.pass(149);
  expect(heads.calls).toHaveLength(1);
  clock.pass(1);
  expect(heads.calls).toHaveLength(2);

  // News during a read makes one more after it, which a view that has come meanwhile asks for in its own way.
  publishAppEvent('norvo:card-updated', {});
  clock.pass(250);
  releases.push(watchWorkItems('m', 'w', false, clock));
  await heads.answer(1, head(10));
  clock.pass(250);
  expect(heads.calls).toHaveLength(3);

  for (const release of releases) release();
  push(99);
  clock.pass(1000);
  await heads.answer(2, head(11));
  expect(stored()).toMatchObject({ data: { revision: 11 }, paging: false });
  expect(heads.calls).toHaveLength(3);
});

test('a failed first read falls back to the older views, and a later one keeps what is shown', async () => {
  const release = watchWorkItems('m', 'w', true, clock);
  expect(workItemsView('supported', stored())).toEqual({ mode: 'loading' });
  await heads.fail(0, new Error('away'));
  expect(workItemsView('supported', stored())).toEqual({ mode: 'legacy' });

  push(2);
  clock.pass(250);
  await heads.answer(1, head(3));
  for (const answer of ['nonsense', head(1)]) {
    publishAppEvent('norvo:card-updated', {});
    clock.pass(250);
    await heads.answer(heads.calls.length - 1, answer);
    expect(workItemsView('supported', stored())).toMatchObject({ mode: 'ok', data: { revision: 3 } });
  }
  expect(workItemsView('unknown', stored())).toEqual({ mode: 'legacy' });
  release();
});

test('a machine hands out earlier items by the page; a failed page starts again at the head', async () => {
  useWorkItemsStore.getState().set(KEY, {
    state: 'ok',
    paging: true,
    data: readHead(head(1, { items: doneItems(0, 20), doneTotal: 45, doneNextCursor: 'next' })),
  });
  machine.machineWobbaWorkItemsPage.mockResolvedValueOnce({
    wobbaId: 'w',
    section: 'done',
    items: doneItems(20, 20),
    nextCursor: 'last',
  });
  await Promise.all([loadMoreWorkItems('m', 'w', 'done'), loadMoreWorkItems('m', 'w', 'done')]);
  expect(pages().done).toMatchObject({ hasMore: true, total: 45, loading: false });
  expect(pages().done.rows).toHaveLength(20);

  machine.machineWobbaWorkItemsPage.mockResolvedValueOnce({ wobbaId: 'w', section: 'history' });
  await loadMoreWorkItems('m', 'w', 'done');
  expect(pages().done).toMatchObject({ failed: true, hasMore: true });
  expect(pages().done.rows).toHaveLength(20);

  machine.machineWobbaWorkItemsPage.mockResolvedValueOnce({
    wobbaId: 'w',
    section: 'done',
    items: doneItems(20, 25),
  });
  await loadMoreWorkItems('m', 'w', 'done');
  expect(pages().done.rows.map(({ todoId }) => todoId)).toEqual(
    doneItems(20, 25).map(({ todoId }) => todoId),
  );
  expect(pages().done.hasMore).toBe(false);
  const cursors = machine.machineWobbaWorkItemsPage.mock.calls.map(([, { cursor }]) => cursor);
  expect(cursors).toEqual(['next', 'last', 'next']);
});

test('an item that leaves the head joins the loaded pages, unless the user has removed it', async () => {
  const { set } = useWorkItemsStore.getState();
  const entryOf = (wire: object) => ({ state: 'ok', paging: true, data: readHead(wire) }) as const;
  set(KEY, entryOf(head(1, { items: doneItems(0, 3), doneTotal: 5, doneNextCursor: 'next' })));
  machine.machineWobbaWorkItemsPage.mockResolvedValue({
    wobbaId: 'w',
    section: 'done',
    items: doneItems(3, 2),
  });
  await loadMoreWorkItems('m', 'w', 'done');

  noteRemovedWorkItem('m', 'w', 'done-2');
  noteRemovedWorkItem('m', 'w', 'done-3');
  set(KEY, entryOf(head(2, { items: doneItems(0, 1), doneTotal: 3 })));
  expect(pages().done.rows.map(({ todoId }) => todoId)).toEqual(['done-1', 'done-4']);
});

test('the app pages for a machine that can not', async () => {
  const release = watchWorkItems('m', 'w', false, clock);
  const now = Date.now();
  const threads = [
    ...Array.from({ length: 45 }, (_, index) =>
      thread(`t${index}`, 'handed_back', { createdAtMs: now - index }),
    ),
    thread('old', 'handed_back', { createdAtMs: now - 2 * 86_400_000 }),
    thread('running', 'running'),
  ];
  await heads.answer(0, head(1, { items: doneItems(0, 20), unlinked: { threads } }));
  expect(stored()?.data?.unlinked.threads.map(({ threadId }) => threadId)).toEqual([
    ...['t0', 't1', 't2', 't3', 't4'],
    'running',
  ]);
  for (const count of [20, 40, 41]) {
    await loadMoreWorkItems('m', 'w', 'history');
    expect(pages().history).toMatchObject({ hasMore: count < 41, total: 41 });
    expect(pages().history.rows).toHaveLength(count);
  }

  const more = loadMoreWorkItems('m', 'w', 'done');
  expect(heads.calls.at(-1)?.args).toEqual(['m', 'w', 40]);
  await heads.answer(1, head(1, { items: doneItems(0, 33) }));
  await more;
  expect(pages().done).toMatchObject({ hasMore: false });
  expect(pages().done.rows).toHaveLength(13);
  release();
});

function readHead(wire: unknown) {
  return parseWobbaWorkItems(wire) ?? expect.fail('unreadable head');
}
