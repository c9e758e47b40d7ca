import type { ReactNode } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { onDemand } from '@/components/ui/onDemand';
import { buildVariant } from '@/config/buildVariant';

const RealtimeVoiceSession = onDemand(
  async () => (await import('./RealtimeVoiceSession')).RealtimeVoiceSession,
);

/** Gives the app its ears. Nobody dictates before signing in. */
export function RealtimeProvider({ children }: { children: ReactNode }) {
  const { hasAppAccess } = useAuth();
  return (
    <>
      {buildVariant.voice && hasAppAccess && <RealtimeVoiceSession />}
      {children}
    </>
  );
}
