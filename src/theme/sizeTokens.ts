export type TypeToken = { fontSize: number; lineHeight: number };

/** The type scale. Screens add a family from `Typography` and a colour. */
export function createTypographyTokens(compact: boolean) {
  const size = (fontSize: number, lineHeight: number): TypeToken => ({ fontSize, lineHeight });
  const chat = compact ? size(15, 22) : size(17, 26);
  const secondary = size(14, 20);
  return {
    hero: size(38, 46),
    display: size(28, 34),
    title: compact ? size(20, 26) : size(20, 28),
    heading: compact ? size(17, 23) : size(17, 24),
    body: compact ? size(15, 22) : size(16, 24),
    chat,
    sessionTitle: chat,
    input: compact ? size(16, 24) : size(17, 26),
    secondary,
    bodySmall: secondary,
    label: compact ? size(13, 18) : size(14, 20),
    caption: compact ? size(12, 16) : size(12, 18),
    code: size(14, 21),
  };
}

/** Every size the screens use, in layout units. */
export const ui = {
  type: createTypographyTokens(false),
  space: { 1: 4, 2: 8, 3: 12, 4: 16, 5: 20, 6: 24, 8: 32, 10: 40 },
  radius: { control: 12, card: 16, dialog: 24, pill: 999 },
  control: { compact: 32, default: 40, input: 44, large: 48 },
  content: { reading: 800, wide: 980, pageMaxWidth: 980, dialog: 440, dialogWide: 600 },
} as const;
