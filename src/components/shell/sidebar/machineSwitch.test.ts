/*
 * Tables of inputs pin down the three functions that decide what a machine switch does to the page
 * on screen: whether a switch happened, whether the page is left for the home, and which list is
 * opened again. Paths and parameters go in as plain values, so no router or store takes part.
 */
import { expect, test } from 'vitest';
import { listOfNamedMachine, machineSwitched, machineSwitchHomeHref } from './machineSwitch';

const choice = (machineId: string | null, selectedFilter: string | null) => ({ machineId, selectedFilter });

test('only a change from one machine to another is a switch', () => {
  expect(machineSwitched(choice('a', 'a'), choice('b', 'b'))).toBe(true);
  // The machine stays 'a' while the filter goes from null to 'a'. A null on either side makes a
  // comparison false, so this isn't a switch.
  expect(machineSwitched(choice('a', null), choice('a', 'a'))).toBe(false);
  expect(machineSwitched(choice('a', 'a'), choice(null, null))).toBe(false);
});

test.each([
  ['/session/x', {}, true],
  ['/wobba/x', {}, true],
  ['/', { session: 'x' }, true],
  ['', { wobba: 'x' }, true],
  ['/', { session: '' }, false],
  ['/settings/account', { session: 'x' }, false],
])('after a switch, the page %s with %j closes: %s', (path, params, isLeft) => {
  expect(machineSwitchHomeHref(path, params)).toEqual(
    isLeft ? { pathname: '/', params: { session: '' } } : null,
  );
});

// Only the list's own path comes back, so '/agent/x' gives '/agent'.
test.each([
  ['/skills', { machineId: 'a', pluginDetail: 'x' }, '/skills'],
  ['/agent/x', { machineId: 'a' }, '/agent'],
  ['/inbox', { machineId: 'a', connector: 'x' }, '/inbox'],
  ['/settings/scheduled-tasks', { machineId: 'a' }, '/settings/scheduled-tasks'],
  ['/skills', {}, null],
  ['/remote/a', { machineId: 'a' }, null],
])('at %s with %j, a switch opens %s again', (path, params, list) => {
  expect(listOfNamedMachine(path, params)).toBe(list);
});
