import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import type { AboveKeyboardProps } from './AboveKeyboard';
import { animatedComposerPadding } from './composerKeyboardPadding';

const FILL = { flex: 1, minHeight: 0 };

/** The padding follows the keyboard on the UI thread, without a render. */
export function AboveKeyboard({ safeBottom, reservedBelow, children }: AboveKeyboardProps) {
  const { height } = useReanimatedKeyboardAnimation();
  const padding = useAnimatedStyle(() => ({
    paddingBottom: animatedComposerPadding(height.get(), safeBottom, reservedBelow),
  }));
  return (
    <Animated.View testID="above-keyboard" style={[FILL, padding]}>
      {children}
    </Animated.View>
  );
}
