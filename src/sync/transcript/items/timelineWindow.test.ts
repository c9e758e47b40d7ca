import { expect, test } from 'vitest';
import type { DisplayMessage } from '../reducer/reducerTypes';
import { agentText, idsOf, imageRow, toolCall, toolCalls, userText } from './displayMessages.fixture';
import { canonicalIdsOf, selectTimelineWindow } from './timelineWindow';
import { probeVisibleBubblePage, selectVisibleBubblePage } from './visibleBubblePage';
import { buildTimelineVisualUnits } from './visualUnits';

/** Plain messages m0, m1 and so on, one a second. */
const texts = (count: number, from = 0): DisplayMessage[] =>
  Array.from({ length: count }, (_, index) => userText(`m${from + index}`, from + index));
const ends = (messages: readonly DisplayMessage[]) => [messages[0]?.id, messages.at(-1)?.id];

test.each([
  ['latest', ['m50', 'm149'], true, false],
  ['older', ['m0', 'm99'], false, true],
] as const)('a window keeps 100 rows at its %s end', (direction, kept, trimmedOlder, trimmedNewer) => {
  const window = selectTimelineWindow(texts(150), direction);
  expect(ends(window.messages)).toEqual(kept);
  expect(window).toMatchObject({ trimmedOlder, trimmedNewer });
});

test('a run of steps is one row up to its limit, together with the images made on the way', () => {
  const run = [toolCall('a'), imageRow('x'), toolCall('b'), imageRow('y'), agentText('t'), imageRow('z')];
  const rows = (limit?: number) =>
    buildTimelineVisualUnits(run, limit).map((unit) => idsOf(unit.messages).join(''));
  expect(rows()).toEqual(['axby', 't', 'z']);
  expect(rows(1)).toEqual(['a', 'xby', 't', 'z']);

  const { messages } = selectTimelineWindow(toolCalls(450), 'latest', { maxVisibleRows: 2 });
  expect(ends(messages)).toEqual(['c200', 'c449']);
});

test('an empty window is cut nowhere', () => {
  const nothing = { messages: [], trimmedOlder: false, trimmedNewer: false, residentCanonicalIds: new Set() };
  expect(selectTimelineWindow([], 'latest')).toEqual(nothing);
  expect(selectTimelineWindow(texts(3), 'older', { maxVisibleRows: 0 })).toEqual(nothing);
  expect(selectTimelineWindow(texts(3), 'latest', { maxVisibleRows: 0 })).toEqual(nothing);
});

test('a record is resident when nothing of it is cut, and the oldest never is at a cut edge', () => {
  const messages = ['a#0', 'b#0', 'c#0', 'd#0', 'd#1', 'e#0', 'f#0', 'f#1'].map((id) => agentText(id));
  const resident = (direction: 'latest' | 'older', maxVisibleRows: number) => [
    ...selectTimelineWindow(messages, direction, { maxVisibleRows }).residentCanonicalIds,
  ];
  expect(resident('latest', 6)).toEqual(['d', 'e', 'f']);
  expect(resident('latest', 4)).toEqual(['e', 'f']);
  expect(resident('older', 7)).toEqual(['a', 'b', 'c', 'd', 'e']);
  expect(resident('older', 8)).toEqual(['a', 'b', 'c', 'd', 'e', 'f']);
  expect(canonicalIdsOf([...messages.slice(3), agentText('live', { realID: '' })])).toEqual(['d', 'e', 'f']);
});

test.each([
  ['too few candidates', texts(30), [], ['m0', 'm29']],
  ['nothing resident', texts(80), [], ['m30', 'm79']],
  ['resident rows among the candidates', texts(80), texts(40, 70), ['m20', 'm79']],
  ['no candidates', [], texts(5), [undefined, undefined]],
])('a page adds 50 rows where it can: %s', (_, candidates, resident, kept) => {
  expect(ends(selectVisibleBubblePage(candidates, 50, resident))).toEqual(kept);
});

test('a page that only continues a resident run of steps adds no row', () => {
  const resident = [toolCall('b', {}, { createdAt: 2 })];
  const page = [toolCall('a', {}, { createdAt: 1 })];
  expect(probeVisibleBubblePage(page, 1, resident)).toEqual({ complete: false, visibleBubbles: 0 });
  expect(probeVisibleBubblePage(page, 1)).toEqual({ complete: true, visibleBubbles: 1 });
  expect(selectVisibleBubblePage([userText('u'), ...page], 1, resident)).toHaveLength(2);
});
