/** The rules of the theme editor: how each edit changes the theme. */
import { t } from '@/text';
import {
  type ChatBackground,
  CUSTOM_THEME_ID,
  emptySpec,
  type ThemeSpec,
  type ThemeVariant,
} from '@/theme/themeSpec';
import type { Appearance, ThemeColors } from '@/theme/themeTypes';
import { variantFor, withVariant } from '@/theme/themeVariants';
import { PRESET_ID_PREFIX } from './themePresets';

/**
 * Both appearances use this one list, so a change here alters the accents of the light and the
 * dark editor.
 */
const ACCENTS = [
  '#111111',
  '#ffffff',
  '#1d4ed8',
  '#0891b2',
  '#2f7d4f',
  '#d97706',
  '#dc2626',
  '#7c3aed',
  '#c7508b',
  '#8a5a2b',
];

/**
 * `as const` turns the lists written here into readonly literals, but it doesn't reach into
 * `ACCENTS`, which keeps the type `string[]`.
 */
export const THEME_SWATCHES = {
  light: {
    accent: ACCENTS,
    background: ['#ffffff', '#faf6ef', '#f7faf7', '#f2f2f7', '#eef1f6'],
    foreground: ['#000000', '#1c1c1e', '#2b2620', '#233044'],
  },
  dark: {
    accent: ACCENTS,
    background: ['#000000', '#0f0f0f', '#111722', '#1c1c1e', '#211d18'],
    foreground: ['#ffffff', '#f2f2f2', '#e6ebf5', '#ece3d5'],
  },
} as const;

/**
 * With neither a draft nor a saved theme, each call builds a new object, so don't compare the
 * result by identity.
 */
export function editedThemeSpec(draft: ThemeSpec | null, saved: ThemeSpec | null): ThemeSpec {
  return draft ?? saved ?? { ...emptySpec(), name: t('settingsUi.custom') };
}

/** A modified preset becomes the user's own theme, and keeps the preset's name. */
export function asCustomSpec(spec: ThemeSpec): ThemeSpec {
  // Any other id passes through, and the same object is returned.
  return spec.id.startsWith(PRESET_ID_PREFIX) ? { ...spec, id: CUSTOM_THEME_ID } : spec;
}

/**
 * The patch is spread last, so a key that is present with the value `undefined` clears that field,
 * and absent keys keep theirs.
 */
export function patchVariant(spec: ThemeSpec, appearance: Appearance, patch: ThemeVariant): ThemeSpec {
  return asCustomSpec(withVariant(spec, appearance, { ...variantFor(spec, appearance), ...patch }));
}

/**
 * Copies the opposite appearance without checking that this one is really missing. The copy is
 * shallow, so a nested `chat` object is shared by both variants and must not be mutated.
 */
export function fillMissingVariant(spec: ThemeSpec, appearance: Appearance): ThemeSpec {
  const other = variantFor(spec, appearance === 'dark' ? 'light' : 'dark');
  return asCustomSpec(withVariant(spec, appearance, { ...other }));
}

const FIRST_IMAGE_DIM = 0.2;

/** Returns the initial value for a kind of background. Choosing the current kind again also resets it. */
export function chatBackgroundOf(
  kind: 'none' | 'solid' | 'gradient',
  { chat, surfaceHigh }: ThemeColors,
): ChatBackground | undefined {
  // There is no default case: a new kind in the parameter's type makes the compiler report a
  // missing return.
  switch (kind) {
    case 'none':
      return undefined;
    case 'solid':
      return { kind, color: chat.backdrop };
    case 'gradient':
      return { kind, from: chat.backdrop, to: surfaceHigh, angle: 180 };
  }
}

/**
 * An image with a dimming of 0.6 passes 0.6 on to its successor. After a colour, a gradient or
 * nothing, 0.2 applies.
 */
export function withPickedImage(chat: ChatBackground | undefined, uri: string): ChatBackground {
  return { kind: 'image', uri, dim: chat?.kind === 'image' ? chat.dim : FIRST_IMAGE_DIM };
}
