/*
 * Checks how messages become chat rows, and where inherited history ends. Most tests run messages
 * through the same two steps, first into items and then into rows, and compare the ids that come
 * out. The last one calls the cut for a parent's history directly.
 */
import { expect, test } from 'vitest';
import { buildTimelineChatItems } from '@/sync/transcript/items/chatItems';
import { agentText, idsOf, toolCall, userText } from '@/sync/transcript/items/displayMessages.fixture';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { buildChatRows } from './buildChatRows';
import { INHERITED_DIVIDER_ID as DIVIDER, LIVE_TAIL_SENTINEL_ID as LIVE } from './chatRows';
import { cutInheritedMessages } from './earlierSegments';

/**
 * Returns the items along with the rows, so that a test can compare the objects themselves. By
 * default nothing is inherited, since an empty `lastId` matches no message.
 */
function build(messages: DisplayMessage[], { lastId = '', materialized = true, compact = false }) {
  const chatItems = buildTimelineChatItems(messages);
  const snapshot = { visibleHistoryMaterialized: materialized, inheritedVisibleLastMessageId: lastId };
  return { chatItems, ...buildChatRows({ messages, chatItems, snapshot, compact }) };
}

/**
 * Without a divider, the four calls from `a#1` to `b2` form one group, so a boundary at `a` falls
 * inside it.
 */
const CROSSED = [
  userText('u'),
  toolCall('a#1'),
  toolCall('a#2'),
  toolCall('b'),
  toolCall('b2'),
  agentText('r'),
  toolCall('c'),
  toolCall('d'),
];

// With `a`, neither neighbour of the boundary has a row of its own, and both halves are grouped
// anew. With `b2`, the items are split before `r`; with `d`, nothing follows but the live tail.
test.each([
  ['a', ['u', 'tool-group-a', DIVIDER, 'tool-group-b', 'r', 'tool-group-c', LIVE]],
  ['b2', ['u', 'tool-group-a', DIVIDER, 'r', 'tool-group-c', LIVE]],
  ['r', ['u', 'tool-group-a', 'r', DIVIDER, 'tool-group-c', LIVE]],
  ['d', ['u', 'tool-group-a', 'r', 'tool-group-c', DIVIDER, LIVE]],
])('after the inherited record %s stands the divider, and no tool group reaches across it', (lastId, ids) => {
  const { rows, chatItems } = build(CROSSED, { lastId });
  expect(idsOf(rows)).toEqual(ids);
  // Compares by identity: even after regrouping, a row that hasn't changed must be the same
  // object.
  expect(rows).toContain(chatItems.at(-1));
});

// One record can give several messages, and the boundary is the last of them: `a` covers both
// `a#1` and `a#2`.
test('each message of an inherited record is inherited', () => {
  expect([...build(CROSSED, { lastId: 'a' }).inheritedIds]).toEqual(['u', 'a#1', 'a#2']);
});

// Either no message has the id, or the snapshot's history isn't materialized.
test.each([{ lastId: 'gone' }, { lastId: 'u', materialized: false }])(
  'there is no divider for %o',
  (snapshot) => {
    const { rows, inheritedIds } = build([userText('u'), agentText('r')], snapshot);
    expect([idsOf(rows), inheritedIds.size]).toEqual([['u', 'r', LIVE], 0]);
  },
);

test("a persona's chat leaves out updates of the plan, unless they wait for permission", () => {
  const asking = toolCall('asks', { name: 'update_plan', permission: { id: 'p', status: 'pending' } });
  const messages = [toolCall('plan', { name: ' TodoWrite ' }), userText('u'), asking];
  expect(idsOf(build(messages, { compact: true }).rows)).toEqual(['u', 'asks', LIVE]);
  expect(idsOf(build(messages, {}).rows)).toEqual(['plan', 'u', 'asks', LIVE]);
});

// A fork point may name a record (`b`) or one message of it (`b#1`).
test.each([
  ['b', 'after', ['a', 'b#1']],
  ['b#1', 'before', ['a']],
  ['a', 'before', []],
  ['gone', 'before', ['a', 'b#1', 'c']],
  [null, null, ['a', 'b#1', 'c']],
])("a parent's history is cut at %s, %s", (forkPoint, boundary, ids) => {
  const messages = [userText('a'), agentText('b#1'), userText('c')];
  expect(idsOf(cutInheritedMessages(messages, forkPoint, boundary))).toEqual(ids);
});
