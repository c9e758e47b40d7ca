/*
 * Exercises the record of calls from end to end: the id attached to the parameters, the bounded
 * ring, the measured attempt, the observers, and the report sent when a client's ring is asked
 * for. One observation is the template for the calls, spread with whatever a case changes. The
 * size test builds a ring of its own, while the later ones share the module's recorder.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { attachActionIdToParams } from './actionIds';
import {
  addTransportObserver,
  ClientFlightRecorder,
  clientFlightRecorder,
  handleDiagPullClientRing,
  notifyTransportRpcObservation,
  type TransportRpcObservation,
} from './clientFlightRecorder';
import { observedCall } from './observedCall';

const observation: TransportRpcObservation = {
  actionId: 'act',
  transport: 'remote-socket',
  kind: 'machineRPC',
  scopeId: 'm',
  method: 'list-sessions',
  durationMs: 1.4,
  reqBytes: 10,
  respBytes: 20,
  ok: true,
  rawParams: { limit: 5 },
};

beforeEach(() => {
  // The shared recorder outlives a test, so spans of an earlier one would otherwise spoil the
  // counts and the expected empty ring.
  clientFlightRecorder.clear();
});

// A blank id counts as none and is replaced by a minted one, and a given id wins over the one that
// is held.
test.each([
  ['a record without an id', { a: 1 }, undefined, expect.stringMatching(/^act_\w+_\w+_\w{6,}$/)],
  ['a record with an empty id', { 'x-norvo-action-id': ' ' }, undefined, expect.stringMatching(/^act_/)],
  ['a given id', { 'x-norvo-action-id': 'held' }, 'given', 'given'],
])('%s: the call carries its id in a copy', (_case, params, given, actionId) => {
  const attached = attachActionIdToParams<Record<string, unknown>>(params, given);
  expect(attached.actionId).toEqual(actionId);
  expect(attached.paramsWithActionId).toEqual({ ...params, 'x-norvo-action-id': attached.actionId });
  // The caller's object must stay untouched, so the id goes into a new one.
  expect(attached.paramsWithActionId).not.toBe(params);
});

test.each([
  ['a record that holds an id', { 'x-norvo-action-id': ' held ' }, 'held'],
  ['a list', [1], expect.stringMatching(/^act_/)],
])('%s stays as it is', (_case, params, actionId) => {
  // The id comes back trimmed while the parameters keep " held " with its spaces: an id that was
  // already there causes no copy. A list has no place for an id, so a minted one is returned
  // beside it.
  const attached = attachActionIdToParams<unknown>(params);
  expect(attached.actionId).toEqual(actionId);
  expect(attached.paramsWithActionId).toBe(params);
});

test('the ring drops its oldest entries, calls and events alike', () => {
  const ring = new ClientFlightRecorder({ maxBytes: 100 });
  // The requested 100 bytes are raised to a minimum of 4096.
  expect(ring.snapshot().maxBytes).toBe(4096);
  ring.recordRpcSpan(observation);
  ring.recordUiEvent('screen', 'opened', { token: 'x' });
  // The used bytes cover one call and one event, so this is roughly how many such pairs fit.
  // Adding twice that number of calls overfills the ring and pushes out the two first entries.
  const fitting = Math.floor(4096 / ring.snapshot().usedBytes);
  for (let count = 0; count < fitting * 2; count += 1) ring.recordRpcSpan(observation);

  const { rpcSpans, uiEvents, usedBytes, evictedCount } = ring.snapshot();
  expect(uiEvents).toEqual([]);
  expect(usedBytes).toBeLessThanOrEqual(4096);
  // Two entries came before the loop and fitting * 2 within it; whatever is no longer held was
  // evicted. The events are already known to be gone, so the calls alone are counted.
  expect(evictedCount).toBe(fitting * 2 + 2 - rpcSpans.length);
  // Numbers start at 1 and run on without gaps across calls and events, so the oldest entry left
  // is numbered one past the evicted count.
  expect(rpcSpans.map(({ seq }) => seq)).toEqual(rpcSpans.map((_, index) => evictedCount + 1 + index));

  // This scope id alone is longer than the limit of 4096, yet one entry remains afterwards.
  ring.recordRpcSpan({ ...observation, scopeId: 'x'.repeat(5000) });
  expect(ring.snapshot().rpcSpans).toHaveLength(1);
});

test('an attempt is recorded with its sizes, its outcome and a digest of its parameters', async () => {
  // As JSON the request has 9 characters but 10 bytes, since "é" takes two in UTF-8. The result
  // [1,2] takes 5, which replaces the template's 20.
  const attempt = { ...observation, request: { a: 'é' }, rawParams: { secret: 'x' } };
  await observedCall(attempt, async () => [1, 2]);
  const failure = new TypeError(`Bearer ${'x'.repeat(20)} ${'y'.repeat(300)}`);
  // The caller gets the very same error object; the redacted and shortened text is for the record
  // alone.
  await expect(observedCall(attempt, () => Promise.reject(failure))).rejects.toBe(failure);
  const [success, failed] = clientFlightRecorder.snapshot().rpcSpans;
  expect(success).toMatchObject({
    ok: true,
    reqBytes: 10,
    respBytes: 5,
    argDigest: { secret: '[REDACTED:FIELD]' },
  });
  expect(success).not.toHaveProperty('rawParams');
  expect(failed).toMatchObject({ ok: false, respBytes: 0 });
  expect(failed?.errorCode).toMatch(/^TypeError: Bearer \[REDACTED:BEARER\] y+$/);
  // The message runs past 300 characters, so the stored code is cut to 160, with the bearer value
  // replaced.
  expect(failed?.errorCode).toHaveLength(160);
});

test('the report does not report itself, but observers are notified of it', () => {
  const observer = vi.fn();
  const remove = addTransportObserver(observer);
  // It throws at each notice, and the calls below must still return normally and reach the other
  // observer.
  const removeFailing = addTransportObserver(() => {
    throw new Error('broken');
  });
  notifyTransportRpcObservation({ ...observation, method: 'm:diag-report-client-ring' });
  notifyTransportRpcObservation({ ...observation, method: 'diag-bundle' });
  remove();
  notifyTransportRpcObservation(observation);
  removeFailing();
  // The observer was removed before the third notice, so it saw two. Of the three notices, one
  // ends up in the ring.
  expect(observer).toHaveBeenCalledTimes(2);
  expect(clientFlightRecorder.snapshot().rpcSpans).toHaveLength(1);
});

// The last column is the machine that the report goes to, or null when this client must stay
// silent. A request for another machine is answered only with includeMobile, here by a client with
// no local machine.
test.each([
  ['of this computer', { machineId: 'here' }, 'here', 'here'],
  ['that names no machine', null, 'here', 'here'],
  ['of another machine', { machineId: 'there' }, 'here', null],
  ['of another machine for all clients', { machineId: 'there', includeMobile: true }, null, 'there'],
  ['that leads nowhere', {}, null, null],
])('a request %s is answered by the right clients', async (_case, payload, localMachineId, target) => {
  const rpc = vi.fn(async () => {});
  expect(await handleDiagPullClientRing(payload, rpc, localMachineId)).toBe(target !== null);
  const { clientId, surface } = clientFlightRecorder.snapshot();
  const report = { clientId, surface, ring: expect.objectContaining({ clientId, rpcSpans: [] }) };
  // Silence means no call at all, and an answer means exactly one.
  expect(rpc.mock.calls).toEqual(target ? [[target, 'diag-report-client-ring', report]] : []);
});
