/** The microphone of the compact chat with a persona, which shows the state of dictation. */
import { View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import {
  useRealtimeMode,
  useRealtimeSessionId,
  useRealtimeStatus,
  useRealtimeVoiceLevel,
} from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { useFinishingCancelUnlock } from './useFinishingCancelUnlock';
import { WOBBA_VOICE_LABEL, type WobbaVoicePhase, wobbaVoicePhase } from './wobbaComposer';

const SIZE = ui.control.compact;
const SLOP = 8;
const RING_WIDTH = 2;
/** How much the ring grows at the loudest voice. */
const RING_GROWTH = 0.45;
const RING_SPACE = SIZE * (1 + RING_GROWTH);
/** This width just reaches the edge of the composer. */
const CAPTION_WIDTH = 48;
/** The button moves up by this to make room for the caption. */
const LIFT = 4;

export function WobbaVoiceButton({ sessionId, onPress }: { sessionId?: string; onPress: () => void }) {
  const { colors } = useUnistyles().theme;
  const boundTo = useRealtimeSessionId();
  const status = useRealtimeStatus();
  const mode = useRealtimeMode();
  const phase = wobbaVoicePhase({ mine: !!sessionId && boundTo === sessionId, status, mode });
  const isFinishing = phase === 'finishing';
  const canCancel = useFinishingCancelUnlock(isFinishing);
  const isBusy = phase === 'connecting' || isFinishing;
  const caption = captionOf(phase);

  return (
    <PlainPressable
      accessibilityLabel={WOBBA_VOICE_LABEL[phase]}
      aria-busy={isBusy || undefined}
      aria-selected={phase === 'recording'}
      // `disabled` would dim the spinner, although the button is busy and not unavailable.
      onPress={() => {
        if (isBusy && !canCancel) return;
        hapticsLight();
        onPress();
      }}
      aria-disabled={isBusy && !canCancel}
      hitSlop={SLOP}
      pressedStyle={styles.pressed}
      style={styles.button}
      testID="wobba-voice-button"
    >
      {phase === 'recording' && <LevelRing color={colors.warningCritical} />}
      <View
        style={[
          styles.disc,
          caption && styles.lifted,
          phase === 'recording' && styles.recording,
          isBusy && styles.busy,
        ]}
      >
        {isBusy ? (
          <ActivityIndicator size="small" />
        ) : phase === 'recording' ? (
          <Icon name="stop" size={14} color={colors.status.onError} />
        ) : phase === 'error' ? (
          <Icon name="alert-circle-outline" size={20} color={colors.warningCritical} />
        ) : (
          <Icon name="mic-outline" size={20} color={colors.textSecondary} />
        )}
      </View>
      {caption && (
        <View style={styles.captionPlace}>
          <Text numberOfLines={1} style={[styles.caption, phase === 'error' && styles.failed]}>
            {caption}
          </Text>
        </View>
      )}
    </PlainPressable>
  );
}

/** A component of its own, since it renders many times a second while it follows the voice. */
function LevelRing({ color }: { color: string }) {
  const level = useRealtimeVoiceLevel();
  const scale = 1 + RING_GROWTH * level;
  return (
    <View aria-hidden style={styles.ring}>
      <Svg width={RING_SPACE} height={RING_SPACE}>
        <Circle
          cx="50%"
          cy="50%"
          r={((SIZE - RING_WIDTH) / 2) * scale}
          fill="none"
          stroke={color}
          strokeWidth={RING_WIDTH * scale}
          opacity={0.35 + 0.4 * level}
        />
      </Svg>
    </View>
  );
}

function captionOf(phase: WobbaVoicePhase): string | null {
  switch (phase) {
    case 'connecting':
      return t('i18nWobba.connecting');
    case 'finishing':
      return t('i18nWobba.transcribing');
    case 'error':
      return t('i18nWobba.retry');
    case 'idle':
    case 'recording':
      return null;
  }
}

const styles = StyleSheet.create((theme) => ({
  button: { ...hitArea(SLOP), width: SIZE, height: SIZE, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.76 },
  disc: {
    width: SIZE,
    height: SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  recording: { backgroundColor: theme.colors.warningCritical },
  busy: { backgroundColor: theme.colors.surfacePressed },
  ring: {
    position: 'absolute',
    top: (SIZE - RING_SPACE) / 2,
    left: (SIZE - RING_SPACE) / 2,
    pointerEvents: 'none',
  },
  // The caption uses the margin below the button, since the composer has no line to spare.
  captionPlace: {
    position: 'absolute',
    top: SIZE - LIFT,
    left: (SIZE - CAPTION_WIDTH) / 2,
    width: CAPTION_WIDTH,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  lifted: { transform: [{ translateY: -LIFT }] },
  caption: { fontSize: 9, lineHeight: 11, color: theme.colors.textSecondary },
  failed: { color: theme.colors.ink.warningCritical },
}));
