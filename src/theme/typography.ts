import { Platform, type TextStyle } from 'react-native';
import { isDesktopWeb } from '@/platform/desktopWeb';
import { createListeners } from '@/utils/listeners';
import { FONT_CHOICES, type FontChoice, type ThemeFonts } from './themeTypes';

export type FontFace = 'regular' | 'italic' | 'semiBold';

export type FontStyle = Pick<TextStyle, 'fontFamily' | 'fontStyle' | 'fontWeight'>;

export const FontWeights = { regular: '400', semiBold: '600', bold: '700' } as const;

const UI_FAMILY: Record<FontFace, string> = {
  regular: 'IBMPlexSans-Regular',
  italic: 'IBMPlexSans-Italic',
  semiBold: 'IBMPlexSans-SemiBold',
};

const MONO_FAMILY: Record<FontFace, string> = {
  regular: 'IBMPlexMono-Regular',
  italic: 'IBMPlexMono-Italic',
  semiBold: 'IBMPlexMono-SemiBold',
};

const NEEDS_WEIGHT = Platform.OS === 'web';

let chosen: ThemeFonts = { ui: null, mono: null };
const listeners = createListeners('theme fonts');

export function setThemeFonts(ui: unknown, mono: unknown): void {
  const next = { ui: fontChoice(ui), mono: fontChoice(mono) };
  if (next.ui === chosen.ui && next.mono === chosen.mono) return;
  chosen = next;
  listeners.emit();
}

/** The current fonts, as a new record whenever they change. */
export function themeFonts(): ThemeFonts {
  return chosen;
}

export function onThemeFontsChange(listener: () => void): () => void {
  return listeners.subscribe(listener);
}

/**
 * The font family of every text. Each call reads the current fonts, so a style sheet that uses one must also read a
 * colour of the theme: only then does the style runtime create the style again when the fonts change.
 */
export const Typography = {
  default: (face: FontFace = 'regular'): FontStyle =>
    usesPlatformFont(chosen.ui, 'system') ? platformFace(undefined, face) : { fontFamily: UI_FAMILY[face] },
  mono: (face: FontFace = 'regular'): FontStyle =>
    usesPlatformFont(chosen.mono, 'mono-system')
      ? platformFace('monospace', face)
      : { fontFamily: MONO_FAMILY[face] },
  header: (): FontStyle => Typography.default('semiBold'),
  body: (): FontStyle => Typography.default('regular'),
  logo: (): FontStyle => ({ fontFamily: 'BricolageGrotesque-Bold' }),
  legacy: {
    spaceMono: (): FontStyle => ({ fontFamily: 'SpaceMono' }),
    systemMono: (): FontStyle => ({ fontFamily: 'monospace' }),
  },
};

/**
 * The semibold interface font, whichever that is. The platform's own font has no semibold family to name and needs the
 * weight. So do browsers for characters that a family lacks, such as Chinese ones. Phones would embolden a family that
 * is semibold already once more.
 */
export function semiBoldText(): FontStyle {
  const style = Typography.default('semiBold');
  return style.fontFamily && !NEEDS_WEIGHT ? style : { ...style, fontWeight: FontWeights.semiBold };
}

/** The same for the monospaced font. */
export function semiBoldMono(): FontStyle {
  const style = Typography.mono('semiBold');
  const isSemiBold = style.fontFamily === MONO_FAMILY.semiBold;
  return isSemiBold && !NEEDS_WEIGHT ? style : { ...style, fontWeight: FontWeights.semiBold };
}

function usesPlatformFont(choice: FontChoice | null, platformChoice: FontChoice): boolean {
  return choice === platformChoice || (choice === null && isDesktopWeb());
}

/** A family that is present but undefined clears one that an earlier part of the same style has set. */
function platformFace(fontFamily: string | undefined, face: FontFace): FontStyle {
  return face === 'italic' ? { fontFamily, fontStyle: 'italic' } : { fontFamily };
}

function fontChoice(value: unknown): FontChoice | null {
  return FONT_CHOICES.find((choice) => choice === value) ?? null;
}
