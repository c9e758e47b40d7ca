/**
 * The colours of words. A state's own colour suits an icon, but is mostly too pale for text. As ink it has the same hue in
 * the nearest shade that can be read.
 */
import { rememberEach } from '@/utils/remember';
import {
  contrastRatio,
  darken,
  flatten,
  formatColor,
  lighten,
  luminance,
  MIN_TEXT_CONTRAST,
  parseColor,
  type Rgba,
} from './colorMath';
import type { Ink, Theme, ThemeColors } from './themeTypes';

type Tokens = Omit<ThemeColors, 'ink'>;

/** Shades that are tried between a colour and black, and as many between it and white. */
const SHADES = 100;

/** Adds the ink to a theme, for which its other colours must be final. */
export function withInk(theme: Omit<Theme, 'colors'> & { colors: Tokens }): Theme {
  return { ...theme, colors: { ...theme.colors, ink: inksOf(theme.colors) } };
}

/**
 * The ink of a colour that is no token, such as a plugin's. Only for components: in browsers, `StyleSheet.create` gets the
 * names of CSS variables in place of colours.
 */
export function inkOf(color: string, colors: Tokens): string {
  const { pages, inks } = foundInks(colors);
  const ink = inks.get(color) ?? findInk(color, pages);
  inks.set(color, ink);
  return ink;
}

/** The ink for one background, such as a button's. Also gives the fill on which a text of the background's colour can be read. */
export function inkOn(color: string, background: string): string {
  const page = parseColor(background);
  return page ? findInk(color, [luminance(page)]) : color;
}

const foundInks = rememberEach((colors: Tokens) => ({
  pages: hardestPages(colors),
  inks: new Map<string, string>(),
}));

/** The luminances of the pages on which words are the hardest to read. */
function hardestPages({ accent, chat, groupped, surfaceHighest, surfaceRipple }: Tokens): number[] {
  const conversation = [chat.backdrop, chat.scrim];
  const pages = [
    [...conversation, chat.panel],
    [...conversation, chat.composerBackground],
    // A message of the user's.
    [...conversation, accent.subtle],
    [surfaceHighest],
    // A secondary button.
    [groupped.card, surfaceRipple],
  ];
  return pages.flatMap((layers) => {
    const [ground, ...above] = layers.flatMap((layer) => parseColor(layer) ?? []);
    return ground ? luminance(above.reduce((below, layer) => flatten(layer, below), ground)) : [];
  });
}

/** A user's theme can have light and dark pages at once. The ink is then the shade that reads best on the worst of them. */
function findInk(color: string, pages: readonly number[]): string {
  const from = parseColor(color);
  if (!from) return color;
  const leastContrast = (shade: Rgba) => {
    const light = luminance(shade);
    return Math.min(...pages.map((page) => contrastRatio(light, page)));
  };
  let ink = color;
  let contrast = leastContrast(from);
  for (let step = 1; step <= SHADES && contrast < MIN_TEXT_CONTRAST; step++) {
    for (const shade of [darken(from, step / SHADES), lighten(from, step / SHADES)]) {
      const reached = leastContrast(shade);
      if (reached > contrast) [ink, contrast] = [formatColor(shade), reached];
    }
  }
  return ink;
}

function inksOf(colors: Tokens): Ink {
  const { accent, radio, box, status, permission } = colors;
  const ink = (color: string) => inkOf(color, colors);
  const group = <Token extends string>(tokens: Record<Token, string>): Record<Token, string> => {
    const readable = { ...tokens };
    for (const token in readable) readable[token] = ink(readable[token]);
    return readable;
  };
  return {
    textDestructive: ink(colors.textDestructive),
    textLink: ink(colors.textLink),
    warningCritical: ink(colors.warningCritical),
    warning: ink(colors.warning),
    success: ink(colors.success),
    gitAddedText: ink(colors.gitAddedText),
    gitRemovedText: ink(colors.gitRemovedText),
    accent: { base: ink(accent.base) },
    radio: { active: ink(radio.active) },
    box: { warning: { text: ink(box.warning.text) }, error: { text: ink(box.error.text) } },
    status: group(status),
    permission: group(permission),
  };
}
