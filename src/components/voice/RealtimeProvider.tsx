/*
 * Mounts the lazily imported dictation session beside the app's children, only in builds with
 * voice and while the account has access; losing access unmounts it, which runs its cleanup.
 */
import type { ReactNode } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { afterFirstScreen } from '@/components/ui/onDemand';
import { buildVariant } from '@/config/buildVariant';

const RealtimeVoiceSession = afterFirstScreen(
  async () => (await import('./RealtimeVoiceSession')).RealtimeVoiceSession,
);

/** Makes dictation available once the user has signed in. */
export function RealtimeProvider({ children }: { children: ReactNode }) {
  const { hasAppAccess } = useAuth();
  return (
    <>
      {buildVariant.voice && hasAppAccess && <RealtimeVoiceSession />}
      {children}
    </>
  );
}
