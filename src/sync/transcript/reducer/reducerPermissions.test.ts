/*
 * Checks how a single tool call, `c`, is put together from the transcript's records and from the
 * agent state with its open and answered requests, whichever comes first. When both arrive in one
 * call, `reducer` applies the agent state before it adds rows for the records. `toolAfter` gives
 * the tool of the first message returned, so undefined here means that the step changed no tool
 * row.
 */
import { expect, test } from 'vitest';
import type { AgentState, CompletedRequest } from '../../session/agentState';
import type { NormalizedMessage } from '../records/normalizedMessage';
import { createReducer, reducer } from './messageReducer';
import type { ReducerState } from './reducerTypes';
import { agent, call, result } from './testRecords.fixture';

const answered = (request: CompletedRequest): AgentState => ({ completedRequests: { c: request } });
const openRequest: AgentState = {
  requests: { c: { tool: 'Bash', arguments: { command: 'ls' }, createdAt: 5 } },
};
/**
 * Input and time differ from those of the request (`l` and 10 against `ls` and 5), which shows
 * from which source a row took its values.
 */
const theCall = agent('a', 10, call('c', { input: { command: 'l' } }));

function toolAfter(state: ReducerState, records: NormalizedMessage[], agentState: AgentState | null = null) {
  const [message] = reducer(state, records, agentState, 100).messages;
  return message?.kind === 'tool-call' ? message.tool : undefined;
}

test('a call that the user was asked about runs with what they were shown, and takes their answer and its result', () => {
  const state = createReducer();
  reducer(state, [], openRequest);
  expect(toolAfter(state, [theCall], openRequest)).toMatchObject({
    state: 'running',
    input: { command: 'ls' },
    createdAt: 5,
    permission: { id: 'c', status: 'pending' },
  });
  const approval = answered({ status: 'approved', mode: 'acceptEdits', allowedTools: ['Bash'] });
  const permission = { id: 'c', status: 'approved', mode: 'acceptEdits', allowedTools: ['Bash'] };
  expect(toolAfter(state, [], approval)).toMatchObject({ state: 'running', permission });
  // The clone is a new object with equal content, so content and not identity must decide whether
  // the row has changed.
  expect(toolAfter(state, [], structuredClone(approval))).toBeUndefined();
  expect(toolAfter(state, [agent('r', 20, result('c'))])?.state).toBe('completed');
});

test('a denial ends a running call for good', () => {
  const state = createReducer();
  const denial = answered({ status: 'denied', reason: 'Not now', completedAt: 15 });
  reducer(state, [theCall]);
  expect(toolAfter(state, [], denial)).toMatchObject({
    state: 'error',
    completedAt: 15,
    result: { error: 'Not now' },
    permission: { id: 'c', status: 'denied', reason: 'Not now' },
  });
  // The denial settled the call at 15. The result that comes at 20 must neither complete it nor
  // touch its row.
  expect(toolAfter(state, [agent('r', 20, result('c'))], denial)).toBeUndefined();
});

test.each([
  ['approved', 'running'],
  ['denied', 'error'],
] as const)('a call that is read after its answer (%s) shows which one was given', (status, toolState) => {
  const state = createReducer();
  const details = { reason: 'Because', decision: status, allowedTools: ['Bash'] };
  // With null for its arguments the answer has no input to offer, so the tool keeps the call's own
  // `l`.
  const answer = answered({ status, ...details, arguments: null });
  // Answer and call come together: `applyAgentState` is handed the ids of the incoming calls,
  // since `applyToolCalls` runs only after it.
  const tool = toolAfter(state, [theCall], answer);
  expect(tool).toMatchObject({ state: toolState, input: { command: 'l' } });
  // The strict comparison also fails on a key that is present but undefined, such as a `mode` that
  // the answer doesn't have.
  expect(tool?.permission).toStrictEqual({ id: 'c', status, ...details });
  expect(toolAfter(state, [], answer)).toBeUndefined();
});

test("the transcript's own answer is final", () => {
  const state = createReducer();
  reducer(state, [theCall], openRequest);
  reducer(state, [], answered({ status: 'approved', decision: 'approved_for_session' }));
  const permissions = { date: 20, result: 'approved' } as const;
  // The result's permissions bring the date and the status. They have no decision, so the one from
  // the earlier answer stays.
  expect(toolAfter(state, [agent('r', 20, result('c', { permissions }))])?.permission).toEqual({
    id: 'c',
    status: 'approved',
    date: 20,
    decision: 'approved_for_session',
  });
  expect(toolAfter(state, [], answered({ status: 'canceled' }))).toBeUndefined();
});
