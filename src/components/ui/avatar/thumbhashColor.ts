import { decodeBase64 } from '@/encryption/base64';

/** The average colour that a picture's ThumbHash begins with, to hold its place while it loads. */
export function thumbhashColor(thumbhash: string): string | undefined {
  const [first = 0, second = 0, third = 0] = hashBytes(thumbhash);
  const header = first | (second << 8) | (third << 16);
  const isTransparent = header >> 23 === 1;
  if (header === 0 || isTransparent) return undefined;
  const lightness = (header & 63) / 63;
  const yellowBlue = ((header >> 6) & 63) / 31.5 - 1;
  const redGreen = ((header >> 12) & 63) / 31.5 - 1;
  const blue = lightness - (2 / 3) * yellowBlue;
  const red = (3 * lightness - blue + redGreen) / 2;
  const channels = [red, red - redGreen, blue].map((part) =>
    Math.round(255 * Math.min(1, Math.max(0, part))),
  );
  return `rgb(${channels.join(', ')})`;
}

function hashBytes(thumbhash: string): Iterable<number> {
  try {
    return decodeBase64(thumbhash);
  } catch {
    return [];
  }
}
