import { useEffect } from 'react';
import { canRecordAudio } from '@/platform/audioCapture';
import { NlsSpeechToTextSession } from '@/realtime/NlsSpeechToTextSession';
import { getVoiceSession, registerSpeechToTextSession, stopSpeechToText } from '@/realtime/RealtimeSession';

/** Registers what records dictation, once for the whole run of the app. */
export function RealtimeVoiceSession() {
  useEffect(() => {
    if (canRecordAudio() && !getVoiceSession()) registerSpeechToTextSession(new NlsSpeechToTextSession());
    return () => {
      // The account's sign-in has ended, and with it the page on which the user could stop the recording.
      if (getVoiceSession()?.isActive()) void stopSpeechToText();
    };
  }, []);
  return null;
}
