/*
 * Lays out the current picture and its neighbours in a row, and moves them by touch without
 * rendering again. Gestures write two shared values, `view` for the zoom of one page and `left`
 * for the position of the row, and animated styles turn both into transforms. A swipe to another
 * page only asks the pager for a step; the new index comes back as a prop, and an effect then
 * resets the zoom and moves the row.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { GestureRoot } from '@/components/ui/GestureRoot';
import { type GalleryStep, gallerySwipeDirection } from './galleryModel';
import { StagePicture } from './StagePicture';
import {
  AT_FIT,
  draggedPage,
  type Point,
  pinchedScale,
  releasedView,
  type Size,
  type StageView,
  tappedView,
  turnedPage,
  zoomedAt,
} from './stageMotion';
import { PAGER_GAP, stagePages, stageStyles } from './stagePages';
import type { ZoomableImageStageProps } from './ZoomableImageStage';

export type { ZoomableImageStageProps };

/** Only the picture on this page is zoomed. The others have their original size. */
type PageView = StageView & { page: number };

const MOVEMENT = { duration: 260 };

export function ZoomableImageStage({
  uri,
  box,
  resetKey,
  pager,
  onSingleTapAtFit,
  onLongPress,
  onZoomChange,
  onDiscreteSwipe,
  surfaceStyle,
  surfaceTestID,
  zoomTestID,
  imageTestID,
}: ZoomableImageStageProps) {
  const [stage, setStage] = useState<Size>({ width: 0, height: 0 });
  const index = pager?.index ?? 0;
  const stride = stage.width + PAGER_GAP;
  const pageLeft = index * stride;
  const view = useSharedValue<PageView>({ ...AT_FIT, page: index });
  const gestureStart = useSharedValue<PageView>({ ...AT_FIT, page: index });
  /** The point between the two fingers at the start of the pinch. */
  const pinchedAt = useSharedValue<Point>({ x: 0, y: 0 });
  const fitted = useSharedValue<Size>({ width: 1, height: 1 });
  /** The scroll position in the row of all pages. */
  const left = useSharedValue(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the pages lie elsewhere with another size of the stage
  useEffect(() => left.set(pageLeft), [stride, left]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new key means that the picture is fitted again
  useEffect(() => {
    // Naming the new page here also takes the zoom off the old one, since `ZoomedPage` ignores a
    // view with another page.
    view.set({ ...AT_FIT, page: index });
    // Only the neighbours are rendered, so after many quick steps, the last one is animated.
    left.set(Math.max(pageLeft - stride, Math.min(pageLeft + stride, left.get())));
    // Starts from the value set just before, so the order matters. From page 0 to page 5 with a
    // stride of 400, `left` first jumps to 1600, then runs to 2000.
    left.set(withTiming(pageLeft, MOVEMENT));
  }, [index, resetKey, view, left]);

  useAnimatedReaction(
    () => view.get().scale > 1,
    (zoomed, before) => {
      // `before` is null on the first run, so mounting reports nothing. Later, there is one call
      // per crossing of scale 1, not one per frame.
      if (onZoomChange && before !== null && zoomed !== before) scheduleOnRN(onZoomChange, zoomed);
    },
  );

  // Gesture callbacks run on the UI thread, so they reach these functions through `scheduleOnRN`.
  const go = (delta: GalleryStep) => pager?.go(delta);
  const tapAtFit = () => onSingleTapAtFit?.();
  const longPressed = () => onLongPress?.();
  const dragged = (dx: number, dy: number) => {
    const direction = gallerySwipeDirection({ scale: 1, dx, dy });
    if (direction) onDiscreteSwipe?.(direction);
  };
  const fromMiddle = (x: number, y: number): Point => {
    'worklet';
    // Views are scaled around their centre, so points are measured from the middle: in a stage of
    // 400 by 800, a touch at (300, 200) becomes (100, -200).
    return { x: x - stage.width / 2, y: y - stage.height / 2 };
  };
  const rest = (next: StageView) => {
    'worklet';
    view.set(withTiming({ ...next, page: index }, MOVEMENT));
  };

  const pinch = Gesture.Pinch()
    .onStart(({ focalX, focalY }) => {
      gestureStart.set({ ...view.get() });
      pinchedAt.set(fromMiddle(focalX, focalY));
    })
    .onUpdate(({ scale, focalX, focalY }) => {
      const from = pinchedAt.get();
      const point = fromMiddle(focalX, focalY);
      // Each update starts from the view at the beginning of the pinch, because the gesture's
      // scale is relative to it: 2 at the start and 1.5 from the fingers asks for 3. The way of
      // the midpoint is then added, so the picture follows the fingers.
      const zoomed = zoomedAt(gestureStart.get(), from, pinchedScale(gestureStart.get().scale * scale));
      view.set({ ...zoomed, x: zoomed.x + point.x - from.x, y: zoomed.y + point.y - from.y, page: index });
    })
    .onEnd(() => rest(releasedView(view.get(), { x: 0, y: 0 }, fitted.get(), stage)));

  const pan = Gesture.Pan()
    .maxPointers(1)
    .onStart(() => gestureStart.set({ ...view.get() }))
    .onUpdate(({ translationX, translationY }) => {
      // The scale at the start decides for the whole drag, here and in `onEnd`, whether the
      // picture or the row moves.
      const from = gestureStart.get();
      if (from.scale !== 1) {
        view.set({ ...from, x: from.x + translationX, y: from.y + translationY });
      } else if (pager) {
        left.set(pageLeft - draggedPage(translationX, pager));
      }
    })
    .onEnd(({ translationX, translationY, velocityX, velocityY }) => {
      if (gestureStart.get().scale !== 1) {
        rest(releasedView(view.get(), { x: velocityX, y: velocityY }, fitted.get(), stage));
      } else if (pager) {
        // With a step, the row stays where it was released until the index changes and the effect
        // moves it on. Without one, the index stays the same, so the row has to return from here.
        const step = turnedPage({ dx: translationX, speed: velocityX, width: stage.width }, pager);
        if (step) scheduleOnRN(go, step);
        else left.set(withTiming(pageLeft, MOVEMENT));
      } else {
        scheduleOnRN(dragged, translationX, translationY);
      }
    });

  const doubleTap = Gesture.Tap()
    .numberOfTaps(2)
    .onEnd(({ x, y }) => rest(tappedView(view.get(), fromMiddle(x, y), fitted.get(), stage)));
  const tap = Gesture.Tap().onEnd(() => {
    if (view.get().scale === 1) scheduleOnRN(tapAtFit);
  });
  const longPress = Gesture.LongPress().onStart(() => scheduleOnRN(longPressed));

  // The first gesture to start cancels the rest, so no long press follows once a drag has begun.
  // Pinch and pan may run together, and a single tap waits until a double tap is ruled out.
  const gesture = Gesture.Race(
    Gesture.Simultaneous(pinch, pan),
    longPress,
    Gesture.Exclusive(doubleTap, tap),
  );
  const trackStyle = useAnimatedStyle(() => ({ transform: [{ translateX: -left.get() }] }));

  return (
    <GestureRoot>
      <GestureDetector gesture={gesture}>
        <View
          testID={surfaceTestID}
          onLayout={({ nativeEvent: { layout } }) => setStage({ width: layout.width, height: layout.height })}
          style={[stageStyles.surface, surfaceStyle]}
        >
          <Animated.View style={[stageStyles.fill, trackStyle]}>
            {stagePages(uri, pager).map((page) => {
              const isCurrent = page.index === index;
              return (
                <View
                  key={page.index}
                  style={[stageStyles.page, { left: page.index * stride, width: stage.width }]}
                >
                  <ZoomedPage
                    index={page.index}
                    view={view}
                    fitted={isCurrent ? fitted : undefined}
                    testID={isCurrent ? zoomTestID : undefined}
                  >
                    {!!page.uri && (
                      <StagePicture
                        uri={page.uri}
                        box={box ?? stage}
                        isCurrent={isCurrent}
                        testID={isCurrent ? imageTestID : undefined}
                      />
                    )}
                  </ZoomedPage>
                </View>
              );
            })}
          </Animated.View>
        </View>
      </GestureDetector>
    </GestureRoot>
  );
}

type ZoomedPageProps = {
  index: number;
  view: SharedValue<PageView>;
  /** Receives the picture's size, which the gestures need. */
  fitted?: SharedValue<Size>;
  testID?: string;
  children: ReactNode;
};

function ZoomedPage({ index, view, fitted, testID, children }: ZoomedPageProps) {
  // Kept here because a neighbour is measured before it becomes current, and its layout needn't
  // change then. As soon as `fitted` is passed, the effect hands the size over.
  const [size, setSize] = useState<Size | null>(null);
  useEffect(() => {
    if (size) fitted?.set(size);
  }, [size, fitted]);
  const style = useAnimatedStyle(() => {
    const current = view.get();
    const { x, y, scale } = current.page === index ? current : { x: 0, y: 0, scale: 1 };
    // Moved before scaled, so `x` and `y` count in units of the stage, not of the zoomed picture.
    return { transform: [{ translateX: x }, { translateY: y }, { scale }] };
  });
  return (
    <Animated.View
      testID={testID}
      onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
      style={style}
    >
      {children}
    </Animated.View>
  );
}
