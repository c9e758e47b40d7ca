import { expect, test } from 'vitest';
import {
  buildProgressModel,
  itemMeta,
  progressFocusTarget,
  UNLINKED_FOCUS,
  workItemTitleForCard,
} from './workItemProgress';
import { card, item, response, thread } from './workItems.fixture';

const NOW = 10_000_000;
const MINUTE_MS = 60_000;

const orderOf = (data: Parameters<typeof response>[0]) =>
  buildProgressModel(response(data), NOW).groups.map(({ id, items }) => [
    id,
    ...items.map((row) => row.item.todoId),
  ]);

test('each group has an order of its own', () => {
  const deadline = (ms: number) => ({ deadlineAtMs: NOW + ms });
  const items = [
    item('handed back', { display: 'running', threads: [thread('1', 'handed_back')] }),
    item('no deadline', { threads: [thread('2', 'running')] }),
    item('in an hour', { threads: [thread('3', 'running', deadline(60 * MINUTE_MS))] }),
    item('overdue', {
      threads: [thread('4', 'running', deadline(-MINUTE_MS)), thread('5', 'stopped', deadline(0))],
    }),
    item('reviewed', { display: 'review' }),
    item('failed', { display: 'failed' }),
    item('asks without a card', { waitingOn: 'user' }),
    item('asks', { cards: [card('a', { createdAtMs: 5 })] }),
    item('blocked', { cards: [card('b', { createdAtMs: 9, blocking: true })] }),
    item('done early', { todoStatus: 'completed', updatedAtMs: 1, cards: [card('c')] }),
    item('done late', { todoStatus: 'completed', updatedAtMs: 2 }),
    item('later', { planIndex: 2 }),
    item('sooner', { planIndex: 1, waitingOn: 'external' }),
  ];
  expect(orderOf({ items })).toEqual([
    ['needs_you', 'blocked', 'asks', 'asks without a card'],
    ['review', 'failed', 'reviewed'],
    ['active', 'overdue', 'in an hour', 'no deadline', 'handed back'],
    ['scheduled', 'sooner', 'later'],
    ['done', 'done late', 'done early'],
  ]);
});

test('an item that no longer needs the user shows what it does now', () => {
  const answered = item('t', {
    display: 'needs_you',
    threads: [thread('a', 'running')],
    cards: [card('c', { open: false })],
  });
  expect(orderOf({ items: [answered] })).toEqual([['active', 't']]);
});

test.each([
  [{ blocking: false }, 'orphan', UNLINKED_FOCUS],
  [{ blocking: true }, 'item', 't'],
])('beside a loose card, an item with a card that is %j: first comes the %s', (fields, kind, focus) => {
  const model = buildProgressModel(
    response({ items: [item('t', { cards: [card('c', fields)] })], unlinked: { cards: [card('loose')] } }),
    NOW,
  );
  expect(model.nextUp?.kind).toBe(kind);
  expect(model.waitingCount).toBe(2);
  expect(progressFocusTarget(model, 'waiting')).toBe(focus);
});

test('a row shows its threads, its deadline and how long it has waited', () => {
  const threads = Array.from({ length: 9 }, (_, index) =>
    thread(`${index}`, index === 8 ? 'running' : 'closed'),
  );
  const data = response({
    items: [
      item('t', { acceptance: 'rework', threads, cards: [card('c', { createdAtMs: NOW - 5 }), card('d')] }),
    ],
  });
  const [row] = buildProgressModel(data, NOW).groups[0]?.items ?? [];
  expect(row && itemMeta(row, NOW)).toEqual({
    openCardCount: 2,
    threadDots: ['closed', 'closed', 'closed', 'closed', 'closed', 'running'],
    threadCount: 9,
    runningCount: 1,
    deadline: null,
    rework: true,
    waitedMs: 5,
  });
  expect([workItemTitleForCard(data, 'c'), workItemTitleForCard(data, 'x')]).toEqual(['t', null]);
});
