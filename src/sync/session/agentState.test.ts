import { expect, test } from 'vitest';
import { AgentStateSchema } from './agentState';

const open = { tool: 'Bash', arguments: { command: 'ls' } };

test.each([
  ['an answered request', { a: { status: 'approved', decision: null } }, true],
  ['a request that is still open among the answered ones', { a: { status: 'pending' } }, false],
])('an agent state with %s: accepted is %s', (_, completedRequests, accepted) => {
  expect(AgentStateSchema.safeParse({ requests: { b: open }, completedRequests }).success).toBe(accepted);
});
