/** Keeps the state of the gestures on the picture, and sends the resulting commands to the computer. */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { systemClock } from '@/utils/clock';
import type { Size } from '@/utils/letterbox';
import type { NormPoint, RemoteControlFrame } from './remoteFrames';
import {
  type GestureStep,
  initialGesture,
  pointerCancel,
  pointerDown,
  pointerMove,
  pointerUp,
  setMode,
} from './remoteGestures';
import { contentNorm, type Viewport } from './remoteViewport';
import type { InputMode } from './touchRoute';

type GestureKind = 'down' | 'move' | 'up' | 'cancel';

export function useRemoteGestures({
  mode,
  surface,
  video,
  enabled,
  send,
  viewport,
}: {
  mode: InputMode;
  surface: Size | null;
  /** The size of the picture. */
  video: Size | null;
  enabled: boolean;
  send: (frame: RemoteControlFrame) => void;
  viewport: Viewport;
}): {
  feed: (kind: GestureKind, x: number, y: number, fingers?: number, isMouse?: boolean) => void;
  /** The position to which the trackpad has moved the pointer. */
  cursor: NormPoint;
  normAt: (x: number, y: number) => NormPoint | null;
} {
  const gesture = useRef(initialGesture(mode));
  const [cursor, setCursor] = useState(initialGesture(mode).cursor);

  const apply = ({ state, frames }: GestureStep) => {
    gesture.current = state;
    for (const frame of frames) send(frame);
    // In direct mode, the finger itself shows the position, so no pointer is drawn.
    if (state.mode === 'trackpad') setCursor(state.cursor);
  };

  const changeMode = useEffectEvent(() => {
    // A pressed button must not stay down.
    const { state, frames } = pointerCancel(gesture.current);
    apply({ state: setMode(state, mode), frames });
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only another mode matters
  useEffect(() => changeMode(), [mode]);

  const letGo = useEffectEvent(() => apply(pointerCancel(gesture.current)));
  // An error may replace the picture even while a finger is dragging.
  useEffect(() => () => letGo(), []);

  const normAt = (x: number, y: number) =>
    surface && video && contentNorm({ x, y }, surface, video, viewport);

  const feed = (kind: GestureKind, x: number, y: number, fingers = 1, isMouse = false) => {
    const isReady = enabled && surface && video;
    // A finger may be lifted while the connection is being restored. The button must be released nevertheless.
    if (kind === 'cancel' || (kind === 'up' && !isReady)) return apply(pointerCancel(gesture.current));
    if (!isReady) return;
    const step = { down: pointerDown, move: pointerMove, up: pointerUp }[kind];
    apply(
      step(gesture.current, {
        point: { x, y },
        norm: normAt(x, y),
        surfaceWidth: surface.width,
        surfaceHeight: surface.height,
        fingers,
        isMouse,
        now: systemClock.now(),
      }),
    );
  };

  return { feed, cursor, normAt };
}
