import { expect, test } from 'vitest';
import { agentText, toolCall, userText } from '@/sync/transcript/items/displayMessages.fixture';
import { outputFileOwners, wobbaArtifactText, wobbaMessageFiles } from './wobbaMessageFiles';

const file = {
  id: 'f',
  sessionId: 'a',
  canonicalPath: '/out/r.md',
  updatedAtMs: 1,
  kind: 'file',
  status: 'available',
};
const call = toolCall('call', { callId: 'c' }, { createdAt: 10 });
const interim = agentText('interim', { isInterim: true, createdAt: 11 });
const [first, second] = [agentText('first', { createdAt: 20 }), agentText('second', { createdAt: 30 })];

test.each([
  ['the first finished reply after its call', [call, interim, first, second], [], ['first']],
  ['who names it, when the user spoke between', [call, userText('u'), first, second], [], ['second']],
  [
    'that reply all the same, when the turn went on',
    [call, userText('u'), first, second],
    [25, 5],
    ['first'],
  ],
  ['who names it, when its turn had no reply', [call, first, second], [15, 5], ['second']],
])('a file belongs to %s', (_, messages, turnStarts, expected) => {
  const owners = outputFileOwners([file], messages, new Map([['f', ['c']]]), turnStarts);
  const texts = new Map([
    ['first', 'Done'],
    ['second', 'See r.md'],
  ]);
  const holders = [...texts].filter(([id, text]) => wobbaMessageFiles(id, text, owners).length > 0);
  expect(holders.map(([id]) => id)).toEqual(expected);
});

test('a deleted file is not offered', () => {
  expect(wobbaMessageFiles(null, 'r.md', outputFileOwners([{ ...file, status: 'missing' }]))).toEqual([]);
});

test("a reply that is only the name of its file shows no text beside the file's card", () => {
  expect(wobbaArtifactText(' `r.md`\n', ['/out/r.md'])).toBe('');
  expect(wobbaArtifactText('> See `__init__` in /a/r.md', [])).toBe('> See `__init__` in r.md');
});
