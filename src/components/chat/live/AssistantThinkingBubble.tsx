/** Three pulsing dots: the agent works, and nothing of it has streamed yet. */
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { MotionView } from '../MotionView';
import type { Motion } from '../motion';
import { LiveBubble } from './LiveBubble';

const DOT_SIZE = 7;

const PULSES: readonly Motion[] = [0, 180, 360].map((delayMs) => ({
  from: { opacity: 0.28, scale: 0.88 },
  to: { opacity: 0.92, scale: 1 },
  durationMs: 720,
  delayMs,
  repeats: true,
}));

export function AssistantThinkingBubble() {
  return (
    <LiveBubble>
      <View accessible role="progressbar" aria-label="assistant thinking" style={styles.dots}>
        {PULSES.map((pulse) => (
          <MotionView key={pulse.delayMs} motion={pulse}>
            <View style={styles.dot} />
          </MotionView>
        ))}
      </View>
    </LiveBubble>
  );
}

const styles = StyleSheet.create((theme) => ({
  dots: { flexDirection: 'row', alignItems: 'center', gap: 6, minHeight: 22, paddingHorizontal: 4 },
  dot: {
    width: DOT_SIZE,
    height: DOT_SIZE,
    borderRadius: DOT_SIZE / 2,
    backgroundColor: theme.colors.textSecondary,
  },
}));
