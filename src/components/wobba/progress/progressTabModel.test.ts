/*
 * Checks how a persona's work is counted and filtered into groups. A case's response goes through
 * buildProgressModel and then progressSections, together with finished rows from a later page.
 * Each section that comes out is written as its id, its count and the ids of its listed tasks, so
 * a count that exceeds the list is visible, as in "done 25: ".
 */
import { expect, test } from 'vitest';
import { buildProgressModel } from '@/sync/tasks/workItemProgress';
import { card, item, response, thread } from '@/sync/tasks/workItems.fixture';
import { finishedItems, progressSections } from './progressTabModel';

/**
 * Task a lies in two projects and b in one, so the filter "app" keeps a and drops b, while the
 * count stays 2.
 */
const REPOS = new Map([
  ['a', new Set(['app', 'site'])],
  ['b', new Set(['site'])],
  ['failed', new Set(['site'])],
]);
const failed = item('failed', { threads: [thread('t', 'failed')] });
const active = ['a', 'b'].map((id) => item(id, { todoStatus: 'in_progress' }));
const orphan = { threads: [], cards: [card('c')] };
const finished = item('x', { todoStatus: 'completed' });

test.each([
  ['finished tasks that are not loaded have their group too', { doneTotal: 25 }, null, ['done 25: ']],
  [
    'cards without a task ask for the user',
    { unlinked: orphan, items: active },
    null,
    ['needs_you 1: ', 'active 2: a b'],
  ],
  [
    'a project hides what lies in others, and the groups that it empties, but no question',
    { unlinked: orphan, items: [failed, ...active], doneTotal: 3 },
    'app',
    ['needs_you 1: ', 'active 2: a'],
  ],
  ['a head may know less than its pages', { items: [finished], doneTotal: 1 }, null, ['done 2: x y']],
])('%s', (_name, work, repoKey, expected) => {
  const data = response(work);
  // Only the case whose response holds x gets this page. Its doneTotal of 1 is less than the two
  // rows x and y, so the larger number, 2, is the count.
  const later = response({ items: [item('y', { todoStatus: 'completed' })] }).items;
  const doneRows = finishedItems(data.items.some(({ todoId }) => todoId === 'x') ? later : []);
  const model = buildProgressModel(data, 0);
  const sections = progressSections({
    model,
    doneTotal: data.doneTotal,
    doneRows,
    repoKey,
    itemRepoMap: REPOS,
  });
  const shown = sections.map(
    ({ id, count, items }) => `${id} ${count}: ${items.map((entry) => entry.item.todoId).join(' ')}`,
  );
  expect(shown).toEqual(expected);
});
