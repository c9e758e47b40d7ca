import { useEffect } from 'react';
import { canRecordAudio } from '@/platform/audioCapture';
import { NlsSpeechToTextSession } from '@/realtime/NlsSpeechToTextSession';
import { getVoiceSession, registerSpeechToTextSession } from '@/realtime/RealtimeSession';

/** Registers what records dictation, once for the whole run of the app. */
export function RealtimeVoiceSession() {
  useEffect(() => {
    if (canRecordAudio() && !getVoiceSession()) registerSpeechToTextSession(new NlsSpeechToTextSession());
  }, []);
  return null;
}
