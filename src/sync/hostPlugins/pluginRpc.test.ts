/*
 * Checks how answers to plugin calls become data or errors, with the socket's `machineRPC`
 * replaced by a spy. Each test queues one answer, makes one call and compares what comes out.
 */
import { expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { callPluginRpc, runPluginRpc } from './pluginRpc';

const machineRPC = vi.spyOn(apiSocket, 'machineRPC');

test.each([
  [{ success: true, data: 7 }, 7],
  [{ success: true, data: null }, 'Plugin RPC p/m returned empty data'],
  [[], 'Plugin RPC p/m returned invalid envelope'],
  [{ success: false }, 'Plugin RPC p/m failed'],
  [{ success: false, error: 'no' }, 'no'],
  [{ success: 'true', data: 7 }, 'Plugin RPC p/m missing success=true envelope'],
])('a call for data is answered %j', async (answer, outcome) => {
  machineRPC.mockResolvedValueOnce(answer);
  // A rejection is turned into its message, so that data and failures fit in one column of the
  // table.
  const data = callPluginRpc('machine', { pluginId: 'p', method: 'm' }).catch(({ message }) => message);
  expect(await data).toBe(outcome);
  // `params` was not given, and is sent as an empty object.
  expect(machineRPC).toHaveBeenLastCalledWith('machine', 'plugin-rpc', {
    pluginId: 'p',
    method: 'm',
    params: {},
  });
});

test('empty data can be enough', async () => {
  machineRPC.mockResolvedValueOnce({ success: true });
  const call = { pluginId: 'p', method: 'm' };
  expect(await callPluginRpc('machine', call, { allowEmptyData: true })).toBeUndefined();
});

test.each([
  [{}, undefined],
  [{ success: false, error: '' }, 'plugin rpc failed'],
  [{ success: false, error: 'no' }, 'no'],
])('a call for its effect is answered %j', async (answer, outcome) => {
  machineRPC.mockResolvedValueOnce(answer);
  // Here an answer without `success` is enough, while `callPluginRpc` insists on true. An empty
  // error gives way to the general message.
  expect(await runPluginRpc('machine', 'p', 'm', {}).catch(({ message }) => message)).toBe(outcome);
});
