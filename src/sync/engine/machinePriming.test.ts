import { expect, test } from 'vitest';
import { MACHINE_RECOVERY_REREAD_MS, planMachinePriming } from './machinePriming';

const NOW = 1_000_000;
const known = { id: 'm', metadataVersion: 2, hasHello: true, hasSnapshot: true };
const readAgo = (ms: number) => new Map([['m', { metadataVersion: 2, readAt: NOW - ms }]]);

test.each([
  ['new', known, new Map(), false, ['hello']],
  ['known', known, readAgo(10), false, []],
  ['known, of another version now', { ...known, metadataVersion: 3 }, readAgo(10), false, ['hello']],
  [
    'without an answer',
    { ...known, hasHello: false, hasSnapshot: false },
    readAgo(10),
    false,
    ['hello', 'snapshot'],
  ],
  ['back after a short gap', known, readAgo(MACHINE_RECOVERY_REREAD_MS - 1), true, []],
  ['back after a long gap', known, readAgo(MACHINE_RECOVERY_REREAD_MS), true, ['hello', 'snapshot']],
])('a machine that is %s', (_case, machine, hellos, linkRecovered, calls) => {
  const plan = planMachinePriming([machine], hellos, linkRecovered, NOW);
  expect([...plan.hello.map(() => 'hello'), ...plan.snapshot.map(() => 'snapshot')]).toEqual(calls);
});
