/** Reports the position of a finger or the mouse within an area, from 0 to 1 on each axis. */
import { useEffect, useLayoutEffect, useState } from 'react';
import { type LayoutChangeEvent, PanResponder } from 'react-native';

type DragPoint = { x: number; y: number };

/** Returns the props for the area's view. Its children must not take touches. */
export function useDragArea(onDrag: (at: DragPoint) => void) {
  const [area] = useState(createDragArea);
  useLayoutEffect(() => area.listen(onDrag));
  useEffect(() => area.end, [area]);
  return area.props;
}

/**
 * Reports at most once a frame: pointers move more often, and each change in the theme editor restyles the
 * whole app.
 */
function createDragArea() {
  let size = { width: 0, height: 0 };
  let start: DragPoint = { x: 0, y: 0 };
  let newest: DragPoint | null = null;
  let frame = 0;
  let report: (at: DragPoint) => void = () => {};

  const moveTo = (x: number, y: number) => {
    if (size.width <= 0 || size.height <= 0) return;
    if (!newest) frame = requestAnimationFrame(emit);
    newest = { x: dragFraction(x, size.width), y: dragFraction(y, size.height) };
  };
  const emit = () => {
    const at = newest;
    newest = null;
    if (at) report(at);
  };

  const { panHandlers } = PanResponder.create({
    onStartShouldSetPanResponder: yes,
    onStartShouldSetPanResponderCapture: yes,
    onMoveShouldSetPanResponder: yes,
    onMoveShouldSetPanResponderCapture: yes,
    // Otherwise the page would begin to scroll.
    onPanResponderTerminationRequest: () => false,
    onPanResponderGrant: ({ nativeEvent }) => {
      start = { x: nativeEvent.locationX, y: nativeEvent.locationY };
      moveTo(start.x, start.y);
    },
    onPanResponderMove: (_, { dx, dy }) => moveTo(start.x + dx, start.y + dy),
  });

  return {
    props: {
      ...panHandlers,
      onLayout: ({ nativeEvent }: LayoutChangeEvent) => {
        size = nativeEvent.layout;
      },
    },
    listen: (listener: typeof report) => {
      report = listener;
    },
    end: () => cancelAnimationFrame(frame),
  };
}

function dragFraction(position: number, length: number): number {
  return Math.min(1, Math.max(0, position / length));
}

const yes = () => true;
