/** The texts and shapes that show the state of a dictation. */
import type { StorageState } from '@/sync/store/types';
import type { TextKey } from '@/text';
import type { Theme } from '@/theme/themeTypes';

export type VoiceState = { status: StorageState['realtimeStatus']; mode: StorageState['realtimeMode'] };

export const WAVEFORM_BARS = 56;

/** Whether the take has ended and is being transcribed. */
export function isTranscribing({ status, mode }: VoiceState): boolean {
  return status === 'connecting' && mode === 'speaking';
}

export function recordedTime(elapsedMs: number): string {
  const seconds = Math.max(0, Math.floor(elapsedMs / 1000));
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

/** The bars are low at both ends and highest in the middle; the louder, the higher. */
export function waveformBar(index: number, level: number): { height: number; opacity: number } {
  const envelope = 0.35 + Math.sin((index / (WAVEFORM_BARS - 1)) * Math.PI) * 0.65;
  const wobble = Math.sin(index * 1.7 + level * 7) * 0.25;
  return {
    height: 5 + Math.round((level * 38 + 4) * envelope * (0.55 + wobble)),
    opacity: 0.32 + envelope * 0.55,
  };
}

type BarPresentation = { dot: keyof Theme['colors']['status']; isPulsing: boolean; text: TextKey };

export function voiceBarPresentation(state: VoiceState): BarPresentation {
  switch (state.status) {
    case 'connecting':
      return {
        dot: 'connecting',
        isPulsing: true,
        text: isTranscribing(state) ? 'i18nLive.transcribing' : 'i18nLive.connectingStatus',
      };
    case 'connected':
      return { dot: 'connected', isPulsing: false, text: 'i18nLive.recording' };
    case 'error':
      return { dot: 'error', isPulsing: false, text: 'i18nLive.connectionError' };
    case 'disconnected':
      return { dot: 'default', isPulsing: false, text: 'i18nLive.speechToText' };
  }
}
