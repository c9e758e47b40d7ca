import type { StyleProp, ViewStyle } from 'react-native';
import { onDemand } from '@/components/ui/onDemand';
import { useRealtimeStatus } from '@/sync/store/settingsHooks';

export type VoiceAssistantStatusBarProps = {
  /** "full" is as wide as the screen, "sidebar" a compact row. */
  variant?: 'full' | 'sidebar';
  onChatCanvas?: boolean;
  /** Of the compact row. */
  style?: StyleProp<ViewStyle>;
};

const DictationBar = onDemand(async () => (await import('./DictationBar')).DictationBar);

/** Tells in one line what dictation is doing, and ends it or tries again when pressed. Without dictation it is not there. */
export function VoiceAssistantStatusBar(props: VoiceAssistantStatusBarProps) {
  return useRealtimeStatus() !== 'disconnected' && <DictationBar {...props} />;
}
