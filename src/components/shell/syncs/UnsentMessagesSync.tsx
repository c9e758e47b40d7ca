/** Sends what waited when the app was closed or reloaded, also in conversations that nobody opens. */
import { useEffect } from 'react';
import { composerOf } from '@/components/drafts/composerStore';
import { onAnyMachineReturn } from '@/sync/machines/machineReturns';
import { resumeMessages } from '@/sync/outbox/resumeMessages';
import { useStorage } from '@/sync/store/storage';

export function UnsentMessagesSync() {
  const sessionCount = useStorage((state) => state.sessions.size);
  useEffect(() => {
    if (sessionCount === 0) return;
    const resume = () =>
      void resumeMessages((sessionId, message) => void composerOf(sessionId).resume(message));
    resume();
    // Another window may have closed meanwhile.
    return onAnyMachineReturn(resume);
  }, [sessionCount]);
  return null;
}
