import { beforeEach, expect, test, vi } from 'vitest';
import { RpcError } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { Encryption } from '../engine/codec';
import { machineDelete, machineUpdateMetadata } from './machineRecord';

const send = vi.spyOn(apiSocket, 'emitWithAck');
const request = vi.spyOn(apiSocket, 'request');

const metadata = {
  host: 'desk',
  platform: 'linux',
  pelluCliVersion: '1',
  pelluHomeDir: '/h',
  homeDir: '/home/ada',
};
const conflict = (version: number, current: unknown) => ({
  result: 'version-mismatch',
  version,
  metadata: JSON.stringify(current),
});
const write = (expectedVersion: number, record: unknown) => [
  'machine-update-metadata',
  { machineId: 'm', metadata: JSON.stringify(record), expectedVersion },
];

beforeEach(() => {
  send.mockReset();
});

test('a rename keeps the fields that only newer machines know', async () => {
  const text = JSON.stringify({ ...metadata, later: { field: 1 } });
  const read = await new Encryption().getMachineEncryption('m').decryptMetadata(1, text);
  send.mockResolvedValueOnce({ result: 'success', version: 2, metadata: '{}' });
  await machineUpdateMetadata('m', { ...(read ?? metadata), displayName: 'Desk' }, 1);
  const [, written] = send.mock.lastCall ?? [];
  expect(written).toMatchObject({ metadata: expect.stringContaining('"later":{"field":1}') });
});

test('after a version conflict only the name is changed in what the other writer stored', async () => {
  const newer = { ...metadata, pelluCliVersion: '2', displayName: 'theirs', later: { field: 1 } };
  const done = { result: 'success', version: 9, metadata: '{}' };
  send.mockResolvedValueOnce(conflict(8, newer)).mockResolvedValueOnce(done);
  expect(await machineUpdateMetadata('m', { ...metadata, displayName: 'Desk' }, 3)).toEqual({
    version: 9,
    metadata: '{}',
  });
  expect(send.mock.calls).toEqual([
    write(3, { ...metadata, displayName: 'Desk' }),
    write(8, { ...newer, displayName: 'Desk' }),
  ]);

  send.mockClear().mockResolvedValueOnce(conflict(8, newer)).mockResolvedValueOnce(done);
  await machineUpdateMetadata('m', metadata, 3);
  expect(send.mock.lastCall).toEqual(write(8, { ...newer, displayName: undefined }));
});

test('a new name is sent again when the connection breaks off', async () => {
  vi.spyOn(apiSocket, 'waitForSocketConnected').mockResolvedValue();
  send
    .mockRejectedValueOnce(new RpcError('disconnected', 'socket has been disconnected'))
    .mockResolvedValueOnce(conflict(4, { ...metadata, displayName: 'Desk' }))
    .mockResolvedValueOnce({ result: 'success', version: 5, metadata: '{}' });
  expect(await machineUpdateMetadata('m', { ...metadata, displayName: 'Desk' }, 3)).toMatchObject({
    version: 5,
  });
});

test.each([
  ['three conflicts', conflict(8, metadata), 3, 'Failed to update after 3 retries due to version conflicts'],
  ['a current record that cannot be read', conflict(8, null), 1, "the current one can't be read"],
  ['a refusal', { result: 'error', message: 'Not yours' }, 1, 'Not yours'],
  ['an answer without words', undefined, 1, 'Failed to update machine metadata'],
])('a machine keeps its name after %s', async (_, answer, sends, text) => {
  send.mockResolvedValue(answer);
  await expect(machineUpdateMetadata('m', metadata, 3)).rejects.toThrow(text);
  expect(send).toHaveBeenCalledTimes(sends);
});

test('deleting a machine reports success or the reason for its failure', async () => {
  request
    .mockResolvedValueOnce(new Response(''))
    .mockResolvedValueOnce(new Response('', { status: 403 }))
    .mockRejectedValueOnce(new Error('Server unavailable'));
  expect(await machineDelete('a/b')).toEqual({ success: true });
  expect(request).toHaveBeenCalledWith('/v1/machines/a%2Fb', { method: 'DELETE' });
  expect(await machineDelete('m')).toEqual({ success: false, message: 'Failed to delete machine' });
  expect(await machineDelete('m')).toEqual({ success: false, message: 'Server unavailable' });
});
