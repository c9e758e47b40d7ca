import { expect, test } from 'vitest';
import {
  machineSelectionToPin,
  resolveTargetMachineId,
  resolveWobbaMachineId,
  sessionListRefreshTargets,
  type TargetMachineInput,
} from './machineSelection';

const machine = (id: string, active: boolean) => ({ id, active, activeAt: Date.now() });
const off = machine('off', false);
const on = machine('on', true);
const on2 = machine('on2', true);
const machines = [off, on, on2];

test.each<{ by: string; input: TargetMachineInput; target: string | undefined }>([
  { by: 'an explicit id, known or not', input: { machines, explicitMachineId: 'gone' }, target: 'gone' },
  {
    by: 'the wish for this device',
    input: { machines, localMachineId: 'off', preferLocalMachine: true, selectedMachineIdFilter: 'on' },
    target: 'off',
  },
  {
    by: 'the choice of a machine that is there',
    input: { machines, selectedMachineIdFilter: 'on2', recentMachineIds: ['on'] },
    target: 'on2',
  },
  {
    by: 'what is online, over an offline choice',
    input: { machines, selectedMachineIdFilter: 'off' },
    target: 'on',
  },
  {
    by: 'an offline choice when nothing is online',
    input: { machines: [machine('a', false), off], selectedMachineIdFilter: 'off' },
    target: 'off',
  },
  {
    by: 'the last one used',
    input: { machines, recentMachineIds: ['gone', 'off'], localMachineId: 'on' },
    target: 'off',
  },
  {
    by: 'this device',
    input: { machines, localMachineId: 'off', sessionMachineIds: ['on2'] },
    target: 'off',
  },
  {
    by: 'a session on a machine that is online',
    input: { machines, sessionMachineIds: ['off', 'on2'] },
    target: 'on2',
  },
  { by: 'being first', input: { machines: [off], localMachineId: 'gone' }, target: 'off' },
  { by: 'nothing', input: { machines: [] }, target: undefined },
])('the target machine is found by $by', ({ input, target }) => {
  expect(resolveTargetMachineId(input)).toBe(target);
});

test('a choice is pinned as soon as there are machines, and a known one is left alone', () => {
  expect(machineSelectionToPin({ machines: [] })).toBeNull();
  expect(machineSelectionToPin({ machines, selectedMachineIdFilter: 'off' })).toBeNull();
  expect(machineSelectionToPin({ machines, selectedMachineIdFilter: 'gone', localMachineId: 'off' })).toBe(
    'off',
  );
  expect(machineSelectionToPin({ machines })).toBe('on');
  expect(machineSelectionToPin({ machines: [off] })).toBe('off');
});

test.each([
  { machines, selected: 'off', local: 'on', ready: true, id: 'off' },
  { machines: [], selected: 'far', local: 'here', ready: false, id: '' },
  { machines: [], selected: 'far', local: 'here', ready: true, id: 'here' },
  { machines: [], selected: 'here', local: 'here', ready: false, id: 'here' },
  { machines: [], selected: null, local: null, ready: false, id: '' },
])(
  'personas of the choice $selected on $local, machines known: $ready',
  ({ selected, local, ready, id, ...rest }) => {
    expect(
      resolveWobbaMachineId({
        machines: rest.machines,
        selectedMachineIdFilter: selected,
        localMachineId: local,
        machinesReady: ready,
      }),
    ).toBe(id);
  },
);

test('session lists come from the target and from this device, where they can be reached', () => {
  expect(
    sessionListRefreshTargets({ machines, selectedMachineIdFilter: 'on', localMachineId: 'off' }),
  ).toEqual(['on', 'off']);
  expect(sessionListRefreshTargets({ machines, localMachineId: 'off' })).toEqual(['off']);
  expect(sessionListRefreshTargets({ machines: [off], localMachineId: 'gone' })).toEqual([]);
});
