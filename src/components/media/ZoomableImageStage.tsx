/** A picture that can be zoomed and moved, and its neighbours, to which the user can swipe. */

import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { viewElement } from '@/platform/viewElement';
import type { GalleryStep } from './galleryModel';
import { gallerySwipeDirection } from './galleryModel';
import { StagePicture } from './StagePicture';
import { followStageGestures } from './stageGestures';
import type { Size } from './stageMotion';
import { type GalleryPagerBridge, PAGER_GAP, stagePages, stageStyles } from './stagePages';

export type ZoomableImageStageProps = {
  uri: string;
  /** The space for the picture. Defaults to the stage itself. */
  box?: Size;
  /** A new key resets the zoom. */
  resetKey?: string;
  /**
   * Without it, the picture counts as page 0 and a step does nothing.
   */
  pager?: GalleryPagerBridge;
  onSingleTapAtFit?: () => void;
  onLongPress?: () => void;
  onZoomChange?: (zoomed: boolean) => void;
  /** Called after a swipe when the pages aren't part of the stage. */
  onDiscreteSwipe?: (direction: GalleryStep) => void;
  surfaceStyle?: StyleProp<ViewStyle>;
  surfaceTestID?: string;
  zoomTestID?: string;
  imageTestID?: string;
};

/**
 * React draws the pages, while `followStageGestures` receives their elements and reports taps,
 * drags and steps through callbacks. The later layout effects tell it when the page, the key or
 * the width has changed. The order of the effects matters: the first one fills `gestures`, which
 * the two others already use when mounting.
 */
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
  const surface = useRef<View>(null);
  const track = useRef<View>(null);
  const picture = useRef<View>(null);
  const gestures = useRef<ReturnType<typeof followStageGestures>>(null);
  const [stage, setStage] = useState<Size>({ width: 0, height: 0 });
  const index = pager?.index ?? 0;
  // Just the gap before the first layout. Once the width is known, `resize` passes on the new
  // position.
  const stride = stage.width + PAGER_GAP;

  // The gestures are attached once, so these read the latest props when called. Plain functions
  // would keep the pager and the callbacks of the first render.
  const pages = useEffectEvent(() => pager ?? null);
  const onStep = useEffectEvent((delta: GalleryStep) => pager?.go(delta));
  const onTapAtFit = useEffectEvent(() => onSingleTapAtFit?.());
  const longPressed = useEffectEvent(() => onLongPress?.());
  const zoomChanged = useEffectEvent((zoomed: boolean) => onZoomChange?.(zoomed));
  const onDrag = useEffectEvent((way: { dx: number; dy: number }) => {
    const direction = gallerySwipeDirection({ scale: 1, ...way });
    if (direction) onDiscreteSwipe?.(direction);
  });

  useLayoutEffect(() => {
    const [stageElement, trackElement] = [viewElement(surface.current), viewElement(track.current)];
    // Without both elements, nothing is attached, and the calls to `gestures.current` below are
    // skipped.
    if (!stageElement || !trackElement) return;
    // The picture is looked up on each call, because its element changes with the page. The
    // surface and the track stay the same.
    const following = followStageGestures(
      { surface: stageElement, track: trackElement, picture: () => viewElement(picture.current) },
      {
        pages: () => pages(),
        onStep: (delta) => onStep(delta),
        onTapAtFit: () => onTapAtFit(),
        onLongPress: () => longPressed(),
        onZoomChange: (zoomed) => zoomChanged(zoomed),
        onDrag: (way) => onDrag(way),
      },
    );
    gestures.current = following;
    return following.stop;
  }, []);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new key means that the picture is fitted again
  useLayoutEffect(() => gestures.current?.showPage(index * stride, stride), [index, resetKey]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the way to another page is not made in one go
  useLayoutEffect(() => gestures.current?.resize(index * stride), [stride]);

  return (
    <View
      ref={surface}
      testID={surfaceTestID}
      onLayout={({ nativeEvent: { layout } }) => setStage({ width: layout.width, height: layout.height })}
      style={[stageStyles.surface, surfaceStyle]}
    >
      <View ref={track} style={stageStyles.fill}>
        {stagePages(uri, pager).map((page) => {
          // The key is the index, so a neighbour keeps its loaded picture when it becomes the
          // current page. The ref moves to that page before the layout effects run, so `picture`
          // already points to it when `showPage` is called.
          const isCurrent = page.index === index;
          return (
            <View
              key={page.index}
              style={[stageStyles.page, { left: page.index * stride, width: stage.width }]}
            >
              <View ref={isCurrent ? picture : undefined} testID={isCurrent ? zoomTestID : undefined}>
                {!!page.uri && (
                  <StagePicture
                    uri={page.uri}
                    box={box ?? stage}
                    isCurrent={isCurrent}
                    testID={isCurrent ? imageTestID : undefined}
                  />
                )}
              </View>
            </View>
          );
        })}
      </View>
    </View>
  );
}
