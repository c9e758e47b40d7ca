import { useSyncExternalStore } from 'react';
import type { IncomingCall } from './incomingCall';
import { getIncoming, subscribeIncoming } from './incomingCalls';

const getRinging = () => getIncoming().ringing;

/** The call that rings now. */
export function useIncomingCall(): IncomingCall | null {
  return useSyncExternalStore(subscribeIncoming, getRinging, getRinging);
}
