/*
 * Builds one response from a plan of four steps, two threads and three cards, then checks where
 * each of them lands. The steps cover a thread named twice, a blank id and a thread the
 * conversation does not have. The cards reach a step through a fact, reach one through its thread,
 * or stay loose.
 */
import { expect, test } from 'vitest';
import { testCard } from '@/attention/cards.fixture';
import { buildSessionWorkItemsResponse } from './sessionWorkItems';

test('steps of the plan get the threads and cards that belong to them', () => {
  const { items, unlinked, doneTotal } = buildSessionWorkItemsResponse({
    sessionId: 's',
    todos: [
      { id: 'a', content: 'Measure', status: 'in_progress', thread_id: 'worker' },
      { id: 'b', content: 'Draw', status: 'pending', thread_id: 'worker' },
      { id: ' ', content: 'Shop', status: 'completed', note: ' ' },
      { id: 'd', content: 'Wait', status: 'in_progress', thread_id: 'unknown', waiting_on: 'external' },
    ],
    threads: [
      { threadId: 'worker', title: 'Worker', status: 'done' },
      { threadId: 'free', title: 'Free', status: 'running', workdir: '/code' },
    ],
    awaiting: [
      testCard({ id: 'of b', facts: [{ kind: 'x', label: '', value: { todo_id: 'b' } }] }),
      testCard({ id: 'of the thread', sessionId: 'worker', wobbaId: 's' }),
      testCard({ id: 'loose', sessionId: 's', wobbaId: 's' }),
    ],
  });
  expect(
    items.map(({ todoId, display, threads, cardIds }) => [
      todoId,
      display,
      threads.map(({ state }) => state),
      cardIds,
    ]),
  ).toEqual([
    ['a', 'needs_you', ['handed_back'], ['of the thread']],
    ['b', 'needs_you', [], ['of b']],
    ['todo_2', 'done', [], []],
    ['d', 'waiting_external', ['unknown'], []],
  ]);
  expect(unlinked.threads.map(({ threadId }) => threadId)).toEqual(['free']);
  // Its sessionId equals its wobbaId, so the card names no thread and has no step to go to.
  expect(unlinked.cards).toMatchObject([{ cardId: 'loose', threadId: null }]);
  expect(doneTotal).toBe(1);
});
