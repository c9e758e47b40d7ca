/*
 * Follows fixture data through the whole chain: buildTaskList turns a response into rows,
 * buildTaskDetail lays out one of them, and landingStack leads from a card to its task. The later
 * tests check the small texts by tables of input and result: times, badges and titles.
 */
import { expect, test } from 'vitest';
import { buildTaskDetail, landingStack } from './taskDetail';
import { buildTaskList, findTask } from './taskList';
import { taskBadgeLabel, taskTimeParts } from './taskTexts';
import { displayTaskTitle } from './taskTitles';
import { card, item, response, thread } from './workItems.fixture';

const doneItem = (todoId: string) => response({ items: [item(todoId, { todoStatus: 'completed' })] }).items;

test('items, threads and cards become rows by what they need', () => {
  const data = response({
    items: [
      item('ask', { display: 'needs_you', ask: ' ', note: ' Which one? ', updatedAtMs: 5 }),
      item('fail', {
        display: 'failed',
        note: 'n',
        threads: [thread('w', 'failed', { workdir: '/code/app' })],
      }),
      item('over', { todoStatus: 'completed', threads: [thread('r', 'running')], cards: [card('old')] }),
    ],
    unlinked: {
      threads: [thread('back', 'handed_back'), thread('closed', 'closed'), thread('asks', 'closed')],
      cards: [
        card('of asks', { threadId: 'asks' }),
        card('loose'),
        card('of w', { threadId: 'w' }),
        card('answered', { open: false }),
      ],
    },
  });
  // 'over' comes twice, from the response and from the extra page. The first copy wins, so its
  // running thread and its card are kept.
  const list = buildTaskList(data, { extraDone: [...doneItem('over'), ...doneItem('earlier')] });
  // 'w' belongs to an item, so its unlinked card gets a row of its own. 'asks' is an unlinked
  // thread and takes its card in; that open card keeps the closed thread active.
  expect(list.groups.map(({ key, rows }) => [key, ...rows.map(({ taskId }) => taskId)])).toEqual([
    ['needsYou', 'item:ask', 'card:loose', 'card:of w'],
    ['active', 'item:fail', 'thread:asks'],
    ['review', 'thread:back'],
  ]);
  expect(list.done.map(({ taskId }) => taskId)).toEqual([
    'card:answered',
    'item:earlier',
    'item:over',
    'thread:closed',
  ]);
  // The blank `ask` is passed over for the trimmed note. The failed item has a note too, but only
  // 'needs_you' turns one into a question.
  expect(findTask(list, 'item:ask')?.ask).toBe('Which one?');
  expect(findTask(list, 'item:fail')?.ask).toBeNull();
  // The running thread and the open card are still there, but a done row counts neither.
  expect(findTask(list, 'item:over')).toMatchObject({ openCardCount: 0, runningCount: 0 });
  expect(findTask(list, 'thread:asks')).toMatchObject({ openCardCount: 1 });

  // The loose card takes its project from 'w', the thread inside the item. The choice of projects
  // stays the same under the filter.
  const filtered = buildTaskList(data, { repoKey: '/code/app' });
  expect(filtered.open.map(({ taskId }) => taskId)).toEqual(['card:of w', 'item:fail']);
  expect(filtered.repos).toEqual(list.repos);

  // The three lookups end at an unlinked thread, at an item and at nothing.
  expect(landingStack(data, 'of asks')).toEqual([{ kind: 'detail', taskId: 'thread:asks' }]);
  expect(landingStack(data, 'old')).toEqual([{ kind: 'detail', taskId: 'item:over' }]);
  expect(landingStack(data, 'unknown')).toBeNull();
});

test('a task lists open cards first, and what was sent back under the thread that had done it', () => {
  const again = { title: 'Draw', seq: 2, createdAtMs: 30 };
  const [task] = buildTaskList(
    response({
      items: [
        item('t', {
          threads: [
            thread('second', 'running', again),
            thread('first', 'handed_back', { title: 'Draw', seq: 1, createdAtMs: 10 }),
          ],
          cards: [
            card('rejected', { open: false, answerChoiceIds: ['redo'], threadId: 'first', answeredAtMs: 20 }),
            card('answered', { open: false, answeredAtMs: 25 }),
            card('waits', { createdAtMs: 1 }),
          ],
        }),
      ],
    }),
  ).open;
  // By time the rows run 30, 25, 10. The rejected answer from 20 does not take its own place
  // between them but follows the thread it sent back.
  const rows = buildTaskDetail(task ?? expect.fail('no task'));
  expect(rows.map((row) => [row.key, row.kind === 'thread' ? row.previous : row.reworkOf])).toEqual([
    ['c:waits', null],
    ['t:second', false],
    ['c:answered', null],
    ['t:first', true],
    ['c:rejected', 'first'],
  ]);
});

// With no thread after it, 'only' is not previous, so the card is not attached and `reworkOf`
// stays null.
test('an answer that sent back the only thread stands by itself', () => {
  const cards = [card('rejected', { open: false, answerChoiceIds: ['reject'], threadId: 'only' })];
  const { items } = response({ items: [item('t', { threads: [thread('only', 'running')], cards })] });
  const rows = buildTaskDetail(items[0] ?? expect.fail('no item'));
  expect(rows).toMatchObject([{ previous: false }, { reworkOf: null }]);
});

/**
 * Months count from 0, so 4 is May. The time is local, as are the texts it is compared with.
 */
const NOON = new Date(2030, 4, 6, 12, 0).getTime();
const HOUR_MS = 3_600_000;

// Seven hours before noon is 05:00 on the same day, beyond the six hours that are counted.
// Thirteen hours before is 23:00 on May 5, so the day is shown. A negative value lies in the
// future.
test.each([
  [-5, { kind: 'justNow' }],
  [59_999, { kind: 'justNow' }],
  [HOUR_MS - 1, { kind: 'minutes', count: 59 }],
  [5 * HOUR_MS, { kind: 'hours', count: 5 }],
  [7 * HOUR_MS, { kind: 'clock', text: '05:00' }],
  [13 * HOUR_MS, { kind: 'clock', text: 'May 5' }],
])('%i ms ago is %j', (passed, parts) => {
  expect(taskTimeParts(NOON - passed, NOON)).toEqual(parts);
});

test('a badge counts up to 99', () => {
  expect([0, 99, 100].map(taskBadgeLabel)).toEqual(['', '99', '99+']);
});

// Five minutes past midnight has to read 00:05, not 24:05. The title stays as it is when the
// creation time is 0, when the hour has one digit, or when more text follows.
test.each([
  [' 新任务 --:-- ', Date.UTC(2030, 0, 1, 0, 5), '新任务 00:05'],
  ['新任务 09:10', Date.UTC(2030, 0, 1, 14, 30), '新任务 14:30'],
  ['新任务 --:--', 0, '新任务 --:--'],
  ['新任务 9:10', 1, '新任务 9:10'],
  ['新任务 09:10 x', 1, '新任务 09:10 x'],
  ['新对话', 1, 'New Chat'],
])('the title %j, made at %i, reads %j', (title, createdAtMs, shown) => {
  // The fixed zone keeps the result independent of the device's own.
  expect(displayTaskTitle(title, createdAtMs, 'UTC')).toBe(shown);
});
