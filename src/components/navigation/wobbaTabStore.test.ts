import { expect, test } from 'vitest';
import { groupWobbaTodos, resolveWobbaTab, wobbaTabsFor, wobbaTodoBadgeLabel } from './wobbaTabStore';

test('a tab that the app store does not allow is replaced by the home', () => {
  expect([false, true].map((hidden) => resolveWobbaTab('inbox', wobbaTabsFor(hidden)))).toEqual([
    'inbox',
    'home',
  ]);
});

test('every todo that is not completed is open, whatever its status', () => {
  const todos = (...statuses: string[]) => statuses.map((status) => ({ status }));
  const mixed = todos('blocked', 'completed', 'in_progress', 'pending');
  expect(groupWobbaTodos(mixed).pending).toEqual(todos('blocked', 'pending'));
  const lists = [
    null,
    todos('completed'),
    mixed,
    todos(...Array(99).fill('')),
    todos(...Array(100).fill('')),
  ];
  expect(lists.map(wobbaTodoBadgeLabel)).toEqual([null, null, '3', '99', '99+']);
});
