import { expect, test } from 'vitest';
import { agentText, toolCall } from '@/sync/transcript/items/displayMessages.fixture';
import type { A2uiFence } from './a2uiSurfaceStore';
import { fencePlace, isFenceGone } from './fencePlace';

const reply = (id: string, createdAt: number, text = id) => agentText(id, { createdAt, text });
const a = reply('a', 10);
const task = toolCall('task', {}, { createdAt: 20, children: [reply('child', 21)] });
const messages = [a, task, reply('b', 20, 'one, two'), reply('c', 30)];

test.each([
  ['b', 'one', [20, 1, 0]],
  ['b', 'two', [20, 1, 5]],
  ['child', 'x', [20, 0, -1]],
  ['elsewhere', 'x', [30, Number.POSITIVE_INFINITY]],
  [undefined, 'x', [30, Number.POSITIVE_INFINITY]],
])('the place of a fence in message %s', (messageId, text, place) => {
  expect(fencePlace({ messages }, messageId, text)).toEqual(place);
});

test.each<[string, string, string, boolean, Partial<Parameters<typeof isFenceGone>[0]>]>([
  ['is there', 'b', 'two', false, {}],
  ['was edited', 'b', 'two', true, { messages: [a, reply('b', 20, 'one')] }],
  ['was rewound', 'c', 'c', true, { messages: messages.slice(0, 2) }],
  ['lies before the window', 'a', 'a', false, { messages: messages.slice(1) }],
  ['lies behind the window', 'c', 'c', false, { messages: messages.slice(0, 2), hasNewerMessages: true }],
  [
    'may be missing in an old copy',
    'c',
    'c',
    false,
    { messages: messages.slice(0, 2), isCachePlaceholder: true },
  ],
  ['was never in the transcript', 'elsewhere', 'x', false, {}],
])('a fence whose message %s', (_, messageId, text, isGone, changes) => {
  const fence: A2uiFence = {
    messageId,
    text,
    place: fencePlace({ messages }, messageId, text),
    isFinal: true,
    messages: [],
  };
  const now = {
    messages,
    hasNewerMessages: false,
    isCachePlaceholder: false,
    isRewritten: false,
    ...changes,
  };
  expect(isFenceGone(now, fence)).toBe(isGone);
});
