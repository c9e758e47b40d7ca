/** The twelve colours of personas. A persona keeps any colour as text; pictures and swatches take the nearest of these. */

export const WOBBA_COLOR_HEX = {
  blue: '#5B8DEF',
  indigo: '#5E5CE6',
  purple: '#AF52DE',
  pink: '#FF2D55',
  red: '#FF3B30',
  orange: '#FF9500',
  yellow: '#FFCC00',
  green: '#34C759',
  mint: '#00C7BE',
  teal: '#30B0C7',
  brown: '#A2845E',
  grey: '#8E8E93',
} as const;

export type WobbaColorKey = keyof typeof WOBBA_COLOR_HEX;

export const WOBBA_COLOR_KEYS: readonly WobbaColorKey[] = [
  'blue',
  'indigo',
  'purple',
  'pink',
  'red',
  'orange',
  'yellow',
  'green',
  'mint',
  'teal',
  'brown',
  'grey',
];

/** The first one is the choice for a new persona. */
export const WOBBA_COLORS: readonly string[] = WOBBA_COLOR_KEYS.map((key) => WOBBA_COLOR_HEX[key]);

/** Below this saturation a colour counts as grey. */
const GREY_SATURATION = 0.15;

/** Hue in degrees; saturation and lightness from 0 to 1. */
type Hsl = { h: number; s: number; l: number };

/** Null for a text that is no colour of three or six hexadecimal digits. */
export function hexToHsl(hex: string): Hsl | null {
  const digits = /^#?([\da-f]{3}|[\da-f]{6})$/i.exec(hex.trim())?.[1];
  if (!digits) return null;
  const long = digits.length === 6 ? digits : digits.replace(/./g, '$&$&');
  const value = Number.parseInt(long, 16);
  const r = (value >> 16) / 255;
  const g = ((value >> 8) & 0xff) / 255;
  const b = (value & 0xff) / 255;
  const max = Math.max(r, g, b);
  const range = max - Math.min(r, g, b);
  const l = max - range / 2;
  if (range === 0) return { h: 0, s: 0, l };
  const sixths = max === r ? (g - b) / range : max === g ? (b - r) / range + 2 : (r - g) / range + 4;
  return { h: (sixths * 60 + 360) % 360, s: range / (1 - Math.abs(2 * l - 1)), l };
}

const PALETTE = WOBBA_COLOR_KEYS.filter((key) => key !== 'grey').flatMap((key) => {
  const color = hexToHsl(WOBBA_COLOR_HEX[key]);
  return color ? { key, color } : [];
});

export function nearestWobbaColorKey(color: string | null | undefined): WobbaColorKey {
  const own = color && hexToHsl(color);
  if (!own) return 'blue';
  const exact = WOBBA_COLOR_KEYS.find(
    (key) => WOBBA_COLOR_HEX[key].toLowerCase() === color.trim().toLowerCase(),
  );
  if (exact) return exact;
  if (own.s < GREY_SATURATION) return 'grey';
  let nearest: { key: WobbaColorKey; distance: number } = { key: 'blue', distance: Number.POSITIVE_INFINITY };
  for (const { key, color: other } of PALETTE) {
    const distance = distanceBetween(own, other);
    if (distance < nearest.distance) nearest = { key, distance };
  }
  return nearest.key;
}

/** The hue counts most. */
function distanceBetween(a: Hsl, b: Hsl): number {
  const turn = Math.abs(a.h - b.h);
  return (Math.min(turn, 360 - turn) / 180) * 3 + Math.abs(a.s - b.s) * 0.6 + Math.abs(a.l - b.l) * 0.8;
}
