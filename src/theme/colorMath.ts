/** Channels from 0 to 255, alpha from 0 to 1. */
export type Rgba = { r: number; g: number; b: number; a: number };

const WHITE: Rgba = { r: 255, g: 255, b: 255, a: 1 };
const BLACK: Rgba = { r: 0, g: 0, b: 0, a: 1 };

/** The least ratios for normal and for large text that the Web Content Accessibility Guidelines ask for. */
export const MIN_TEXT_CONTRAST = 4.5;
const MIN_LARGE_TEXT_CONTRAST = 3;

const HEX = /^#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i;
const RGB_FUNCTION = rgbFunctionPattern();

/** Reads exactly the "#" and rgb()/rgba() forms that both browsers and the native toolkit draw. */
export function parseColor(text: string): Rgba | null {
  if (HEX.test(text)) return parseHex(text.slice(1));
  const channels = RGB_FUNCTION.exec(text)
    ?.slice(1)
    .filter((part) => part !== undefined);
  if (!channels) return null;
  const [r = 0, g = 0, b = 0, a = 1] = channels.map(Number);
  return { r: clamp(r, 255), g: clamp(g, 255), b: clamp(b, 255), a: clamp(a, 1) };
}

export function isValidColor(text: string): boolean {
  return parseColor(text) !== null;
}

export function formatColor({ r, g, b, a }: Rgba): string {
  const channels = [r, g, b].map((channel) => Math.round(clamp(channel, 255)));
  if (a < 1) return `rgba(${channels.join(', ')}, ${Number(clamp(a, 1).toFixed(3))})`;
  return `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
}

/** Lighter by `amount` of the whole range from black to white. The hue stays, and dark tints don't turn garish. */
export function lighten(color: Rgba, amount: number): Rgba {
  return towards(color, WHITE, amount, 1 - lightness(color));
}

export function darken(color: Rgba, amount: number): Rgba {
  return towards(color, BLACK, amount, lightness(color));
}

/** The colour `share` of the way from one to the other. */
export function mix(from: Rgba, to: Rgba, share: number): Rgba {
  const between = (start: number, end: number) => start + (end - start) * share;
  return {
    r: between(from.r, to.r),
    g: between(from.g, to.g),
    b: between(from.b, to.b),
    a: between(from.a, to.a),
  };
}

export function withAlpha(color: Rgba, a: number): Rgba {
  return { ...color, a };
}

/** The visible colour where `top` lies over `bottom`. */
export function flatten(top: Rgba, bottom: Rgba): Rgba {
  return withAlpha(mix(bottom, top, top.a), 1);
}

/** The text colour that stands out most from the background. */
export function readableOn(background: Rgba): string {
  const [dark, light] = ['#111111', '#FFFFFF'] as const;
  const contrast = (text: string) =>
    contrastRatio(luminance(parseColor(text) ?? BLACK), luminance(background));
  return contrast(dark) > contrast(light) ? dark : light;
}

/** Null when one of the two is no colour. */
export function judgeContrast(
  text: string,
  background: string,
): { ratio: number; passesText: boolean; passesLarge: boolean } | null {
  const front = parseColor(text);
  const back = parseColor(background);
  if (!front || !back) return null;
  const ratio = contrastRatio(luminance(flatten(front, back)), luminance(back));
  return {
    ratio,
    passesText: ratio >= MIN_TEXT_CONTRAST,
    passesLarge: ratio >= MIN_LARGE_TEXT_CONTRAST,
  };
}

/** From 1 (the same) to 21 (black on white), as the Web Content Accessibility Guidelines define it for two luminances. */
export function contrastRatio(one: number, other: number): number {
  return (Math.max(one, other) + 0.05) / (Math.min(one, other) + 0.05);
}

/** Of the colour as it is drawn, in whole steps of each channel. */
export function luminance({ r, g, b }: Rgba): number {
  const linear = (channel: number) => {
    const value = Math.round(channel) / 255;
    return value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
  };
  return 0.2126 * linear(r) + 0.7152 * linear(g) + 0.0722 * linear(b);
}

function lightness({ r, g, b }: Rgba): number {
  return (Math.max(r, g, b) + Math.min(r, g, b)) / 510;
}

function towards(color: Rgba, end: Rgba, amount: number, distance: number): Rgba {
  if (distance <= 0) return color;
  return mix(color, withAlpha(end, color.a), Math.min(1, amount / distance));
}

function parseHex(digits: string): Rgba {
  const size = digits.length > 4 ? 2 : 1;
  const channel = (index: number) => {
    const part = digits.slice(index * size, (index + 1) * size);
    return Number.parseInt(size === 1 ? part + part : part || 'ff', 16);
  };
  return { r: channel(0), g: channel(1), b: channel(2), a: digits.length % 4 === 0 ? channel(3) / 255 : 1 };
}

function rgbFunctionPattern(): RegExp {
  const number = String.raw`([-+]?\d*\.?\d+)`;
  const commas = String.raw`${number}\s*,\s*${number}\s*,\s*${number}(?:\s*,\s*${number})?`;
  const blanks = String.raw`${number}\s+${number}\s+${number}(?:\s*/\s*${number})?`;
  return new RegExp(String.raw`^rgba?\(\s*(?:${commas}|${blanks})\s*\)$`);
}

function clamp(value: number, max: number): number {
  return Math.min(max, Math.max(0, value));
}
