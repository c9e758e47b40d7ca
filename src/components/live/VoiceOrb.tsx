/**
 * An orb that pulses while a call lasts, and grows with the speaker's voice. Level changes are animated without a
 * render.
 */
import { useEffect, useState } from 'react';
import { Animated, Easing, Platform, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { GradientFill } from '@/components/ui/GradientFill';
import { Icon } from '@/components/ui/icons/Icon';
import { useReduceMotion } from '@/hooks/useReduceMotion';
import type { CallPhase } from '@/live/callEngine';

const ORB_SIZE = 84;
const GLOW_SIZE = 140;
const BREATH_MS = 2600;
const LEVEL_MS = 90;
const PHASE_MS = 200;
/** The voice's colours are the same in every theme. */
const CALM = ['#4A86E8', '#5B5BD6', '#8E4EC6'];
const BRIGHT = ['#74B2FF', '#7C7CFF', '#BF7AF0'];

const useNativeDriver = Platform.OS !== 'web';

export function VoiceOrb({ phase, level, isMuted }: { phase: CallPhase; level: number; isMuted: boolean }) {
  const [motion] = useState(createMotion);
  const isStill = useReduceMotion();
  const { colors } = useUnistyles().theme;
  const isSpeaking = phase === 'speaking';

  useEffect(() => {
    if (isStill) return;
    const way = (toValue: number) =>
      Animated.timing(motion.breath, {
        toValue,
        duration: BREATH_MS,
        easing: Easing.inOut(Easing.sin),
        useNativeDriver,
      });
    const breathing = Animated.loop(Animated.sequence([way(1), way(0)]));
    breathing.start();
    return () => breathing.stop();
  }, [motion, isStill]);

  useEffect(() => {
    const toValue = Math.min(1, Math.max(0, level));
    const easing = Easing.out(Easing.quad);
    Animated.timing(motion.level, { toValue, duration: LEVEL_MS, easing, useNativeDriver }).start();
  }, [motion, level]);

  useEffect(() => {
    const toValue = isSpeaking ? 1 : 0;
    Animated.timing(motion.speaking, { toValue, duration: PHASE_MS, useNativeDriver }).start();
  }, [motion, isSpeaking]);

  const transform = [{ scale: motion.scale }];
  return (
    <View aria-hidden style={styles.place}>
      <Animated.View
        style={[styles.glow, { transform, opacity: phase === 'connecting' ? 0.14 : motion.glow }]}
      />
      <Animated.View style={[styles.orb, { transform, opacity: isMuted ? 0.4 : 1 }]}>
        <GradientFill colors={CALM} angle={135} />
        <Animated.View style={[styles.fill, { opacity: motion.speaking }]}>
          <GradientFill colors={BRIGHT} angle={135} />
        </Animated.View>
      </Animated.View>
      {isMuted && <Icon name="mic-off" size={28} color={colors.text} />}
    </View>
  );
}

function createMotion() {
  const breath = new Animated.Value(0);
  const level = new Animated.Value(0);
  /** Animated between 0 and 1, so that the orb doesn't jump when the phase changes. */
  const speaking = new Animated.Value(0);
  const between = (quiet: number, loud: number) =>
    speaking.interpolate({ inputRange: [0, 1], outputRange: [quiet, loud] });
  return {
    breath,
    level,
    speaking,
    scale: Animated.add(
      between(0.86, 1),
      Animated.add(Animated.multiply(breath, 0.05), Animated.multiply(between(0.16, 0.22), level)),
    ),
    glow: Animated.add(0.16, Animated.add(Animated.multiply(breath, 0.08), Animated.multiply(level, 0.16))),
  };
}

const styles = StyleSheet.create({
  // Leaves room for the largest glow. In a low window it may shrink.
  place: {
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
    width: 180,
    height: 180,
    minHeight: ORB_SIZE,
  },
  glow: {
    position: 'absolute',
    width: GLOW_SIZE,
    height: GLOW_SIZE,
    borderRadius: GLOW_SIZE / 2,
    backgroundColor: CALM[1],
  },
  orb: {
    position: 'absolute',
    width: ORB_SIZE,
    height: ORB_SIZE,
    borderRadius: ORB_SIZE / 2,
    overflow: 'hidden',
  },
  fill: { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 },
});
