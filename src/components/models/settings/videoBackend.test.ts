import { expect, test, vi } from 'vitest';
import { apiSocket } from '@/sync/apiSocket';
import { afterSave, newVideoBackend, saveVideoBackend } from './videoBackend';

test("only a saved form adds another video backend, and an invalid duration uses the machine's default", async () => {
  const ask = vi.spyOn(apiSocket, 'machineRPC').mockResolvedValue({ success: true });
  const draft = { ...newVideoBackend(), credential: 'secret://vault/video', model: 'wan' };
  await saveVideoBackend('m', draft);
  await saveVideoBackend('m', { ...draft, duration: 'long' });
  await saveVideoBackend('m', afterSave(draft));
  const [first, second, third] = ask.mock.calls.map(([, , backend]) => backend);
  expect(first).toMatchObject({
    id: draft.id,
    name: 'wan',
    credentialRef: draft.credential,
    defaultSpec: { durationSeconds: 0 },
  });
  expect(second).toMatchObject({
    id: draft.id,
    defaultSpec: { durationSeconds: null },
    capability: 'videoGeneration',
  });
  expect(third).toEqual({ ...first, id: expect.not.stringMatching(draft.id) });
  expect(afterSave({ ...draft, credential: 'typed key' }).credential).toBe('');
});
