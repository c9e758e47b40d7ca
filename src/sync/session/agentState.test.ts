/*
 * Parses agent states whose answered requests are sound, of an unknown status or not a record at
 * all, and checks that the open request comes through unchanged.
 */
import { expect, test } from 'vitest';
import { AgentStateSchema } from './agentState';

const open = { tool: 'Bash', arguments: { command: 'ls' } };

test.each([
  ['an answered request', { a: { status: 'approved', decision: null } }, ['a']],
  ['a request that is still open among the answered ones', { a: { status: 'pending' } }, []],
  ['answered requests in an unknown form', 'none', []],
])('an agent state with %s keeps its open request', (_, completedRequests, answered) => {
  const state = AgentStateSchema.parse({ requests: { b: open }, completedRequests });
  // The last row may leave no record, hence the empty fallback.
  expect([state.requests, Object.keys(state.completedRequests ?? {})]).toEqual([{ b: open }, answered]);
});
