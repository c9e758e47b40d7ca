/** The picture of the computer's screen. Touches and the mouse control its pointer, and two fingers zoom it. */
import { useRef, useState } from 'react';
import { type GestureResponderEvent, View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { onDemand } from '@/components/ui/onDemand';
import type { Size } from '@/utils/letterbox';
import type { RemoteConnection } from './RemoteConnection';
import { frames } from './remoteFrames';
import { SCROLL_STEP_PX, wheel } from './remoteGestures';
import type { RemoteVideo } from './remoteLink';
import { REMOTE_COLORS } from './remoteLook';
import {
  clampViewport,
  fromContent,
  fromNorm,
  type Point,
  pinchViewport,
  type TwoTouches,
  type Viewport,
} from './remoteViewport';
import { firstTwo, type InputMode, initialTouchRoute, routeTouches } from './touchRoute';
import { useRemoteGestures } from './useRemoteGestures';

const RemoteVideoView = onDemand(async () => (await import('@/platform/RemoteVideoView')).RemoteVideoView);

const POINTER_SIZE = 12;

/** A mouse event, which only browsers have. */
type MouseOverView = {
  nativeEvent: { clientX: number; clientY: number; pointerType?: string; deltaX?: number; deltaY?: number };
  currentTarget: { getBoundingClientRect(): { left: number; top: number } };
  preventDefault(): void;
};

export function RemoteDesktopViewer({
  connection,
  video,
  mode,
  controlEnabled,
  viewport: wantedViewport,
  onViewportChange,
  onMousePress,
}: {
  connection: RemoteConnection;
  video: RemoteVideo | null;
  mode: InputMode;
  controlEnabled: boolean;
  viewport: Viewport;
  onViewportChange: (viewport: Viewport) => void;
  /** Called because somebody with a mouse has a keyboard too. */
  onMousePress: () => void;
}) {
  const [surface, setSurface] = useState<Size | null>(null);
  // The window's size may have changed since the user zoomed.
  const viewport = surface ? clampViewport(wantedViewport, surface) : wantedViewport;
  const size = video?.size ?? null;
  const { send, setVideoSize } = connection;
  const { feed, cursor, normAt } = useRemoteGestures({
    mode,
    surface,
    video: size,
    enabled: controlEnabled,
    send,
    viewport,
  });
  const route = useRef(initialTouchRoute());
  const pinch = useRef<{ base: Viewport; start: TwoTouches } | null>(null);
  /** The part of the wheel's movement that is less than a whole step. */
  const wheelRest = useRef({ x: 0, y: 0 });
  /** The first finger controls the pointer, whichever finger an event is about. */
  const finger = useRef<(Point & { id: string }) | null>(null);

  const follow = (kind: 'down' | 'move' | 'up', { nativeEvent }: GestureResponderEvent) => {
    const left = nativeEvent.pageX - nativeEvent.locationX;
    const top = nativeEvent.pageY - nativeEvent.locationY;
    const here = (touch: { pageX: number; pageY: number }) => ({
      x: touch.pageX - left,
      y: touch.pageY - top,
    });
    const touches = kind === 'up' ? [] : nativeEvent.touches;

    if (kind === 'down') finger.current = { id: nativeEvent.identifier, ...here(nativeEvent) };
    const moved = [...touches, nativeEvent].find(({ identifier }) => identifier === finger.current?.id);
    if (moved && finger.current) finger.current = { id: finger.current.id, ...here(moved) };
    const at = finger.current ?? here(nativeEvent);

    const points = touches.map(here);
    const next = routeTouches(route.current, mode, points);
    route.current = next.route;
    if (next.action === 'feed') {
      return feed(kind, at.x, at.y, Math.max(1, points.length), isMouseEvent(nativeEvent));
    }
    const isStart = next.action === 'start-pinch';
    if (isStart) feed('cancel', at.x, at.y);
    const now = firstTwo(points);
    if (surface && now && next.route.pinching) {
      const { base, start } = pinch.current ?? {
        base: viewport,
        start: (isStart && next.route.start) || now,
      };
      pinch.current = { base, start };
      onViewportChange(pinchViewport(base, surface, start, now));
    }
  };

  const end = () => {
    route.current = initialTouchRoute();
    finger.current = null;
    pinch.current = null;
  };

  const mouseNorm = ({ nativeEvent, currentTarget }: MouseOverView) => {
    const { left, top } = currentTarget.getBoundingClientRect();
    return controlEnabled ? normAt(nativeEvent.clientX - left, nativeEvent.clientY - top) : null;
  };
  const mouse = {
    onWheel: (event: MouseOverView) => {
      // A trackpad reports a few pixels at a time, each of which would otherwise scroll by a whole step.
      const { deltaX = 0, deltaY = 0 } = event.nativeEvent;
      const way = { x: wheelRest.current.x + deltaX, y: wheelRest.current.y + deltaY };
      wheelRest.current = { x: way.x % SCROLL_STEP_PX, y: way.y % SCROLL_STEP_PX };
      const { x, y } = wheelRest.current;
      for (const frame of wheel(mouseNorm(event), way.x - x, way.y - y)) send(frame);
    },
    // Browsers dispatch this event for a long touch too, which the touch's release already handles.
    onContextMenu: (event: MouseOverView) => {
      event.preventDefault();
      if (event.nativeEvent.pointerType === 'touch') return;
      const at = mouseNorm(event);
      if (at) send(frames.rightClick(at));
      onMousePress();
    },
  };

  const pointer = mode === 'trackpad' && surface && size && fromNorm(cursor, surface, size);
  const pointerAt = pointer && fromContent(pointer, viewport);
  const { scale, tx, ty } = viewport;

  return (
    <View
      style={styles.surface}
      onLayout={({ nativeEvent: { layout } }) => setSurface({ width: layout.width, height: layout.height })}
      onStartShouldSetResponder={() => controlEnabled}
      onResponderTerminationRequest={() => false}
      // Also called for each additional finger.
      onResponderStart={(event) => follow(finger.current ? 'move' : 'down', event)}
      onResponderMove={(event) => follow('move', event)}
      // The remaining fingers, and those that are added again, continue from the current zoom.
      onResponderEnd={() => {
        pinch.current = null;
      }}
      onResponderRelease={(event) => {
        follow('up', event);
        end();
        if (isMouseEvent(event.nativeEvent)) onMousePress();
      }}
      onResponderTerminate={() => {
        end();
        feed('cancel', 0, 0);
      }}
      {...mouse}
      testID="remote-viewer"
    >
      <View
        style={[
          styles.picture,
          surface
            ? { left: tx, top: ty, width: surface.width * scale, height: surface.height * scale }
            : StyleSheet.absoluteFill,
        ]}
      >
        {video?.track.stream && <RemoteVideoView stream={video.track.stream} onSize={setVideoSize} />}
      </View>
      {pointerAt && (
        <View
          style={[
            styles.pointer,
            { left: pointerAt.x - POINTER_SIZE / 2, top: pointerAt.y - POINTER_SIZE / 2 },
          ]}
          testID="remote-pointer"
        />
      )}
    </View>
  );
}

/** Only browsers have mouse events. */
const isMouseEvent = (event: object) => 'type' in event && String(event.type).startsWith('mouse');

const styles = StyleSheet.create({
  surface: {
    flex: 1,
    overflow: 'hidden',
    backgroundColor: REMOTE_COLORS.behindPicture,
    _web: { touchAction: 'none', userSelect: 'none', overscrollBehavior: 'none' },
  },
  picture: { position: 'absolute', pointerEvents: 'none' },
  pointer: {
    position: 'absolute',
    width: POINTER_SIZE,
    height: POINTER_SIZE,
    borderRadius: POINTER_SIZE / 2,
    borderWidth: 2,
    borderColor: REMOTE_COLORS.pointerRing,
    backgroundColor: REMOTE_COLORS.pointer,
    pointerEvents: 'none',
  },
});
