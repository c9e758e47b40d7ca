/** The glyphs of the known tools: line drawings on a field of 24 by 24, put together from plain views. */
import type { ReactNode } from 'react';
import { View } from 'react-native';

export type ToolIcon = (size?: number, color?: string) => ReactNode;

type Point = readonly [x: number, y: number];

/** One view of a drawing: a bar, or the outline of a box. */
type Piece = { isBar: boolean; style: ReturnType<typeof place> };

/** Clockwise from the top left. */
type Corners = readonly [number, number, number, number];

const FIELD = 24;
const STROKE = 1.75;
/** Drawn four times as large and scaled down: browsers put borders and boxes on whole pixels, transforms don't. */
const UNIT = 4;
const DEGREE = Math.PI / 180;
const SHARP: Corners = [0, 0, 0, 0];

export const ICON_TERMINAL = icon(
  box([2.5, 4], [21.5, 20]),
  line([7, 9], [10, 12], [7, 15]),
  line([12.5, 15], [16.5, 15]),
);
export const ICON_SEARCH = icon(circle([10.5, 10.5], 7), line([15.6, 15.6], [20.5, 20.5]));
export const ICON_READ = icon(lens([12, 12], 22, 0.72, 45), circle([12, 12], 3));
export const ICON_EDIT = icon(
  box([4, 2.5], [20, 21.5]),
  line([9, 9.5], [15, 9.5]),
  line([12, 6.5], [12, 12.5]),
  line([9, 16.5], [15, 16.5]),
);
export const ICON_WEB = icon(circle([12, 12], 9.5), lens([12, 12], 19, 1, -45), line([2.5, 12], [21.5, 12]));
export const ICON_TODO = icon(
  box([5.3, 2.5], [18.7, 16], 6.7, 5.6),
  line([9.6, 19], [14.4, 19]),
  line([11, 21.8], [13, 21.8]),
);
export const ICON_QUESTION = icon(
  circle([12, 12], 9.5),
  line([9.3, 9.4], [9.7, 8], [10.8, 7.1], [12.2, 6.9], [13.7, 7.4], [14.6, 8.7], [14.4, 10.2], [13.3, 11.3]),
  line([13.3, 11.3], [12.3, 12.1], [12, 13.4]),
  line([12, 16.9], [12, 17]),
);
export const ICON_DISPATCH = icon(
  box([3, 3], [10.5, 10.5]),
  box([13.5, 13.5], [21, 21]),
  line([6.75, 10.5], [6.75, 15.3], [7.4, 16.6], [8.7, 17.25], [13.5, 17.25]),
);
export const ICON_IMAGE = icon(
  box([2.5, 4], [21.5, 20]),
  circle([8, 9.3], 1.8),
  line([4, 18], [9.5, 13.2], [12.2, 15.6], [15.8, 11.6], [21, 16.5]),
);
export const ICON_TASK = icon(
  lens([13.4, 10.6], 22, 0.75, 0),
  circle([14.6, 9.4], 1.8),
  line([8.6, 9], [5.2, 9.6], [2.9, 13.2], [6.4, 13.4]),
  line([15, 15.4], [14.4, 18.8], [10.8, 21.1], [10.6, 17.6]),
  line([3.2, 20.8], [5.2, 18.8]),
);

function icon(...parts: Piece[][]): ToolIcon {
  const pieces = parts.flat();
  return (size = FIELD, color = '#000') => <Drawing pieces={pieces} size={size} color={color} />;
}

function Drawing({ pieces, size, color }: { pieces: readonly Piece[]; size: number; color: string }) {
  const drawn = FIELD * UNIT;
  const inset = (size - drawn) / 2;
  const scaled = { left: inset, top: inset, transform: [{ scale: size / drawn }] };
  return (
    <View style={{ width: size, height: size, pointerEvents: 'none' }}>
      <View style={{ position: 'absolute', width: drawn, height: drawn, ...scaled }}>
        {pieces.map(({ isBar, style }, index) => (
          <View
            key={index}
            style={[
              style,
              isBar ? { backgroundColor: color } : { borderWidth: STROKE * UNIT, borderColor: color },
            ]}
          />
        ))}
      </View>
    </View>
  );
}

/** Bars with round ends, from point to point. */
function line(...points: Point[]): Piece[] {
  return points.slice(1).map((to, index) => {
    const from = points[index] ?? to;
    const [x, y] = [to[0] - from[0], to[1] - from[1]];
    const middle: Point = [from[0] + x / 2, from[1] + y / 2];
    return { isBar: true, style: place(middle, [Math.hypot(x, y), 0], SHARP, Math.atan2(y, x) / DEGREE) };
  });
}

function box([left, top]: Point, [right, bottom]: Point, upper = 2.2, lower = upper): Piece[] {
  const middle: Point = [(left + right) / 2, (top + bottom) / 2];
  return [{ isBar: false, style: place(middle, [right - left, bottom - top], [upper, upper, lower, lower]) }];
}

function circle([x, y]: Point, radius: number): Piece[] {
  return box([x - radius, y - radius], [x + radius, y + radius], radius);
}

/** A square with two opposite corners rounded off has the outline of a lens; its tips lie `length` apart. */
function lens(middle: Point, length: number, roundness: number, degrees: number): Piece[] {
  const side = length / Math.SQRT2;
  const corner = side * roundness;
  return [{ isBar: false, style: place(middle, [side, side], [corner, 0, corner, 0], degrees) }];
}

/** The measures are those of the stroke's middle. */
function place([x, y]: Point, [width, height]: Point, corners: Corners, degrees = 0) {
  const [topLeft, topRight, bottomRight, bottomLeft] = corners.map((corner) => (corner + STROKE / 2) * UNIT);
  return {
    position: 'absolute',
    left: (x - (width + STROKE) / 2) * UNIT,
    top: (y - (height + STROKE) / 2) * UNIT,
    width: (width + STROKE) * UNIT,
    height: (height + STROKE) * UNIT,
    borderTopLeftRadius: topLeft,
    borderTopRightRadius: topRight,
    borderBottomRightRadius: bottomRight,
    borderBottomLeftRadius: bottomLeft,
    transform: [{ rotate: `${degrees}deg` }],
  } as const;
}
