/** Colour helpers of the theme editor. */
import { formatColor, type Rgba } from './colorMath';

/** Hue in degrees; saturation and value from 0 to 1. */
export type Hsv = { h: number; s: number; v: number };

export function rgbToHsv({ r, g, b }: Rgba): Hsv {
  const max = Math.max(r, g, b);
  const range = max - Math.min(r, g, b);
  return { h: hueOf(r, g, b, max, range), s: max === 0 ? 0 : range / max, v: max / 255 };
}

export function hsvToRgb({ h, s, v }: Hsv, alpha = 1): Rgba {
  const channel = (offset: number) => {
    const sector = (offset + h / 60) % 6;
    return 255 * v * (1 - s * Math.max(0, Math.min(sector, 4 - sector, 1)));
  };
  return { r: channel(5), g: channel(3), b: channel(1), a: alpha };
}

export function hueColor(h: number): string {
  return formatColor(hsvToRgb({ h, s: 1, v: 1 }));
}

function hueOf(r: number, g: number, b: number, max: number, range: number): number {
  if (range === 0) return 0;
  if (max === r) return (60 * ((g - b) / range) + 360) % 360;
  return max === g ? 60 * ((b - r) / range) + 120 : 60 * ((r - g) / range) + 240;
}
