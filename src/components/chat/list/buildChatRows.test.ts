import { expect, test } from 'vitest';
import { buildTimelineChatItems } from '@/sync/transcript/items/chatItems';
import { agentText, idsOf, toolCall, userText } from '@/sync/transcript/items/displayMessages.fixture';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { buildChatRows } from './buildChatRows';
import { INHERITED_DIVIDER_ID as DIVIDER, LIVE_TAIL_SENTINEL_ID as LIVE } from './chatRows';
import { cutInheritedMessages } from './earlierSegments';

function build(messages: DisplayMessage[], { lastId = '', materialized = true, compact = false }) {
  const chatItems = buildTimelineChatItems(messages);
  const snapshot = { visibleHistoryMaterialized: materialized, inheritedVisibleLastMessageId: lastId };
  return { chatItems, ...buildChatRows({ messages, chatItems, snapshot, compact }) };
}

test('the divider stands after the last message of the last inherited record, and no tool group reaches across it', () => {
  const messages = [
    userText('u'),
    toolCall('a#1'),
    toolCall('a#2'),
    toolCall('b'),
    toolCall('b2'),
    agentText('r'),
    toolCall('c'),
    toolCall('d'),
  ];
  const { rows, inheritedIds, chatItems } = build(messages, { lastId: 'a' });
  expect(idsOf(rows)).toEqual(['u', 'tool-group-a', DIVIDER, 'tool-group-b', 'r', 'tool-group-c', LIVE]);
  expect([...inheritedIds]).toEqual(['u', 'a#1', 'a#2']);
  expect(rows.at(-2)).toBe(chatItems.at(-1));
});

test.each([{ lastId: 'gone' }, { lastId: 'u', materialized: false }])(
  'there is no divider for %o',
  (snapshot) => {
    const { rows, inheritedIds } = build([userText('u'), agentText('r')], snapshot);
    expect([idsOf(rows), inheritedIds.size]).toEqual([['u', 'r', LIVE], 0]);
  },
);

test("a persona's chat leaves the plan's bookkeeping out, unless it waits for permission", () => {
  const asking = toolCall('asks', { name: 'update_plan', permission: { id: 'p', status: 'pending' } });
  const messages = [toolCall('plan', { name: ' TodoWrite ' }), userText('u'), asking];
  expect(idsOf(build(messages, { compact: true }).rows)).toEqual(['u', 'asks', LIVE]);
  expect(idsOf(build(messages, {}).rows)).toEqual(['plan', 'u', 'asks', LIVE]);
});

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
