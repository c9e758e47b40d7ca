/*
 * Shifts the list and the input up with the keyboard and gives the list an equal amount of extra
 * room. Keyboard events arrive in worklets, which pass the height to a shared value for the
 * animated method and to React state for the other two. The method then decides whether that room
 * is a padding around the list or a header inside it.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useKeyboardHandler, useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { KeyboardRoomProps } from './KeyboardRoom';

export type { KeyboardRoomProps, PaddingMethod } from './KeyboardRoom';

const FILL = { flex: 1, minHeight: 0 };

/** The whole screen moves up with the keyboard, and the padding keeps the top of the list reachable. */
export function KeyboardRoom({ method, list, children }: KeyboardRoomProps) {
  const [padding, setPadding] = useState(0);
  const animatedPadding = useSharedValue(0);
  const { height } = useReanimatedKeyboardAnimation();

  const isAnimated = method === 'animated';
  const noteHeight = (keyboard: { height: number }) => {
    'worklet';
    if (isAnimated) animatedPadding.set(keyboard.height);
    // A worklet runs outside the React Native thread, so it can't call a state setter directly and
    // has to schedule it.
    scheduleOnRN(setPadding, keyboard.height);
  };
  // The worklet captures `isAnimated`. Without the dependency, it would go on using the value from
  // before a change of method.
  useKeyboardHandler({ onStart: noteHeight, onEnd: noteHeight }, [isAnimated]);

  // This height runs from 0 to a negative number as the keyboard opens, so it moves the view up
  // without a change of sign. The event's height is positive and fits a padding.
  const shift = useAnimatedStyle(() => ({ transform: [{ translateY: height.get() }] }));
  const animated = useAnimatedStyle(() => ({ paddingTop: animatedPadding.get() }));
  return (
    <Animated.View style={[FILL, shift]}>
      {isAnimated ? (
        <Animated.View style={[FILL, animated]}>{list()}</Animated.View>
      ) : method === 'header-footer' ? (
        <View style={FILL}>{list(<View style={{ height: padding }} />)}</View>
      ) : (
        <View style={[FILL, { paddingTop: padding }]}>{list()}</View>
      )}
      {children}
    </Animated.View>
  );
}
