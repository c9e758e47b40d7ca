import { expect, test } from 'vitest';
import {
  parseWobbaWorkItem,
  parseWobbaWorkItems,
  parseWobbaWorkItemsPage,
  parseWobbaWorkItemUpdated,
} from './workItemRecords';
import { card, item, response, thread } from './workItems.fixture';

test.each([
  [{ display: 'review', threads: [thread('a', 'running')] }, 'review'],
  [{ display: 'parked', todoStatus: 'in_progress' }, 'in_progress'],
  [{ todoStatus: 'completed', cards: [card('c')] }, 'done'],
  [{ cards: [card('c')], threads: [thread('a', 'running')] }, 'needs_you'],
  [{ waitingOn: 'user' }, 'needs_you'],
  [{ threads: [thread('a', 'running'), thread('b', 'failed')] }, 'running'],
  [{ threads: [thread('a', 'failed'), thread('b', 'handed_back')] }, 'todo'],
  [{ threads: [thread('a', 'handed_back'), thread('b', 'failed')] }, 'failed'],
  [{ acceptance: 'awaiting_review', waitingOn: 'external' }, 'review'],
  [{ waitingOn: 'external', todoStatus: 'in_progress' }, 'waiting_external'],
])('an item with %j shows as %s', (fields, display) => {
  expect(parseWobbaWorkItem(item('t', fields))?.display).toBe(display);
});

test('what can not be read is left out alone, and the app counts what it could read', () => {
  const { items, doneTotal, unlinked } = response({
    items: [
      item('a', {
        todoStatus: 'completed',
        openCardCount: 5,
        cardIds: ['x'],
        cards: [card('c'), { open: true }],
      }),
      { title: 'without an id' },
      'no record',
    ],
    unlinked: 'no record',
  });
  expect(items).toMatchObject([{ todoId: 'a', openCardCount: 1, cardIds: ['c'], note: null }]);
  expect(doneTotal).toBe(1);
  expect(unlinked).toEqual({ threads: [], cards: [] });
  expect(response({ doneTotal: 95 }).doneTotal).toBe(95);
});

test('an attachment is named after its file', () => {
  const attachments = [{ path: 'plans/beds/north.md' }, { path: 'a.md', name: 'A', size: 3 }, { name: 'B' }];
  expect(
    parseWobbaWorkItem(item('t', { cards: [card('c', { attachments })] }))?.cards[0]?.attachments,
  ).toEqual([
    { path: 'plans/beds/north.md', name: 'north.md', size: 0 },
    { path: 'a.md', name: 'A', size: 3 },
  ]);
});

test.each([
  [parseWobbaWorkItems, { wobbaId: '', items: [] }],
  [parseWobbaWorkItems, []],
  [parseWobbaWorkItemsPage, { wobbaId: 'w', section: 'archive' }],
  [parseWobbaWorkItemUpdated, { wobbaId: 'w' }],
])('%s gives null for %j', (parse, value) => {
  expect(parse(value)).toBeNull();
});
