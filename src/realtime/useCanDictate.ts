import { useSyncExternalStore } from 'react';
import { getVoiceSession, subscribeVoiceSession } from './RealtimeSession';

const canDictate = () => getVoiceSession() !== null;

/** Whether there is something to record with. It turns up a moment after the start. */
export const useCanDictate = (): boolean =>
  useSyncExternalStore(subscribeVoiceSession, canDictate, canDictate);
