/** Replaces the composer's text while the user dictates. Shows the time and the level, and a button to stop. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import Svg, { Line } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { hitArea } from '@/components/ui/hitArea';
import { Icon } from '@/components/ui/icons/Icon';
import { PlainPressable } from '@/components/ui/PlainPressable';
import { StatusDot } from '@/components/ui/StatusDot';
import { Text } from '@/components/ui/Text';
import { hapticsLight } from '@/platform/haptics';
import { useRealtimeMode, useRealtimeStatus, useRealtimeVoiceLevel } from '@/sync/store/settingsHooks';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { semiBoldText } from '@/theme/typography';
import { isTranscribing, recordedTime, WAVEFORM_BARS, waveformBar } from './voiceDisplay';

/**
 * Four ticks a second keep the shown second at most about a quarter of a second late.
 */
const TICK_MS = 250;
const BUTTON_SIZE = 36;
/**
 * Used for `hitSlop` and for `hitArea` in the button's style, which have to agree.
 */
const BUTTON_SLOP = 8;
/**
 * Leaves room for the tallest bar, which is 38 high at level 1.
 */
const WAVEFORM_HEIGHT = 54;
const BAR_WIDTH = 3;

/**
 * Only displays the store's state. It doesn't end the recording itself: the button gives haptic
 * feedback and calls `onStop`, and the look changes when the status in the store does.
 */
export function VoiceRecordingOverlay({ onStop }: { onStop?: () => void }) {
  const { colors } = useUnistyles().theme;
  const status = useRealtimeStatus();
  const transcribes = isTranscribing({ status, mode: useRealtimeMode() });
  // The button works in this state alone, so a take can't be stopped twice. Transcribing puts a
  // spinner in its place; in the other states the stop icon stays, but muted.
  const isRecording = status === 'connected';
  const stop = () => {
    hapticsLight();
    onStop?.();
  };

  return (
    <View style={styles.overlay} testID="voice-overlay">
      <View style={styles.words}>
        <View style={styles.titleRow}>
          <StatusDot size={8} color={transcribes ? colors.status.connecting : colors.warningCritical} />
          <Text accessibilityLiveRegion="polite" style={styles.title}>
            {t(transcribes ? 'i18nOther.transcribing' : 'i18nOther.recording')}
          </Text>
        </View>
        <RecordedTime isRecording={isRecording} />
      </View>
      <Waveform color={transcribes ? colors.status.connecting : colors.accent.base} />
      <PlainPressable
        accessibilityLabel={t('i18nWobba.stopDictation')}
        aria-busy={transcribes || undefined}
        disabled={!isRecording}
        hitSlop={BUTTON_SLOP}
        onPress={stop}
        pressedStyle={styles.pressed}
        style={[styles.button, isRecording ? styles.stop : styles.idle]}
        testID="voice-overlay-stop"
      >
        {transcribes ? (
          <ActivityIndicator size="small" />
        ) : (
          <Icon
            name="stop"
            size={16}
            color={isRecording ? colors.button.primary.tint : colors.textSecondary}
          />
        )}
      </PlainPressable>
    </View>
  );
}

/** Counts from the moment it first shows, and stands still once the recording has ended. */
function RecordedTime({ isRecording }: { isRecording: boolean }) {
  // `Date.now` is passed and not called, so React runs it once, on the first render, and later
  // renders keep that start time.
  const [shownAt] = useState(Date.now);
  const [duration, setDuration] = useState(() => recordedTime(0));
  // When `isRecording` turns false, the cleanup clears the timer and the last text stays. The
  // start is the moment of mounting, so if the recording begins two seconds later, the first tick
  // already shows 0:02.
  useEffect(() => {
    if (!isRecording) return;
    // The time is measured against the clock and not added up per tick, so late or skipped ticks
    // cause no drift. As the state is a string, the ticks within one second set an equal value and
    // change nothing on screen.
    const tick = () => setDuration(recordedTime(Date.now() - shownAt));
    // Without this call, the right time would first show after a whole interval.
    tick();
    const timer = setInterval(tick, TICK_MS);
    return () => clearInterval(timer);
  }, [isRecording, shownAt]);
  return <Text style={styles.time}>{t('i18nOther.recorded', { duration })}</Text>;
}

/**
 * A component of its own, because the level changes many times a second. It draws SVG shapes: in a browser each new
 * size of a view would add a rule to the page's style sheet.
 */
function Waveform({ color }: { color: string }) {
  // Subscribing here and not in the overlay limits the frequent renders to the bars.
  const level = useRealtimeVoiceLevel();
  return (
    <View aria-hidden style={styles.waveform}>
      <View style={styles.bars}>
        <Svg width="100%" height={WAVEFORM_HEIGHT}>
          {Array.from({ length: WAVEFORM_BARS }, (_, index) => {
            // For index 0 at level 0 the height is 6, so `reach` is 1.5 and the line runs from
            // 25.5 to 28.5. A cap of 1.5 at either end brings it back to 6. Heights start at 5,
            // above the bar's width of 3, so `reach` stays positive.
            const { height, opacity } = waveformBar(index, level);
            // The half step puts each bar in the middle of its slot: the first at about 0.9%, the
            // last at about 99.1%. At 0% and 100% half of their width would be cut off.
            const x = `${((index + 0.5) / WAVEFORM_BARS) * 100}%`;
            // The round caps add to the length of the line.
            const reach = (height - BAR_WIDTH) / 2;
            return (
              <Line
                key={index}
                x1={x}
                x2={x}
                y1={WAVEFORM_HEIGHT / 2 - reach}
                y2={WAVEFORM_HEIGHT / 2 + reach}
                stroke={color}
                strokeWidth={BAR_WIDTH}
                strokeLinecap="round"
                opacity={opacity}
              />
            );
          })}
        </Svg>
      </View>
    </View>
  );
}

/**
 * The bars need at least 56 * (3 + 2) = 280. In a narrower space they keep that width, as they may
 * not shrink, and centring with hidden overflow cuts the same amount from both ends.
 */
const styles = StyleSheet.create((theme) => ({
  overlay: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: ui.space[3],
    minHeight: 92,
    paddingHorizontal: ui.space[4],
    paddingVertical: ui.space[3],
  },
  words: { minWidth: 132, gap: ui.space[1] },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: ui.space[2] },
  title: { ...ui.type.label, ...semiBoldText(), color: theme.colors.text },
  time: { ...ui.type.caption, color: theme.colors.textSecondary, fontVariant: ['tabular-nums'] },
  waveform: {
    flex: 1,
    minWidth: 0,
    height: WAVEFORM_HEIGHT,
    alignItems: 'center',
    overflow: 'hidden',
    pointerEvents: 'none',
  },
  // On a phone the outer bars are cut off, rather than all of them squeezed together.
  bars: { width: '100%', minWidth: WAVEFORM_BARS * (BAR_WIDTH + 2), flexShrink: 0 },
  button: {
    ...hitArea(BUTTON_SLOP),
    width: BUTTON_SIZE,
    height: BUTTON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: ui.radius.pill,
  },
  stop: { backgroundColor: theme.colors.warningCritical },
  idle: { backgroundColor: theme.colors.surfacePressed, opacity: 0.85 },
  pressed: { opacity: 0.72 },
}));
