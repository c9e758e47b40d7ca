/** Sends what waited when the app was closed or reloaded, also in conversations that nobody opens. */
import { useEffect } from 'react';
import { resumeUnsentMessages } from '@/components/drafts/composerStore';
import { onAnyMachineReturn } from '@/sync/machines/machineReturns';
import { useStorage } from '@/sync/store/storage';

/** Nothing tells a window that another one has closed, which may have left messages. */
const LOOK_EVERY_MS = 20_000;

export function UnsentMessagesSync() {
  const sessionCount = useStorage((state) => state.sessions.size);
  useEffect(() => {
    if (sessionCount === 0) return;
    resumeUnsentMessages();
    const timer = setInterval(resumeUnsentMessages, LOOK_EVERY_MS);
    const stopListening = onAnyMachineReturn(resumeUnsentMessages);
    return () => {
      clearInterval(timer);
      stopListening();
    };
  }, [sessionCount]);
  return null;
}
