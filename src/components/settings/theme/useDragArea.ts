/** Tells where a finger or the mouse is within an area, from 0 to 1 along each side. */
import { useEffect, useLayoutEffect, useState } from 'react';
import { type LayoutChangeEvent, PanResponder } from 'react-native';

type DragPoint = { x: number; y: number };

/** Gives the props of the area's view. What lies in the area must take no touches. */
export function useDragArea(onDrag: (at: DragPoint) => void) {
  const [area] = useState(createDragArea);
  useLayoutEffect(() => area.listen(onDrag));
  useEffect(() => area.end, [area]);
  return area.props;
}

/** Reports once a frame at most: pointers move more often, and a step of the theme editor restyles the whole app. */
function createDragArea() {
  let size = { width: 0, height: 0 };
  let start: DragPoint = { x: 0, y: 0 };
  let newest: DragPoint | null = null;
  let frame = 0;
  let report: (at: DragPoint) => void = () => {};

  const moveTo = (x: number, y: number) => {
    if (size.width <= 0 || size.height <= 0) return;
    if (!newest) frame = requestAnimationFrame(tell);
    newest = { x: dragFraction(x, size.width), y: dragFraction(y, size.height) };
  };
  const tell = () => {
    const at = newest;
    newest = null;
    if (at) report(at);
  };

  const { panHandlers } = PanResponder.create({
    onStartShouldSetPanResponder: yes,
    onStartShouldSetPanResponderCapture: yes,
    onMoveShouldSetPanResponder: yes,
    onMoveShouldSetPanResponderCapture: yes,
    // Or the page would begin to scroll.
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
