import { expect, test } from 'vitest';
import type { DisplayMessage } from '@/sync/transcript/reducer/reducerTypes';
import { finishedQuickAskActivities, lastAgentReply, quickAskSummary } from './quickAskReplies';

test.each([
  [
    '# Beans\n\n- **Sow** them in [May](https://a.test)\n2. `water` ![bed](b.png) file_name',
    'Beans Sow them in May water filename',
  ],
  ['```\nx\n```', ''],
  ['🌱'.repeat(80), '🌱'.repeat(80)],
  ['🌱'.repeat(81), `${'🌱'.repeat(79)}…`],
])('%j in one line', (markdown, summary) => expect(quickAskSummary(markdown)).toBe(summary));

test("the agent's newest message counts, and of two at the same time the first", () => {
  const say = (text: string, createdAt: number, more: object = {}): DisplayMessage => ({
    id: text,
    kind: 'agent-text',
    text,
    createdAt,
    ...more,
  });
  const messages = [say('b', 2), say('c', 2), say('a', 1), say(' ', 9), say('d', 9, { isThinking: true })];
  expect(lastAgentReply(messages)).toEqual({ at: 2, text: 'b' });
  expect(lastAgentReply([])).toBeNull();
});

test('a question is answered by a later reply, once the agent rests', () => {
  const lastReply = { at: 5, text: 'In May' };
  const states = new Map([
    ['rests', { thinking: false, lastReply }],
    ['works', { thinking: true, lastReply }],
    ['behind', { thinking: false, lastReply, leadMs: -60 }],
  ]);
  const ask = (id: string, sessionId: string, startedAt: number) => ({ id, sessionId, startedAt });
  const activities = [
    ask('a', 'rests', 4),
    ask('b', 'rests', 5),
    ask('c', 'works', 1),
    ask('d', 'gone', 1),
    ask('e', 'behind', 64),
  ];
  expect(finishedQuickAskActivities(activities, states)).toEqual([
    { id: 'a', summary: 'In May' },
    { id: 'e', summary: 'In May' },
  ]);
});
