/** Derives a generated picture from an avatar id, with the same result on every device. */
import { lightTheme } from '@/theme/lightTheme';

const GRID = 8;

export function avatarHash(id: string): number {
  let hash = 0;
  for (let index = 0; index < id.length; index++) hash = (Math.imul(hash, 31) + id.charCodeAt(index)) | 0;
  return Math.abs(hash);
}

/** Colours of the 8 by 8 squares, row by row from the top left. */
export function pixelAvatarColors(id: string, monochrome = false): string[] {
  const { avatarGradient, avatarGradientMono } = lightTheme.palette;
  const palette = monochrome ? avatarGradientMono : avatarGradient;
  const hash = avatarHash(id);
  return Array.from(
    { length: GRID * GRID },
    (_, index) => palette[(hash % (index + 1)) % palette.length] ?? '',
  );
}

/** One path for each colour, in a view box of 8 by 8. */
export function pixelAvatarPaths(id: string, monochrome = false): ReadonlyMap<string, string> {
  const paths = new Map<string, string>();
  pixelAvatarColors(id, monochrome).forEach((color, index) => {
    const square = `M${index % GRID} ${Math.floor(index / GRID)}h1v1h-1z`;
    paths.set(color, (paths.get(color) ?? '') + square);
  });
  return paths;
}
