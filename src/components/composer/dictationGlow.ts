/** The glow around a text field into which the user is dictating: rings outside of it that fade outwards. */
const RING_WIDTH = 3;

const GLOW = {
  dark: { color: '#60a5ff', opacities: [0.22, 0.12, 0.06] },
  light: { color: '#1677ff', opacities: [0.16, 0.08, 0.04] },
};

export type DictationGlow = {
  color: string;
  rings: readonly { inset: number; width: number; opacity: number }[];
};

export function dictationGlow(dark: boolean): DictationGlow {
  const { color, opacities } = dark ? GLOW.dark : GLOW.light;
  return {
    color,
    rings: opacities.map((opacity, index) => ({
      inset: -RING_WIDTH * (index + 1),
      width: RING_WIDTH,
      opacity,
    })),
  };
}
