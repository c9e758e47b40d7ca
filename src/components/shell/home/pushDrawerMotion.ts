/** Animates the phone's drawer and lets a finger drag it, without rendering anything. */
import { Animated, Dimensions, Easing, PanResponder, type PanResponderGestureState } from 'react-native';
import { overlayActive } from '@/components/ui/sheet/overlayStore';
import { platformName } from '@/platform/runningApp';
import {
  pushDrawerDragFrom,
  pushDrawerSettle,
  pushDrawerShouldClaim,
  pushDrawerVisiblyOpen,
  pushDrawerWidth,
} from './pushDrawerGeometry';

const SLIDE_MS = 240;

export type PushDrawerOwner = {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  reducedMotion: boolean;
};

/** `onShown` is called with whether any part of the drawer is visible. */
export function createPushDrawerMotion(first: PushDrawerOwner, onShown: (shown: boolean) => void) {
  const progress = new Animated.Value(first.open ? 1 : 0);
  let owner = first;
  let shown = first.open;
  let dragStart = 0;

  const setShown = (next: boolean) => {
    shown = next;
    onShown(next);
  };

  const slide = (open: boolean) => {
    if (open) setShown(true);
    Animated.timing(progress, {
      toValue: open ? 1 : 0,
      duration: owner.reducedMotion ? 0 : SLIDE_MS,
      easing: Easing.out(Easing.cubic),
      useNativeDriver: platformName() !== 'web',
    }).start(({ finished }) => {
      if (finished && !open && !owner.open) setShown(false);
    });
  };

  const settle = (open: boolean) => {
    slide(open);
    if (open !== owner.open) owner.onOpenChange(open);
  };

  const visiblyOpen = () => pushDrawerVisiblyOpen(owner.open, shown);
  const overlaid = () => overlayActive(visiblyOpen() ? 1 : 0);
  const claims = (_: unknown, gesture: PanResponderGestureState) =>
    !overlaid() && pushDrawerShouldClaim(visiblyOpen(), gesture);
  const dragged = ({ dx }: PanResponderGestureState) =>
    pushDrawerDragFrom(dragStart, dx, pushDrawerWidth(Dimensions.get('window').width));
  const release = (_: unknown, gesture: PanResponderGestureState) =>
    settle(pushDrawerSettle(dragged(gesture), gesture.vx));

  const { panHandlers } = PanResponder.create({
    onMoveShouldSetPanResponderCapture: claims,
    onMoveShouldSetPanResponder: claims,
    onPanResponderGrant: () => {
      // A natively driven value reports its position only in a callback, a moment later.
      dragStart = visiblyOpen() ? 1 : 0;
      progress.stopAnimation((stoppedAt) => {
        dragStart = stoppedAt;
      });
      setShown(true);
    },
    onPanResponderMove: (_, gesture) => progress.setValue(dragged(gesture)),
    onPanResponderRelease: release,
    onPanResponderTerminate: release,
    onPanResponderTerminationRequest: overlaid,
  });

  return {
    progress,
    panHandlers,
    close: () => settle(false),

    follow(next: PushDrawerOwner): void {
      const changed = next.open !== owner.open;
      owner = next;
      if (changed) slide(next.open);
    },

    /** Completes a slide that was interrupted while the app was in the background. */
    resume(): void {
      if (visiblyOpen()) slide(owner.open);
    },

    leave(): void {
      if (!owner.open) return;
      progress.setValue(0);
      setShown(false);
      owner.onOpenChange(false);
    },
  };
}
