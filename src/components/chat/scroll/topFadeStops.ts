import { formatColor, parseColor, withAlpha } from '@/theme/colorMath';

/** Eased, since a linear fade shows an edge where it begins and ends. */
const FADE = [0, 0.25, 0.5, 0.75, 1].map((way) => ({ way, strength: (1 + Math.cos(way * Math.PI)) / 2 }));

/** The colour is solid over `solidShare` of the height, from the top, and transparent at the bottom. */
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
