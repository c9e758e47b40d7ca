/*
 * Checks the two readers of a navigation stack: how many pages to dismiss, and what lies over a
 * conversation. Both get their routes from the bottom up.
 */
import { expect, test, vi } from 'vitest';
import { countTopPanels } from './navActions';
import { besidePanel } from './navRouteKinds';

vi.mock('expo-router', () => ({}));

const CONVERSATION = 'session/[id]';
const DETAILS = 'session/[id]/details';
const TASK = 'session/[id]/task/[taskId]';
const NEW_TASK = 'session/[id]/new-task';

// In the second row, the upper conversation at index 3 ends the count: 5 - 4 = 1. A lone details
// page gives 1 - 1 = 0, since the lowest route stays.
test.each([
  [3, ['index', CONVERSATION, DETAILS, TASK, 'session/[id]/card/[cardId]']],
  [1, ['index', CONVERSATION, DETAILS, CONVERSATION, TASK]],
  [0, ['index', CONVERSATION]],
  [0, [DETAILS]],
  [1, [DETAILS, TASK]],
])('%i pages have opened from the conversation in %j', (count, names) => {
  expect(countTopPanels(names)).toBe(count);
});

test.each([
  ['panels', [CONVERSATION, DETAILS, TASK]],
  ['sheet', [CONVERSATION, DETAILS, NEW_TASK]],
  ['none', [CONVERSATION, NEW_TASK]],
  ['none', [CONVERSATION, DETAILS, 'settings']],
  ['none', [CONVERSATION]],
])('over the conversation lies "%s" in %j', (above, names) => {
  // The keys are the indexes, so "0" is the conversation itself.
  const routes = names.map((name, index) => ({ name, key: String(index) }));
  expect(besidePanel(routes, '0')).toBe(above);
});
