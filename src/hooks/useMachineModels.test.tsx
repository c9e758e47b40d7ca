// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import '@/sync/ops/models';
import { machineSetLightModel } from '@/sync/ops/profiles';
import { drawHook } from '@/utils/drawHook.fixture';
import { useMachineModels, useMachineProfiles } from './useMachineModels';

const machine = vi.spyOn(apiSocket, 'machineRPC');
const names = { a: 'Swift', b: 'Calm' };
const listCalls = () => machine.mock.calls.filter(([, method]) => method === 'list-profiles').length;

test('all who show the models of a machine share its list, and see a change that one of them makes', async () => {
  machine.mockImplementation(async (machineId, method) => {
    if (method === 'list-profiles')
      return { profiles: [{ id: 'p', name: names[machineId === 'a' ? 'a' : 'b'] }] };
    names.a = 'Swifter';
    return { success: true };
  });
  const settings = drawHook(() => useMachineProfiles('a').data?.profiles.map(({ name }) => name));
  const of = (machineId: string) => () => useMachineModels(machineId).list.models.map(({ name }) => name);
  const picker = drawHook(of('a'));
  await act(() => vi.waitFor(() => expect([settings.now(), picker.now()]).toEqual([['Swift'], ['Swift']])));
  expect(listCalls()).toBe(1);

  await act(() => machineSetLightModel('a', 'p'));
  await act(() =>
    vi.waitFor(() => expect([settings.now(), picker.now()]).toEqual([['Swifter'], ['Swifter']])),
  );
  expect(listCalls()).toBe(2);

  picker.draw(of('b'));
  expect(picker.now()).toEqual([]);
  await act(() => vi.waitFor(() => expect(picker.now()).toEqual(['Calm'])));
});
