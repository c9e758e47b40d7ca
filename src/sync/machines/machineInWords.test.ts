/*
 * Follows two machine ids through the store's states, to check when a machine is named, reported
 * as missing or left unmentioned.
 */
import { expect, test } from 'vitest';
import { machineRow } from '../personas/personas.fixture';
import { storage } from '../store/storage';
import { machineInWords } from './machineInWords';

test('a machine is named where another could be meant, and a removed one is never passed over', () => {
  const { applyMachines } = storage.getState();
  const words = () => ['m', 'n'].map((id) => machineInWords(storage.getState(), id));
  expect(words()).toEqual(['', '']);

  applyMachines([machineRow('m'), machineRow('n')], true);
  storage.setState({ isDataReady: true });
  expect(words()).toEqual(['Computer: m', 'Computer: n']);

  // The new list replaces the old one: `m` is now alone and needs no name, while `n` is gone.
  applyMachines([machineRow('m')], true);
  expect(words()).toEqual(['', 'This machine was not found.']);
  storage.setState({ localMachineId: 'n' });
  expect(words()).toEqual(['', '']);
});
