import { formatColor, parseColor, withAlpha } from '@/theme/colorMath';

/** Eased, since the eye sees an edge where a straight fade begins and ends. */
const FADE = [0, 0.25, 0.5, 0.75, 1].map((way) => ({ way, strength: (1 + Math.cos(way * Math.PI)) / 2 }));

/** The colour stays over the solid share from the top, and is gone at the bottom. */
export function nativeTopFadeStops(
  color: string,
  solidShare: number,
): { colors: string[]; locations: number[] } {
  const solid = parseColor(color);
  const at = (strength: number) =>
    solid ? formatColor(withAlpha(solid, solid.a * strength)) : 'transparent';
  return {
    colors: [at(1), ...FADE.map(({ strength }) => at(strength))],
    locations: [0, ...FADE.map(({ way }) => solidShare + (1 - solidShare) * way)],
  };
}
