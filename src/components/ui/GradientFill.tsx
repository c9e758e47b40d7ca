/** Fills its parent with a gradient. */
import { useId } from 'react';
import Svg, { Defs, LinearGradient, Rect, Stop } from 'react-native-svg';

type GradientColor = string | { color: string; opacity: number };

export type GradientFillProps = {
  /** The colours from start to end, at equal distances. */
  colors: readonly GradientColor[];
  /** In degrees: 180 runs from top to bottom, 90 from left to right. */
  angle?: number;
};

export function GradientFill({ colors, angle = 180 }: GradientFillProps) {
  const id = useId();
  const { start, end } = gradientPoints(angle);
  return (
    <Svg width="100%" height="100%" style={FILL} aria-hidden>
      <Defs>
        <LinearGradient id={id} x1={start.x} y1={start.y} x2={end.x} y2={end.y}>
          {colors.map((stop, index) => {
            const { color, opacity } = typeof stop === 'string' ? { color: stop, opacity: 1 } : stop;
            const offset = index / (colors.length - 1);
            return <Stop key={offset} offset={offset} stopColor={color} stopOpacity={opacity} />;
          })}
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={`url(#${id})`} />
    </Svg>
  );
}

/** The gradient's start and end, in coordinates from 0 to 1 of the filled box. */
function gradientPoints(angle: number) {
  const radians = ((angle - 90) * Math.PI) / 180;
  const dx = Math.cos(radians) / 2;
  const dy = Math.sin(radians) / 2;
  return { start: { x: 0.5 - dx, y: 0.5 - dy }, end: { x: 0.5 + dx, y: 0.5 + dy } };
}

const FILL = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0, pointerEvents: 'none' } as const;
