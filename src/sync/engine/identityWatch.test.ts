import { expect, test, vi } from 'vitest';
import { apiSocket } from '../apiSocket';
import { storage } from '../store/storage';
import { watchIdentity } from './identityWatch';
import { tokenOf } from './syncContext.fixture';

test('another account gets a connection of its own, and requests of the earlier one become void', () => {
  const transcriptIdentityChanged = vi.fn();
  watchIdentity({ transcriptIdentityChanged });
  apiSocket.initialize({ endpoint: 'http://127.0.0.1:9', token: tokenOf('ada') });
  const opened = apiSocket.socket;
  const assertSameAccount = apiSocket.captureIdentityGuard();
  const { profile, applyProfile, setRealtimeVoiceLevel } = storage.getState();

  applyProfile({ ...profile, firstName: 'Ada' });
  assertSameAccount();
  expect(apiSocket.socket).toBe(opened);

  applyProfile({ ...profile, id: 'ada' });
  expect(assertSameAccount).toThrow('Submission identity changed');
  expect(apiSocket.socket).not.toBe(opened);
  expect(apiSocket.socket).not.toBeNull();

  transcriptIdentityChanged.mockClear();
  setRealtimeVoiceLevel(0.5);
  expect(transcriptIdentityChanged).not.toHaveBeenCalled();
  apiSocket.disconnect();
});
