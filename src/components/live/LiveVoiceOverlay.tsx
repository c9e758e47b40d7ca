/** The voices of a call as an orb that moves with them, and the call's controls. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { Text } from '@/components/ui/Text';
import type { CallPhase } from '@/live/callEngine';
import type { CallRoute } from '@/live/callRoutes';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { LiveControlButton } from './LiveControlButton';
import { VoiceOrb } from './VoiceOrb';

const ROUTES = {
  speaker: { icon: 'volume-high', label: 'i18nLive.speaker' },
  bluetooth: { icon: 'bluetooth', label: 'i18nLive.bluetooth' },
  earpiece: { icon: 'ear', label: 'i18nLive.earpiece' },
} as const;

type LiveVoiceOverlayProps = {
  phase: CallPhase;
  /** How loud the one who speaks is, from 0 to 1. */
  level?: number;
  /** Leave out this and `onToggleRoute` where there is nothing to choose. */
  route?: CallRoute | 'bluetooth';
  onToggleRoute?: () => void;
  onPickDevice?: () => void;
  micOn?: boolean;
  onToggleMic: () => void;
  onHangUp: () => void;
};

export function LiveVoiceOverlay({
  phase,
  level = 0,
  route,
  onToggleRoute,
  onPickDevice,
  micOn = true,
  onToggleMic,
  onHangUp,
}: LiveVoiceOverlayProps) {
  return (
    <View style={styles.overlay}>
      <VoiceOrb phase={phase} level={level} isMuted={!micOn} />
      <Text accessibilityLiveRegion="polite" style={styles.phase} testID="live-phase">
        {phase === 'connecting' ? t('i18nLive.connecting') : ''}
      </Text>
      <View style={styles.controls}>
        {route && onToggleRoute && (
          <LiveControlButton
            icon={ROUTES[route].icon}
            label={t(ROUTES[route].label)}
            active={route === 'speaker'}
            onPress={onToggleRoute}
            testID="live-speaker-toggle"
          />
        )}
        {onPickDevice && (
          <LiveControlButton
            icon="headset"
            label={t('i18nLive.audioDevices')}
            onPress={onPickDevice}
            testID="live-audio-device"
          />
        )}
        <LiveControlButton
          icon={micOn ? 'mic' : 'mic-off'}
          label={t(micOn ? 'i18nLive.microphone' : 'i18nLive.muted')}
          active={micOn}
          onPress={onToggleMic}
          testID="live-mic-toggle"
        />
        <LiveControlButton
          icon="call"
          label={t('i18nLive.hangup')}
          destructive
          onPress={onHangUp}
          testID="live-hang-up"
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  overlay: { flexShrink: 1, alignItems: 'center', gap: ui.space[4] },
  // Keeps its height, so that nothing moves when the call comes up.
  phase: {
    ...ui.type.bodySmall,
    minHeight: ui.type.bodySmall.lineHeight,
    color: theme.colors.textSecondary,
  },
  controls: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: ui.space[4] },
}));
