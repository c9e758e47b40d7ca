/*
 * Applies a version 5 row over a session stored at version 4 with the request "held", and checks
 * which requests and which version the store then has.
 */
import { expect, test } from 'vitest';
import { storage } from '../store/storage';
import { sessionRow } from '../store/testRecords.fixture';
import { readSessionRow } from './sessionRow';

const current = { requests: { held: { tool: 'Bash' } } };
const requests = { open: { tool: 'Edit' } };

// A state in an unknown form reads as undefined, so the store keeps both "held" and version 4.
// Null is a readable state without requests, and replaces them.
test.each([
  ['an unknown status', { requests, completedRequests: { old: { status: 'expired' } } }, ['open'], 5],
  ['an unknown form', { requests: ['open'] }, ['held'], 4],
  ['nothing in it', null, [], 5],
])('a row whose agent state has %s', (_, agentState, openIds, version) => {
  storage.setState(storage.getInitialState(), true);
  const { applySessions } = storage.getState();
  applySessions([sessionRow({ agentState: current, agentStateVersion: 4 })]);
  const row = readSessionRow({ ...sessionRow(), agentState, agentStateVersion: 5 }, 'm');
  applySessions(row ? [row] : []);
  const session = storage.getState().sessions.get('a');
  expect(Object.keys(session?.agentState?.requests ?? {})).toEqual(openIds);
  expect(session?.agentStateVersion).toBe(version);
});
