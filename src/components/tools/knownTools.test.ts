import { expect, test } from 'vitest';
import type { ToolCall } from '@/sync/transcript/reducer/reducerTypes';
import { knownTools } from './knownTools';
import type { ToolRule } from './toolRule';
import { toolInputSchemas, toolResultSchemas } from './toolSchemas';
import { randomTip, TOOL_TIP_KEYS } from './toolTips';

const call = (input: unknown, name = 'Task'): ToolCall => ({
  name,
  input,
  state: 'running',
  createdAt: 0,
  startedAt: null,
  completedAt: null,
  description: null,
});

test('no rule of any tool fails on an input of the wrong shape', () => {
  const odd = { locations: [null], edits: 'no', toolCall: [], args: [], coordinate: {}, url: '::', tasks: 3 };
  const inputs = [
    undefined,
    null,
    'text',
    [],
    {},
    odd,
    { ...odd, action: 'tap', command: ['ls'], todos: {} },
  ];
  for (const [name, entry] of knownTools) {
    const { title, minimal, extractSubtitle, extractStatus, extractDescription } = entry;
    for (const input of inputs) {
      const context = { tool: call(input, name), metadata: null };
      const resultOf = (rule: ToolRule<unknown> | string | boolean | undefined) =>
        typeof rule === 'function' ? rule(context) : rule;
      expect(resultOf(title), name).toEqual(expect.stringMatching(/\S/));
      for (const rule of [minimal, extractSubtitle, extractStatus, extractDescription]) resultOf(rule);
    }
  }
  expect(knownTools.has('constructor')).toBe(false);
});

test('the card of a sub-agent opens once there is something in it', () => {
  const minimal = knownTools.get('Task')?.minimal;
  if (typeof minimal !== 'function') return expect.unreachable();
  const tool = call({ summary: ' ' });
  const message = { kind: 'user-text', id: 'said', createdAt: 0, text: 'Look' } as const;
  expect(minimal({ tool, metadata: null, messages: [] })).toBe(true);
  expect(minimal({ tool, metadata: null, messages: [message] })).toBe(false);
  expect(minimal({ tool: call({ summary: 'Done' }), metadata: null })).toBe(false);
});

test('what an agent adds or leaves out does not keep a call from being read', () => {
  const todos = [{ content: 'Dig', status: 'blocked', activeForm: 'Digging' }];
  expect(toolInputSchemas.TodoWrite.parse({ todos, explanation: null })).toEqual({
    todos,
    explanation: null,
  });
  expect(toolInputSchemas.Edit.safeParse({}).success).toBe(true);
  expect(toolResultSchemas.Bash.safeParse({ stdout: '' }).success).toBe(true);
  expect(toolResultSchemas.Bash.safeParse({ exitCode: 1 }).success).toBe(false);
});

test('a tip shows in three of ten draws', () => {
  const drawn = (...draws: number[]) => randomTip(TOOL_TIP_KEYS.shell, () => draws.shift() ?? 0);
  expect(drawn(0.31)).toBeNull();
  expect(drawn(0.3, 0.99)).toBe('Command permissions can be adjusted in Settings');
});
