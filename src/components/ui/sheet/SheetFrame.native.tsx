import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withSpring, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { GestureRoot } from '../GestureRoot';
import { SheetBackdrop } from './SheetBackdrop';
import type { SheetFrameProps } from './SheetFrame';
import {
  backdropOpacity,
  SHEET_DISMISS,
  type SheetAxis,
  SPRING,
  sheetDragAxis,
  sheetDragOffset,
  sheetReleaseDecision,
} from './sheetRules';
import { AppSheetScrollContext } from './sheetScroll';
import { sheetStyles } from './sheetStyles';

const LEAVING_MS = 180;
/** If the owner keeps the sheet open, it moves back after this delay. */
const BACK_AFTER_MS = 250;

export type { SheetFrameProps };

export function SheetFrame({
  visible,
  isBottom,
  testID,
  dismissRight,
  onClose,
  onBackdropPress,
  maxWidth,
  children,
}: SheetFrameProps) {
  const offset = useSharedValue({ x: 0, y: 0 });
  const size = useSharedValue({ width: 0, height: 0 });
  const scrollTop = useSharedValue(0);
  const axis = useSharedValue<SheetAxis | null>(null);
  const start = useSharedValue({ x: 0, y: 0 });
  /** Number of drags that requested to close the sheet. */
  const [closeRequests, setCloseRequests] = useState(0);

  // A sheet that was dragged away starts at its resting position the next time.
  useEffect(() => {
    if (visible) offset.set({ x: 0, y: 0 });
  }, [visible, offset]);

  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (closeRequests > 0) close();
  }, [closeRequests]);

  useEffect(() => {
    if (closeRequests === 0 || !visible) return;
    const timer = setTimeout(() => offset.set(withSpring({ x: 0, y: 0 }, SPRING)), BACK_AFTER_MS);
    return () => clearTimeout(timer);
  }, [closeRequests, visible, offset]);

  const requestClose = () => setCloseRequests((count) => count + 1);

  const drag = Gesture.Pan()
    .enabled(isBottom)
    // The rules decide when the drag begins, and otherwise fail the gesture: an active drag would stop the
    // content's scrolling.
    .manualActivation(true)
    .onTouchesDown(({ allTouches }) => {
      const finger = allTouches[0];
      if (finger) start.set({ x: finger.absoluteX, y: finger.absoluteY });
    })
    .onTouchesMove(({ allTouches }, manager) => {
      const finger = allTouches[0];
      if (!finger || axis.get()) return;
      const dx = finger.absoluteX - start.get().x;
      const dy = finger.absoluteY - start.get().y;
      const chosen = sheetDragAxis({ dx, dy, scrollTop: scrollTop.get(), allowRight: dismissRight });
      axis.set(chosen);
      if (chosen) manager.activate();
      else if (Math.max(Math.abs(dx), Math.abs(dy)) >= SHEET_DISMISS.activate) manager.fail();
    })
    .onUpdate(({ translationX, translationY }) => {
      if (axis.get() === 'down') offset.set({ x: 0, y: sheetDragOffset(translationY) });
      else if (axis.get() === 'right') offset.set({ x: sheetDragOffset(translationX), y: 0 });
    })
    .onFinalize(({ translationX, translationY, velocityX, velocityY }) => {
      const along = axis.get();
      axis.set(null);
      if (!along) return;
      const { width, height } = size.get();
      const isDown = along === 'down';
      const decision = sheetReleaseDecision({
        axis: along,
        distance: isDown ? translationY : translationX,
        velocity: isDown ? velocityY : velocityX,
        size: isDown ? height : width,
      });
      if (decision === 'settle') {
        offset.set(withSpring({ x: 0, y: 0 }, SPRING));
        return;
      }
      const away = isDown ? { x: 0, y: height } : { x: width, y: 0 };
      offset.set(
        withTiming(away, { duration: LEAVING_MS }, (finished) => {
          if (finished) scheduleOnRN(requestClose);
        }),
      );
    });

  const surfaceStyle = useAnimatedStyle(() => {
    const { x, y } = offset.get();
    return { transform: [{ translateX: x }, { translateY: y }] };
  });
  const backdropStyle = useAnimatedStyle(() => ({ opacity: backdropOpacity(offset.get(), size.get()) }));

  return (
    <GestureRoot>
      <View testID={testID} style={[sheetStyles.frame, isBottom && sheetStyles.atBottom]}>
        <Animated.View style={[sheetStyles.fill, backdropStyle]}>
          <SheetBackdrop testID={`${testID}-backdrop`} onPress={onBackdropPress} />
        </Animated.View>
        <GestureDetector gesture={drag}>
          <Animated.View
            testID={`${testID}-surface`}
            onLayout={({ nativeEvent }) => size.set(nativeEvent.layout)}
            style={[isBottom ? sheetStyles.sheet : [sheetStyles.card, { maxWidth }], surfaceStyle]}
          >
            <AppSheetScrollContext value={(top) => scrollTop.set(top)}>{children}</AppSheetScrollContext>
          </Animated.View>
        </GestureDetector>
      </View>
    </GestureRoot>
  );
}
