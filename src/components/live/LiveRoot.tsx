/** Calls, wherever the user is in the app. */
import { onDemand } from '@/components/ui/onDemand';
import { useActiveCallValue } from '@/live/useActiveCall';
import { useIncomingCall } from '@/live/useIncomingCall';
import { IncomingCallSync } from './IncomingCallSync';
import { PressShield } from './PressShield';

const LiveCallScreen = onDemand(async () => (await import('./LiveCallScreen')).LiveCallScreen);
const IncomingCallScreen = onDemand(async () => (await import('./IncomingCallScreen')).IncomingCallScreen);

export function LiveRoot() {
  const isInCall = useActiveCallValue((call) => call !== null);
  const isOpen = useActiveCallValue((call) => call?.minimized === false);
  const isRinging = useIncomingCall() !== null;
  return (
    <>
      <IncomingCallSync />
      {isInCall && <LiveCallScreen />}
      {isRinging && <IncomingCallScreen />}
      <PressShield callScreen={isRinging ? 'ringing' : isOpen ? 'running' : null} />
    </>
  );
}
