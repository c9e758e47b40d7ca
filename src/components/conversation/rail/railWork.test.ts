import { expect, test } from 'vitest';
import { agentText, toolCall } from '@/sync/transcript/items/displayMessages.fixture';
import { collectRailStats, railShellStatus, todoCounts } from './railWork';

const running = (name: string, startedAt: number | null, command: unknown = name) =>
  toolCall(name, { name, state: 'running', startedAt, createdAt: 40, input: { command } });

test('the running command that started first is shown', () => {
  const messages = [
    agentText('a'),
    toolCall('done', { name: 'Bash', startedAt: 1 }),
    running('sh', 2),
    running('zsh', Number.NaN),
    running('Bash', null, 'npm test'),
    running('bash', 50),
  ];
  expect(collectRailStats(messages)).toEqual({ toolCount: 4, startedAt: 40, command: 'npm test' });
  expect(collectRailStats([running('zsh', Number.NaN)])).toEqual({ toolCount: 1 });
});

test.each([
  [['git', 'status', 7], 'git status'],
  ['\n  ls -la  \nrm x', 'ls -la'],
  ['x'.repeat(81), `${'x'.repeat(80)}…`],
  ['x'.repeat(80), 'x'.repeat(80)],
  [{ not: 'a command' }, ''],
])('a command is shortened to one line: %j', (command, shown) => {
  expect(collectRailStats([running('Bash', 1, command)]).command).toBe(shown);
});

test('after more than a minute, running the command in the background is suggested', () => {
  const at = (now: number) => railShellStatus(1000, now);
  expect([at(0), at(61_999), at(62_000)]).toEqual([
    { seconds: 0, suggestBackground: false },
    { seconds: 60, suggestBackground: false },
    { seconds: 61, suggestBackground: true },
  ]);
});

test('the counts of a plan are the ones it reports, and none while they are out of date', () => {
  const plan = { timestamp: 1, todos: [{ id: 'a', content: 'Sow', status: 'completed' as const }] };
  expect(
    [undefined, plan, { ...plan, completedCount: 5, totalCount: 9 }, { ...plan, countsStale: true }].map(
      todoCounts,
    ),
  ).toEqual([
    { completed: 0, total: 0 },
    { completed: 1, total: 1 },
    { completed: 5, total: 9 },
    { completed: null, total: null },
  ]);
});
