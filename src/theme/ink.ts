/**
 * The colours of words. A state's own colour suits an icon, but is mostly too pale for text. As ink it has the same
 * hue, and is only as much darker, or lighter on a dark background, as reading needs.
 */
import { RecentMap } from '@/utils/RecentMap';
import { rememberEach } from '@/utils/remember';
import { darken, flatten, formatColor, judgeContrast, lighten, parseColor, readableOn } from './colorMath';
import type { Ink, Theme, ThemeColors } from './themeTypes';

const REMEMBERED_PAIRS = 500;
/** Halves the remaining range of lightness each time, down to less than one step of a channel. */
const SEARCH_STEPS = 8;

const inks = new RecentMap<string, string>(REMEMBERED_PAIRS);

/** Adds the ink to a theme, for which its other colours must be final. */
export function withInk(theme: Omit<Theme, 'colors'> & { colors: Omit<ThemeColors, 'ink'> }): Theme {
  return { ...theme, colors: { ...theme.colors, ink: inksOf(theme.colors) } };
}

/** The ink of a colour that is no token, such as a plugin's. */
export function inkOf(color: string, colors: Omit<ThemeColors, 'ink'>): string {
  return hardestPages(colors).reduce(inkOn, color);
}

/** What can be read on the panels of a conversation and on a secondary button can be read everywhere. */
const hardestPages = rememberEach(({ chat, groupped, surfaceRipple }: Omit<ThemeColors, 'ink'>) => {
  const [card, ripple] = [parseColor(groupped.card), parseColor(surfaceRipple)];
  const button = card && ripple ? formatColor(flatten(ripple, card)) : groupped.card;
  return [chat.panel, chat.composerBackground, button];
});

/** Also gives the fill on which a text of the background's colour can be read. */
export function inkOn(color: string, background: string): string {
  const pair = `${color} on ${background}`;
  const ink = inks.get(pair) ?? findInk(color, background);
  inks.set(pair, ink);
  return ink;
}

function findInk(color: string, background: string): string {
  const from = parseColor(color);
  const page = parseColor(background);
  if (!from || !page || judgeContrast(color, background)?.passesText) return color;
  const step = readableOn(page) === '#FFFFFF' ? lighten : darken;
  let ink = formatColor(step(from, 1));
  let [tooLittle, enough] = [0, 1];
  for (let search = 0; search < SEARCH_STEPS; search++) {
    const middle = (tooLittle + enough) / 2;
    const tried = formatColor(step(from, middle));
    if (judgeContrast(tried, background)?.passesText) [ink, enough] = [tried, middle];
    else tooLittle = middle;
  }
  return ink;
}

function inksOf(colors: Omit<ThemeColors, 'ink'>): Ink {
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
