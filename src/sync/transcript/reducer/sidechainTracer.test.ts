/*
 * Checks the order in which traceMessages passes records on and the task call under which it
 * places those of sub-agents. Each test but the first keeps one tracer state, since known calls,
 * placed elements and held records live there: what one batch leaves waiting, a later one can
 * release. Results are shortened to strings such as "2 in call", so that one list shows order and
 * placement together.
 */
import { expect, test } from 'vitest';
import type { NormalizedMessage } from '../records/normalizedMessage';
import { type AgentRecord, createTracer, isTaskTool, traceMessages } from './sidechainTracer';
import { agent, side, task, text } from './testRecords.fixture';

const traced = (state: ReturnType<typeof createTracer>, ...records: NormalizedMessage[]) =>
  traceMessages(state, records).map(({ id, sidechainId }) => (sidechainId ? `${id} in ${sidechainId}` : id));

/**
 * The flag must follow the spread, because `agent` sets it to false.
 */
const opening = (id: string, prompt: string, parentToolUseId: string | null): AgentRecord => ({
  ...agent(id, 1, { type: 'sidechain', uuid: id, prompt, parentToolUseId }),
  isSidechain: true,
});

/**
 * With no parent call given, only `parentUUID` can place this record.
 */
const following = (id: string, parentUUID: string) => side(id, 1, null, text(id, { parentUUID }));

test.each([
  [' Task ', true],
  ['DISPATCH_TASK', true],
  ['dispatch-task', true],
  ['agent', true],
  ['dispatch task', false],
  ['TaskList', false],
])('%j starts a sub-agent: %s', (name, expected) => {
  expect(isTaskTool(name)).toBe(expected);
});

// Both calls register "Look", call-b through its description, so the prompt leads to call-b.
test('a side chain is found by the task call, else by its prompt, of which the latest call counts', () => {
  const state = createTracer();
  const records = [
    agent('a', 1, task('call-a', { input: { prompt: 'Look' } })),
    agent('b', 2, task('call-b', { input: { description: 'Look' } })),
    opening('by-call', 'Look', 'call-a'),
    opening('by-prompt', 'Look', 'unknown'),
    side('by-parent-call', 3, 'call-b', text('x')),
  ];
  expect(traced(state, ...records)).toEqual([
    'a',
    'b',
    'by-call in call-a',
    'by-prompt in call-b',
    'by-parent-call in call-b',
  ]);
  // The same records again give nothing, as their ids are already in `processedIds`.
  expect(traced(state, ...records)).toEqual([]);
});

test('a side chain that only its prompt connects waits for the task call, which an older page may bring', () => {
  const state = createTracer();
  expect(traced(state, opening('1', 'Look', null), following('2', '1'))).toEqual([]);
  const call = agent('a', 1, task('call', { input: { prompt: 'Look' } }));
  // Openings are placed after the whole batch, hence "b" comes before "1", which then releases
  // "2".
  expect(traced(state, call, agent('b', 2))).toEqual(['a', 'b', '1 in call', '2 in call']);
});

test('records wait for their parent element and follow it, each with those that waited for it in turn', () => {
  const state = createTracer();
  expect(
    traced(state, following('2', '1'), following('2.1', '2'), following('3', '1'), following('4', 'lost')),
  ).toEqual([]);
  // Release goes depth first: "2.1" precedes "3". Record "4" stays held, since "lost" never comes.
  expect(traced(state, agent('a', 1, task('call')), side('1', 1, 'call', text('x')), agent('b', 2))).toEqual([
    'a',
    '1 in call',
    '2 in call',
    '2.1 in call',
    '3 in call',
    'b',
  ]);
});

test('a long side chain can arrive from its end', () => {
  const state = createTracer();
  // Reversed, each record comes before its parent, from 20000 down to 1, so all of them are held.
  const waiting = Array.from({ length: 20_000 }, (_, index) => following(`${index + 1}`, `${index}`));
  expect(traced(state, ...waiting.reverse())).toEqual([]);
  const released = traced(state, agent('a', 1, task('call')), side('0', 1, 'call', text('x')));
  // The 20,000 held records, the task call and element "0".
  expect(released.length).toBe(20_002);
  expect(released.at(-1)).toBe('20000 in call');
});
