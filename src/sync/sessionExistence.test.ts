import { expect, test } from 'vitest';
import {
  classifyGetSessionPayload,
  missingSessionView,
  resolveSessionAcrossMachines,
  retryDelayMs,
  type SessionProbeResult,
} from './sessionExistence';

const session = { id: 's' };

test.each([
  [
    { success: true, session },
    { kind: 'found', session },
  ],
  [{ success: true, session: null }, { kind: 'notFound' }],
  [{ success: true }, { kind: 'notFound' }],
  [{ success: false, error: 'session NOT FOUND' }, { kind: 'notFound' }],
  [
    { success: false, error: 'busy' },
    { kind: 'unknown', reason: 'busy' },
  ],
  [{ success: false }, { kind: 'unknown', reason: 'unrecognized get-session payload' }],
  [null, { kind: 'unknown', reason: 'malformed get-session payload' }],
])('%j', (payload, result) => {
  expect(classifyGetSessionPayload('m', payload)).toEqual({ machineId: 'm', ...result });
});

type Kind = SessionProbeResult['kind'] | 'fails';

test.each<[string, Record<string, Kind>, object, string[], object]>([
  ['the first that has it ends the search', { a: 'notFound', b: 'found' }, {}, ['a', 'b'], { kind: 'found' }],
  [
    'one that could not answer leaves it unknown',
    { a: 'notFound', b: 'fails', c: 'notFound' },
    {},
    ['a', 'b', 'c'],
    { kind: 'unknown', machineId: 'b', reason: 'down' },
  ],
  ['it is gone when all say so', { a: 'notFound', b: 'notFound' }, {}, ['a', 'b', 'c'], { machineId: 'c' }],
  [
    'this device is asked first and a preferred one next, even when offline',
    {},
    { localMachineId: 'here', preferredMachineId: 'off' },
    ['here', 'off', 'a', 'b', 'c'],
    { kind: 'notFound' },
  ],
  ['a preferred one that is not listed is not asked', {}, { preferredMachineId: 'x' }, ['a', 'b', 'c'], {}],
  ['only the named one is asked', { b: 'unknown' }, { explicitMachineId: 'b' }, ['b'], { kind: 'unknown' }],
  ['nobody is there', {}, { machines: [] }, [], { machineId: null, reason: 'no reachable machine' }],
])('%s', async (_case, answers, change, expectedProbes, expected) => {
  const probed: string[] = [];
  const result = await resolveSessionAcrossMachines({
    sessionId: 's',
    machines: ['a', 'off', 'b', 'c'].map((id) => ({ id })),
    isOnline: ({ id }) => id !== 'off',
    probe: async (machineId) => {
      probed.push(machineId);
      const kind = answers[machineId] ?? 'notFound';
      if (kind === 'fails') throw new Error('down');
      return { kind, machineId, session, reason: 'busy' };
    },
    ...change,
  });
  expect(probed).toEqual(expectedProbes);
  expect(result).toMatchObject(expected);
});

test('attempts space out, and a session that stays unknown turns unreachable', () => {
  expect([-1, 0, 1, 4, 5, 9].map(retryDelayMs)).toEqual([1000, 1000, 2000, 16_000, 30_000, 30_000]);
  const view = (lastResult: SessionProbeResult['kind'] | null, unknownSinceMs: number | null) =>
    missingSessionView({ lastResult, unknownSinceMs, nowMs: 20_000 });
  expect(view(null, null)).toBe('resolving');
  expect(view('unknown', 5_001)).toBe('resolving');
  expect(view('unknown', 5_000)).toBe('unreachable');
  expect(view('notFound', null)).toBe('deleted');
});
