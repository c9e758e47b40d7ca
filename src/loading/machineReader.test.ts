import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { publishAppEvent } from '@/sync/machines/appEvents';
import { announceMachineReturns } from '@/sync/machines/machineReturns';
import { noteAccountChange } from '@/sync/server/captureAccount';
import { createMachineReader } from './machineReader';
import { manualCalls } from './manualCalls.fixture';

beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: 0 }));
afterEach(() => void vi.useRealTimers());

const FRESH_MS = 20_000;

function startReader() {
  const lists = manualCalls<[machineId: string, part?: string], string[]>();
  return { lists, reader: createMachineReader('plums', lists.call, { freshMs: FRESH_MS }) };
}

/** Resolves after everything that is already on its way. */
const settled = () => new Promise<void>((resolve) => setImmediate(resolve));

test('readers share a call, and a list serves for a while', async () => {
  const { lists, reader } = startReader();
  const first = Promise.all([reader.read('m'), reader.read('m')]);
  await settled();
  await lists.answer(0, ['a']);
  expect(await first).toEqual([['a'], ['a']]);

  vi.setSystemTime(FRESH_MS - 1);
  await reader.read('m');
  expect(lists.calls).toHaveLength(1);
  vi.setSystemTime(FRESH_MS);
  const next = expect(reader.read('m')).rejects.toThrow('away');
  await settled();
  await lists.fail(1, new Error('away'));
  await next;
  expect(reader.cached('m')).toEqual(['a']);
});

test.each(['answers', 'fails'])('a forced read calls again after the call on its way %s', async (end) => {
  const { lists, reader } = startReader();
  const before = reader.read('m').catch(() => 'failed');
  await settled();
  const forced = [reader.read('m', { force: true }), reader.read('m')];
  await settled();
  expect(lists.calls).toHaveLength(1);

  if (end === 'answers') await lists.answer(0, ['old']);
  else await lists.fail(0, new Error('away'));
  await settled();
  expect(reader.cached('m')).toBeUndefined();
  await lists.answer(1, ['new']);
  expect(await Promise.all(forced)).toEqual([['new'], ['new']]);
  expect(await before).toEqual(end === 'answers' ? ['new'] : 'failed');
  expect(reader.cached('m')).toEqual(['new']);
  expect(lists.calls).toHaveLength(2);
});

test('views that read again after each change share one more call, even where no answer serves twice', async () => {
  const lists = manualCalls<[machineId: string, part?: string], string[]>();
  const reader = createMachineReader('plums', lists.call, { freshMs: 0 });
  const reads = [reader.read('m'), reader.read('m')];
  await settled();
  for (let change = 0; change < 2; change++) {
    reader.invalidate('m');
    reads.push(reader.read('m'), reader.read('m'));
  }
  await lists.answer(0, ['old']);
  await settled();
  await lists.answer(1, ['new']);
  expect(await Promise.all(reads)).toEqual(reads.map(() => ['new']));
  expect(lists.calls).toHaveLength(2);
});

test('a call that the machine answers late does not hold up another try, and causes no further one', async () => {
  vi.useFakeTimers();
  const lists = manualCalls<[machineId: string, part?: string], string[]>();
  const reader = createMachineReader('plums', lists.call, { freshMs: 0 });
  const first = reader.read('m');
  const retry = reader.read('m', { force: true });
  await vi.advanceTimersByTimeAsync(2_000);
  await lists.answer(1, ['new']);
  expect(await retry).toEqual(['new']);
  await lists.answer(0, ['old']);
  expect(await first).toEqual(['new']);
  expect(lists.calls).toHaveLength(2);
});

test("a change on one machine, or its return, outdates only that machine's answers", async () => {
  const calls: string[] = [];
  const call = async (machineId: string, part = 'all') => calls.push(`${machineId} ${part}`);
  const reader = createMachineReader('plums', call, { freshMs: FRESH_MS });
  const readAll = () => Promise.all([reader.read('a'), reader.read('a', { part: 'ripe' }), reader.read('b')]);
  await readAll();
  reader.invalidate('a');
  await readAll();
  announceMachineReturns(new Set(['b']), []);
  await readAll();
  expect(calls).toEqual(['a all', 'a ripe', 'b all', 'a all', 'a ripe', 'b all']);
});

test.each([
  ['a machine that is back', () => announceMachineReturns(new Set(['m']), [])],
  ['another account', noteAccountChange],
])('%s is asked at once, whatever was on its way before', async (_name, change) => {
  const { lists, reader } = startReader();
  void reader.read('m');
  await settled();
  change();
  const read = reader.read('m');
  await settled();
  await lists.answer(1, ['new']);
  expect(await read).toEqual(['new']);
  await lists.answer(0, ['old']);
  expect(reader.cached('m')).toEqual(['new']);
});

test.each([
  ['tells of it', true],
  ['says nothing', false],
])('after a change whose machine %s, the list is read once more', async (_how, isAnnounced) => {
  const calls: string[] = [];
  const call = async (machineId: string) => calls.push(machineId);
  const reader = createMachineReader('plums', call, {
    freshMs: FRESH_MS,
    changedBy: ['norvo:llm-profiles-updated'],
  });
  await reader.read('m');
  reader.subscribe('m', () => void reader.read('m'));
  await reader.change('m', async () => {
    if (isAnnounced) publishAppEvent('norvo:llm-profiles-updated', { machineId: 'm' });
  });
  await settled();
  expect(calls).toEqual(['m', 'm']);
});
