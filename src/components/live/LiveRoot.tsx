/** Calls, wherever the user is in the app. */
import { useEffect } from 'react';
import { useAuth } from '@/auth/AuthContext';
import { onDemand } from '@/components/ui/onDemand';
import { hangup } from '@/live/activeCall';
import { useActiveCallValue } from '@/live/useActiveCall';
import { useIncomingCall } from '@/live/useIncomingCall';
import { IncomingCallSync } from './IncomingCallSync';
import { PressShield } from './PressShield';

const LiveCallScreen = onDemand(async () => (await import('./LiveCallScreen')).LiveCallScreen);
const IncomingCallScreen = onDemand(async () => (await import('./IncomingCallScreen')).IncomingCallScreen);

export function LiveRoot() {
  const { hasAppAccess } = useAuth();
  // Whoever sees the sign-in page must neither hear the account's agents nor speak to them.
  useEffect(() => {
    if (!hasAppAccess) void hangup();
  }, [hasAppAccess]);
  const isInCall = useActiveCallValue((call) => call !== null);
  const isOpen = useActiveCallValue((call) => call?.minimized === false);
  const isRinging = useIncomingCall() !== null && hasAppAccess;
  return (
    <>
      <IncomingCallSync />
      {isInCall && <LiveCallScreen />}
      {isRinging && <IncomingCallScreen />}
      <PressShield callScreen={isRinging ? 'ringing' : isOpen ? 'running' : null} />
    </>
  );
}
