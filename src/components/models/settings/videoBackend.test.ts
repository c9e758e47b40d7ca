import { expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { EMPTY_VIDEO_BACKEND, saveVideoBackend } from './videoBackend';

test("each save adds a video backend, and an invalid duration uses the machine's default", async () => {
  const ask = vi.spyOn(apiSocket, 'machineRPC').mockResolvedValue({ success: true });
  const credential = 'secret://vault/video';
  await saveVideoBackend('m', { ...EMPTY_VIDEO_BACKEND, credential, model: 'wan' });
  await saveVideoBackend('m', { ...EMPTY_VIDEO_BACKEND, credential, duration: 'long' });
  const [first, second] = ask.mock.calls.map(([, , backend]) => backend);
  expect(first).toMatchObject({
    name: 'wan',
    credentialRef: credential,
    defaultSpec: { durationSeconds: 0 },
  });
  expect(second).toMatchObject({ defaultSpec: { durationSeconds: null }, capability: 'videoGeneration' });
  expect(first).not.toHaveProperty('id', Object(second).id);
});
