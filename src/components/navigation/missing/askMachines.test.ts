/*
 * Runs `askMachines` against the real stores, with only the request to the machines mocked. The
 * tests check when a missing session may be marked as gone, and that finding it later removes the
 * mark.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { machineProbeSession } from '@/sync/ops/sessionLists';
import { useGoneSessionsStore } from '@/sync/session/goneSessions';
import { storage } from '@/sync/store/storage';
import { sessionRow } from '@/sync/store/testRecords.fixture';
import type { Machine } from '@/sync/store/types';
import { askMachines } from './askMachines';

// Vitest moves this above the imports, so `askMachines` gets the mock too.
vi.mock('@/sync/ops/sessionLists', () => ({ machineProbeSession: vi.fn() }));

const machine = (id: string, isOnline: boolean): Machine => ({
  id,
  seq: 1,
  createdAt: 1,
  updatedAt: 1,
  active: isOnline,
  activeAt: isOnline ? Date.now() : 0,
  metadata: null,
  metadataVersion: 1,
  hostState: null,
  hostStateVersion: 1,
});
const isGone = () => useGoneSessionsStore.getState().gone.has('a');

// The stores and the mock are shared by all tests here, so each test starts from fresh state and
// from machines that don't know the session.
beforeEach(() => {
  // `true` replaces the whole state instead of merging into it.
  storage.setState(storage.getInitialState(), true);
  useGoneSessionsStore.setState({ gone: new Map() });
  vi.mocked(machineProbeSession).mockImplementation(async (machineId) => ({ kind: 'notFound', machineId }));
});

// In the second row, `desk` isn't even listed, but its answer suffices because the address names
// it. In the third, `laptop` is never asked, so the "not found" of `desk` proves nothing.
test.each([
  ['all computers say so', [machine('desk', true)], undefined, 'notFound'],
  ['the computer that its address names says so', [machine('laptop', false)], 'desk', 'notFound'],
  [
    'another computer is switched off',
    [machine('desk', true), machine('laptop', false)],
    undefined,
    'unknown',
  ],
])('a conversation counts as deleted when %s', async (_when, machines, named, outcome) => {
  storage.getState().applyMachines(machines);
  expect(await askMachines('a', named)).toBe(outcome);
  expect(isGone()).toBe(outcome === 'notFound');
});

test('a deleted conversation that turns up after all is available again', async () => {
  storage.getState().applyMachines([machine('desk', true)]);
  await askMachines('a', undefined);
  vi.mocked(machineProbeSession).mockResolvedValue({
    kind: 'found',
    machineId: 'desk',
    session: sessionRow(),
  });
  expect(await askMachines('a', undefined)).toBe('found');
  expect(isGone()).toBe(false);
  // This needs `sessionRow()` to have the id `a`, since the store files the row under its own id.
  expect(storage.getState().sessions.has('a')).toBe(true);
});
