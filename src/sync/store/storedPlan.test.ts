/*
 * Builds tool calls by hand and checks which plan `findStoredPlan` reads from them: the spellings
 * it accepts, what a later call does to an earlier plan, and whether the result stays the same
 * object. The calls all have the id `m`, so the ids made up for steps without one differ by their
 * position alone.
 */
import { expect, test } from 'vitest';
import type { ToolCallMessage } from '../transcript/reducer/reducerTypes';
import { findStoredPlan } from './storedPlan';

const call = (input: unknown, name = 'TodoWrite', state: 'completed' | 'running' = 'completed') =>
  ({
    kind: 'tool-call',
    id: 'm',
    createdAt: 1,
    children: [],
    tool: { name, state, input, createdAt: 1, startedAt: 1, completedAt: 2, description: null },
  }) satisfies ToolCallMessage;

const ship = { content: 'Ship' };

test('a plan is read in all the forms that agents write', () => {
  const plan = [
    { step: 'Read', status: ' Done ', priority: 'high', id: 'r' },
    { text: '  ' },
    'Write',
    { title: 'Write', status: 'running', priority: 'soon' },
    { task: 'Test', status: 'queued' },
  ];
  // The blank step and the bare string drop out, yet positions are counted in the list as written,
  // so `Write` gets 3. The priority `soon` is unknown and left out, and `queued` counts as
  // pending.
  expect(findStoredPlan([call({ newTodos: plan }, ' Update Plan ')])).toEqual([
    { id: 'r', content: 'Read', status: 'completed', priority: 'high' },
    { id: 'stored-plan-m-3', content: 'Write', status: 'in_progress' },
    { id: 'stored-plan-m-4', content: 'Test', status: 'pending' },
  ]);
});

// Each case puts its calls after a plan with the step `Ship`. Only the completed call with an
// empty list replaces that plan.
test.each([
  ['an empty plan', [call({ todos: [] })], []],
  ['a plan of blank steps', [call({ todos: [{ content: ' ' }] })], ['Ship']],
  ['a plan that is still being written', [call({ todos: [] }, 'TodoWrite', 'running')], ['Ship']],
  ['a call without a list', [call({ todos: 'none' }), call(null)], ['Ship']],
  ['another tool', [call({ items: [] }, 'Bash')], ['Ship']],
])('what %s leaves of the plan before it', (_what, later, contents) => {
  expect(findStoredPlan([call({ todos: [ship] }), ...later])?.map(({ content }) => content)).toEqual(
    contents,
  );
});

test('the steps stay the same objects while the transcript grows', () => {
  const written = call({ todos: [ship] });
  // The two lists differ, but `written` is the same object in both, and the items are remembered
  // for that message.
  expect(findStoredPlan([written, call(null, 'Bash')])).toBe(findStoredPlan([written]));
});
