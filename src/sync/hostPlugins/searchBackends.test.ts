/*
 * Checks the search settings against a test machine that answers in place of the socket. The spy
 * passes each call on to it and records what was sent, so a test can look at both the messages and
 * their effect.
 */
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { startTestMachine, type TestMachine } from '../../../local-platform/machine/testMachine';
import { apiSocket } from '../apiSocket';
import { listSearchBackends, saveSearchKey, setSearchBackend } from './searchBackends';

const road = vi.spyOn(apiSocket, 'machineRPC');
let local: TestMachine;
beforeAll(async () => {
  local = await startTestMachine();
});
afterAll(() => local.end());
beforeEach(() => {
  // The reset also removes the fixed answer that a test may have set, so the forwarding has to be
  // installed again each time.
  road
    .mockReset()
    .mockImplementation((_machineId, method, params) =>
      local.machine.call({ scope: local.machine.id, method, params }),
    );
});

test('a key reaches the machine sealed, and changes no choice', async () => {
  await saveSearchKey('m', 'thicket', ' thorn ');
  expect(JSON.stringify(road.mock.calls)).not.toContain('thorn');
  expect(road).toHaveBeenLastCalledWith(
    'm',
    'set-search-provider-key',
    {
      provider: 'thicket',
      reference: expect.stringMatching(/^secret:/),
    },
    undefined,
  );
  const { selected, effective } = await listSearchBackends('m');
  expect({ selected, effective }).toEqual({ selected: 'auto', effective: 'thicket' });
});

test('what is missing or refused fails in words', async () => {
  await expect(saveSearchKey('m', 'thicket', '  ')).rejects.toThrow('Enter a key first.');
  // A blank key is turned down before anything is stored or sent.
  expect(road).not.toHaveBeenCalled();
  road.mockResolvedValue({});
  await expect(setSearchBackend('m', 'auto')).rejects.toThrow('Could not change the search provider.');
  // The same empty answer fails a change but not the list, which falls back to the schema's
  // defaults.
  expect(await listSearchBackends('m')).toEqual({ providers: [], selected: 'auto' });
});
