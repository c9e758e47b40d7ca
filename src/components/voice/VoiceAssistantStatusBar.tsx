import type { StyleProp, ViewStyle } from 'react-native';
import { onDemand } from '@/components/ui/onDemand';
import { useRealtimeStatus } from '@/sync/store/settingsHooks';

export type VoiceAssistantStatusBarProps = {
  /** "full" is as wide as the screen, "sidebar" a compact row. */
  variant?: 'full' | 'sidebar';
  onChatCanvas?: boolean;
  /** Style of the compact row. */
  style?: StyleProp<ViewStyle>;
};

const DictationBar = onDemand(async () => (await import('./DictationBar')).DictationBar);

/** Shows in one line what dictation is doing. A press ends it, or tries again. Renders nothing without dictation. */
export function VoiceAssistantStatusBar(props: VoiceAssistantStatusBarProps) {
  return useRealtimeStatus() !== 'disconnected' && <DictationBar {...props} />;
}
