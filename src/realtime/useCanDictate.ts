import { useSyncExternalStore } from 'react';
import { getVoiceSession, subscribeVoiceSession } from './RealtimeSession';

const canDictate = () => getVoiceSession() !== null;

/** Whether a recorder is registered, which happens a moment after the start. */
export const useCanDictate = (): boolean =>
  useSyncExternalStore(subscribeVoiceSession, canDictate, canDictate);
