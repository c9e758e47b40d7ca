/** A user's own theme as it is stored, exported and imported. */
import { z } from 'zod';
import { isValidColor } from './colorMath';
import { FONT_CHOICES } from './themeTypes';

/** A picture lies in the spec as a data URI. */
export const MAX_CHAT_IMAGE_CHARS = 4_000_000;

/** Id of the theme that the editor makes. */
export const CUSTOM_THEME_ID = 'custom:local';

const color = z.string().refine(isValidColor, 'theme-color');

export const ChatBackgroundSchema = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('solid'), color }),
  z.object({
    kind: z.literal('gradient'),
    from: color,
    to: color,
    /** Degrees; 180 runs from top to bottom. */
    angle: z.number().min(0).max(360).default(180),
  }),
  z.object({
    kind: z.literal('image'),
    uri: z.string().min(1).max(MAX_CHAT_IMAGE_CHARS),
    /** Opacity of a black veil over the image. */
    dim: z.number().min(0).max(1).default(0),
  }),
]);
export type ChatBackground = z.infer<typeof ChatBackgroundSchema>;

export const ThemeVariantSchema = z.object({
  accent: color.optional(),
  background: color.optional(),
  foreground: color.optional(),
  /** Above 0 secondary text and dividers stand out more, below 0 less. */
  contrast: z.number().int().min(-2).max(2).optional(),
  chat: ChatBackgroundSchema.optional(),
  /** Single tokens by their path in the theme, such as "colors.accent.base". */
  overrides: z.record(z.string(), color).optional(),
});
export type ThemeVariant = z.infer<typeof ThemeVariantSchema>;

const identity = { id: z.string().min(1), name: z.string().min(1) };

const sharedChoices = {
  fontUi: z.enum(FONT_CHOICES).optional(),
  fontMono: z.enum(FONT_CHOICES).optional(),
  translucentSidebar: z.boolean().optional(),
};

export const ThemeSpecSchema = z
  .object({
    ...identity,
    light: ThemeVariantSchema.optional(),
    dark: ThemeVariantSchema.optional(),
    ...sharedChoices,
  })
  .refine((spec) => spec.light !== undefined || spec.dark !== undefined, 'theme-appearance');
export type ThemeSpec = z.infer<typeof ThemeSpecSchema>;

const LegacySpecSchema = ThemeVariantSchema.extend({
  ...identity,
  ...sharedChoices,
  base: z.enum(['light', 'dark']),
});

/** Reads the older form too; null when the value is neither. */
export function parseThemeSpec(value: unknown): ThemeSpec | null {
  const parsed = ThemeSpecSchema.safeParse(value);
  return parsed.success ? parsed.data : migrateLegacySpec(value);
}

/** The older form had one set of choices, which now holds for both appearances. */
export function migrateLegacySpec(value: unknown): ThemeSpec | null {
  const legacy = LegacySpecSchema.safeParse(value);
  if (!legacy.success) return null;
  const { id, name, base: _base, fontUi, fontMono, translucentSidebar, ...variant } = legacy.data;
  return {
    id,
    name,
    light: variant,
    dark: ThemeVariantSchema.parse(variant),
    ...(fontUi !== undefined && { fontUi }),
    ...(fontMono !== undefined && { fontMono }),
    ...(translucentSidebar !== undefined && { translucentSidebar }),
  };
}

export function serializeThemeSpec(spec: ThemeSpec): string {
  return JSON.stringify(spec, null, 2);
}

/** What the theme editor begins with. */
export function emptySpec(): ThemeSpec {
  return { id: CUSTOM_THEME_ID, name: '自定义', light: {}, dark: {} };
}
