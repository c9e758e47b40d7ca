/*
 * Checks how a tool call's row is put together from the call, its input deltas, its result and the
 * user's permission, whatever order they come in. Records go through the whole reducer, and the
 * tests look at the last message returned, so an undefined tool means that the batch changed no
 * tool row. Record times are plain small numbers, from which the expected start and end times can
 * be worked out.
 */
import { expect, test } from 'vitest';
import type { AgentState } from '../../session/agentState';
import type { NormalizedMessage } from '../records/normalizedMessage';
import { createReducer, reducer } from './messageReducer';
import type { ReducerState } from './reducerTypes';
import { agent, call, delta, result } from './testRecords.fixture';

const approval: AgentState = {
  completedRequests: { c: { tool: 'Read', status: 'approved', decision: 'approved' } },
};

/** The tool of the last message that changed. */
function toolAfter(state: ReducerState, records: NormalizedMessage[], agentState: AgentState | null = null) {
  // The resulting record's id sits on the message and not on the tool, so it is added here for the
  // assertions.
  const message = reducer(state, records, agentState).messages.at(-1);
  return message?.kind === 'tool-call' ? { ...message.tool, resultRealID: message.resultRealID } : undefined;
}

test('a call and its result meet in one row, whichever comes first; a second result is ignored', () => {
  const answer = agent('r', 20, result('c'));
  // Both orders must end in the same row: the start time comes from the call at 10 and the end
  // time from the result at 20.
  for (const batches of [
    [[agent('a', 10, call('c'))], [answer]],
    [[answer], [agent('a', 10, call('c'))]],
  ]) {
    const state = createReducer();
    expect(batches.map((records) => toolAfter(state, records)).at(-1)).toMatchObject({
      state: 'completed',
      result: 'done',
      startedAt: 10,
      completedAt: 20,
      resultRealID: 'r',
    });
    // The row is no longer running, so the late error neither changes it nor has it returned.
    expect(toolAfter(state, [agent('r2', 30, result('c', { is_error: true }))])).toBeUndefined();
  }
});

test('returned messages never change', () => {
  const state = createReducer();
  const { messages } = reducer(state, [agent('a', 1, call('c'))], approval);
  const before = structuredClone(messages);
  const permissions = { date: 3, result: 'denied', decision: 'abort' } as const;
  // This batch changes the row's input, state and permission in place. The earlier message would
  // show it if it shared the tool or the permission with the row.
  reducer(
    state,
    [agent('b', 2, delta('c', { x: 1 })), agent('r', 3, result('c', { permissions }))],
    approval,
  );
  expect(messages).toEqual(before);
});

test('the input grows by deltas, which also show how long the tool has run', () => {
  const state = createReducer();
  reducer(state, [agent('a', 1, call('c', { input: { path: '/a' } }))]);
  const after = (at: number, patch: unknown) => toolAfter(state, [agent(`d${at}`, at, delta('c', patch))]);
  // The start is counted back from the delta: 10,000 - 5 × 1000 = 5000.
  expect(after(10_000, { elapsedTimeSeconds: 5 })?.startedAt).toBe(5000);
  // A negative time is no use for the start, which stays at 5000, but the patch is still merged
  // into the input.
  expect(after(10_001, { elapsedTimeSeconds: -1 })?.startedAt).toBe(5000);
  // 3000 - 5000 would be -2000, which is raised to 0.
  expect(after(3000, { elapsedTimeSeconds: 5 })?.startedAt).toBe(0);
  expect(after(10_002, { line: 3 })?.input).toEqual({ path: '/a', elapsedTimeSeconds: 5, line: 3 });
});

test.each([
  ['newer keys win', null, { a: 1, b: 2, terminalInteraction: 'new' }],
  ['the input the user was shown wins', approval, { a: 0, b: 2, terminalInteraction: 'new' }],
])('a repeated call adds to the input: %s', (_, agentState, expected) => {
  const state = createReducer();
  const input = { a: 0, b: 2, terminalInteraction: 'old' };
  reducer(state, [agent('a', 1, call('c', { input }))], agentState);
  // Without a permission the new `a: 1` replaces 0. With one, 0 stays. `terminalInteraction` comes
  // from the newer call in both cases.
  const repeated = agent('b', 2, call('c', { input: { a: 1, terminalInteraction: 'new' } }));
  expect(toolAfter(state, [repeated])?.input).toEqual(expected);
});

test("an older page adds to a call's input, but neither moves its row nor overwrites what came later", () => {
  const state = createReducer();
  const later = { ...agent('b', 20, call('c', { input: { command: 'ls -la' } })), seq: 2 };
  const earlier = { ...agent('a', 10, call('c', { input: { command: 'ls', cwd: '/a' } })), seq: 1 };
  reducer(state, [later]);
  // The earlier record fills in the missing `cwd`, while `command` keeps its later value.
  const [message] = reducer(state, [earlier]).messages;
  expect(message).toMatchObject({
    realID: 'b',
    seq: 2,
    createdAt: 20,
    tool: { input: { command: 'ls -la', cwd: '/a' }, startedAt: 20 },
  });
});

test('an approved call runs again when a later record repeats it, not when an older page does', () => {
  const state = createReducer();
  reducer(state, [agent('b', 20, call('c')), agent('r', 30, result('c'))], approval);
  // Record a lies before the row's own record, so it can add input but can't restart the call.
  expect(toolAfter(state, [agent('a', 10, call('c'))])).toMatchObject({ state: 'completed', result: 'done' });
  // 40 is after the result at 30, so the approved call starts over without its old result.
  expect(toolAfter(state, [agent('d', 40, call('c'))])).toMatchObject({
    state: 'running',
    result: undefined,
  });
});

test('key presses sent to a program make no row', () => {
  // The name is trimmed and lowercased before it is compared, hence the capitals and the trailing
  // space.
  expect(toolAfter(createReducer(), [agent('a', 1, call('c', { name: 'Write_Stdin ' }))])).toBeUndefined();
});

test('the oldest results without a call are forgotten', () => {
  const state = createReducer();
  // One result more than the buffer holds: the first is dropped, so call 0 goes on running, and
  // call 1 still finds its result.
  reducer(
    state,
    Array.from({ length: 513 }, (_, index) => agent(`r${index}`, 1, result(`${index}`))),
  );
  expect(toolAfter(state, [agent('a', 1, call('0'))])?.state).toBe('running');
  expect(toolAfter(state, [agent('b', 1, call('1'))])?.state).toBe('completed');
});
