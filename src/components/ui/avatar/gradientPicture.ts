/** The hundred gradient pictures. Each number produces a gradient between two hues, with a soft light over it. */
export const GRADIENT_PICTURES = 100;

export type GradientPicture = {
  from: string;
  to: string;
  light: string;
  /** Where the gradient ends, in a view box of 1 by 1. It starts at the opposite point. */
  end: readonly [x: number, y: number];
  lightAt: readonly [x: number, y: number];
};

/**
 * Steps of this angle come close to an earlier hue only after a long time, so neighbours in the list look
 * different.
 */
const GOLDEN_ANGLE = 137.508;
const HUE_STEPS = [50, -45, 65, -60, 30];

export function gradientPicture(number: number): GradientPicture {
  const hue = (number * GOLDEN_ANGLE) % 360;
  const step = HUE_STEPS[number % HUE_STEPS.length] ?? 0;
  const angle = (number * 0.9) % (2 * Math.PI);
  const [x, y] = [Math.cos(angle) / 2, Math.sin(angle) / 2];
  return {
    from: oklch(0.8, 0.13, hue),
    to: oklch(deepLightness(hue + step), 0.19, hue + step),
    light: oklch(0.93, 0.08, hue - step / 2),
    end: [0.5 + x, 0.5 + y],
    lightAt: [0.5 - x * 0.6, 0.5 - y * 0.6],
  };
}

/** Deep blues glow, while a deep yellow turns brown, so the hues around yellow stay lighter. */
function deepLightness(hue: number): number {
  return 0.54 + 0.2 * Math.max(0, Math.cos(((hue - 85) * Math.PI) / 180));
}

/** A colour in the OKLCH space, in which all hues of one lightness look equally bright. */
function oklch(lightness: number, chroma: number, hue: number): string {
  const angle = (hue * Math.PI) / 180;
  const [a, b] = [chroma * Math.cos(angle), chroma * Math.sin(angle)];
  const l = (lightness + 0.3963377774 * a + 0.2158037573 * b) ** 3;
  const m = (lightness - 0.1055613458 * a - 0.0638541728 * b) ** 3;
  const s = (lightness - 0.0894841775 * a - 1.291485548 * b) ** 3;
  const channels = [
    4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
    -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
    -0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s,
  ].map((linear) => {
    const light = Math.min(1, Math.max(0, linear));
    return Math.round(255 * (light <= 0.0031308 ? 12.92 * light : 1.055 * light ** (1 / 2.4) - 0.055));
  });
  return `rgb(${channels.join(', ')})`;
}
