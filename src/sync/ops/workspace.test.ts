import { expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { machineWorkspaceList } from './workspace';

test('a listing counts its entries where the machine did not', async () => {
  const machine = vi.spyOn(apiSocket, 'machineRPC');
  const entries = ['a', 'b', 'c'].map((name) => ({ name, path: `src/${name}`, type: 'directory' }));
  machine.mockResolvedValueOnce({ success: true, entries });
  expect(await machineWorkspaceList('m', 'src')).toEqual({ path: 'src', entries, hasMore: false, total: 3 });
  machine.mockResolvedValueOnce({ success: true, path: 'lib', hasMore: true, total: 900 });
  expect(await machineWorkspaceList('m', 'src')).toEqual({
    path: 'lib',
    entries: [],
    hasMore: true,
    total: 900,
  });
});
