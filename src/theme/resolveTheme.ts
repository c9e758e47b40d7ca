/** Derives a complete theme from a user's few choices, by shifting the built-in theme's colours with them. */
import {
  darken,
  flatten,
  formatColor,
  lighten,
  mix,
  parseColor,
  type Rgba,
  readableOn,
  withAlpha,
} from './colorMath';
import { darkTheme } from './darkTheme';
import { withInk } from './ink';
import { lightTheme } from './lightTheme';
import type { ChatBackground, ThemeSpec, ThemeVariant } from './themeSpec';
import type { Appearance, Theme, ThemeColors } from './themeTypes';

/** Share of the way to the foreground or background for each step of contrast. */
const CONTRAST_STEP = 0.12;

/** How far a raised surface stands off a base whose own colours can't be read. */
const RAISED_FALLBACK = { surfaceHigh: 0.04, surfaceHighest: 0.08, surfacePressed: 0.06 };

/** Translucent layers over a gradient or picture, which keep text legible. */
const VEILS = {
  dark: { scrim: 'rgba(0, 0, 0, 0.45)', panelLow: 'rgba(0, 0, 0, 0.32)', panel: 'rgba(0, 0, 0, 0.42)' },
  light: {
    scrim: 'rgba(255, 255, 255, 0.55)',
    panelLow: 'rgba(255, 255, 255, 0.50)',
    panel: 'rgba(255, 255, 255, 0.62)',
  },
};

export function resolveTheme(spec: ThemeSpec | null, appearance: Appearance): Theme {
  const base = appearance === 'dark' ? darkTheme : lightTheme;
  return spec ? resolveVariant(base, spec[appearance] ?? {}, spec) : base;
}

function resolveVariant(base: Theme, variant: ThemeVariant, spec: ThemeSpec): Theme {
  const accent = readColor(variant.accent);
  const background = readColor(variant.background);
  const foreground = readColor(variant.foreground);
  const { contrast = 0, chat: backdrop, overrides } = variant;
  const { fontUi, fontMono, translucentSidebar } = spec;
  const choices = [accent, background, foreground, backdrop, overrides, fontUi, fontMono, translucentSidebar];
  if (contrast === 0 && choices.every((choice) => choice === undefined)) return base;

  const colors = { ...base.colors };
  if (background) Object.assign(colors, raisedSurfaces(base, background));
  if (foreground) {
    colors.text = formatColor(foreground);
    colors.chat = { ...colors.chat, agentText: colors.text };
  }
  if (accent) Object.assign(colors, accentColors(base, accent));
  if (contrast !== 0) Object.assign(colors, nudgedContrast(base, contrast, background, foreground));
  colors.chat = chatColors(colors, base, backdrop);
  colors.groupped = {
    ...colors.groupped,
    listPage: colors.chat.backdrop,
    listCard: colors.chat.panelLow,
    listCardRaised: colors.chat.panel,
  };
  if (translucentSidebar === false) Object.assign(colors, opaqueSidebar(colors.sidebar));
  colors.userMessageBackground = colors.chat.userBubble;
  colors.userMessageText = colors.chat.userBubbleText;
  colors.agentMessageText = colors.chat.agentText;
  colors.agentEventText = colors.chat.eventText;

  let theme: Theme = { ...base, colors };
  for (const [path, color] of Object.entries(overrides ?? {})) {
    theme = replaceColor(theme, path.split('.'), color);
  }
  // The fonts come last: an override sets colours only, and a font choice is a text like them.
  return withInk({ ...theme, fonts: { ui: fontUi ?? base.fonts.ui, mono: fontMono ?? base.fonts.mono } });
}

function readColor(text: string | undefined): Rgba | undefined {
  return (text && parseColor(text)) || undefined;
}

function raisedSurfaces(base: Theme, background: Rgba): Partial<ThemeColors> {
  const raised = (token: keyof typeof RAISED_FALLBACK) => {
    const kept = sameOffset(base.colors[token], base.colors.surface, background);
    if (kept) return formatColor(kept);
    const step = base.dark ? lighten : darken;
    return formatColor(step(background, RAISED_FALLBACK[token]));
  };
  return {
    surface: formatColor(background),
    surfaceHigh: raised('surfaceHigh'),
    surfaceHighest: raised('surfaceHighest'),
    surfacePressed: raised('surfacePressed'),
  };
}

function accentColors({ dark, colors }: Theme, accent: Rgba): Partial<ThemeColors> {
  const step = dark ? darken : lighten;
  const base = formatColor(accent);
  const on = readableOn(accent);
  return {
    accent: {
      base,
      hover: formatColor(step(accent, 0.12)),
      pressed: formatColor(step(accent, 0.22)),
      on,
      subtle: formatColor(withAlpha(accent, 0.14)),
    },
    button: { ...colors.button, primary: { ...colors.button.primary, background: base, tint: on } },
    radio: { ...colors.radio, active: base, dot: base },
    overlay: { ...colors.overlay, focusRing: base },
    switch: { ...colors.switch, track: { ...colors.switch.track, active: base } },
  };
}

function nudgedContrast(
  { colors }: Theme,
  contrast: number,
  background = readColor(colors.surface),
  foreground = readColor(colors.text),
): Partial<ThemeColors> {
  if (!background || !foreground) return {};
  const target = contrast > 0 ? foreground : background;
  const nudged = (token: string) => {
    const color = parseColor(token);
    return color ? formatColor(mix(color, target, Math.abs(contrast) * CONTRAST_STEP)) : token;
  };
  return { textSecondary: nudged(colors.textSecondary), divider: nudged(colors.divider) };
}

function chatColors(
  { chat, surface }: ThemeColors,
  base: Theme,
  backdrop: ChatBackground | undefined,
): ThemeColors['chat'] {
  if (backdrop?.kind === 'gradient' || backdrop?.kind === 'image') {
    const veils = base.dark ? VEILS.dark : VEILS.light;
    return {
      ...chat,
      ...veils,
      composerBackground: veils.scrim,
      backdrop: backdrop.kind === 'gradient' ? backdrop.from : surface,
    };
  }
  const page = backdrop ? backdrop.color : surface;
  const color = parseColor(page);
  if (!color) return backdrop ? { ...chat, backdrop: page } : chat;
  const panel = (token: string) => formatColor(sameOffset(token, base.colors.surface, color) ?? color);
  return {
    ...chat,
    backdrop: page,
    composerBackground: panel(chat.composerBackground),
    panelLow: panel(chat.panelLow),
    panel: panel(chat.panel),
  };
}

function opaqueSidebar(sidebar: ThemeColors['sidebar']): Partial<ThemeColors> {
  const background = parseColor(sidebar.background);
  const selected = parseColor(sidebar.rowSelected);
  if (!background || !selected) return {};
  const card = parseColor(sidebar.card);
  const row = formatColor(flatten(selected, background));
  return {
    sidebar: {
      ...sidebar,
      card: card ? formatColor(flatten(card, background)) : sidebar.card,
      rowHover: row,
      rowSelected: row,
    },
    sidebarRowHover: row,
    sidebarRowSelected: row,
  };
}

/** Makes the new colour lighter or darker by as much as the token differs from the built-in surface. */
function sameOffset(token: string, surface: string, color: Rgba): Rgba | null {
  const from = parseColor(surface);
  const to = parseColor(token);
  if (!from || !to) return null;
  const offset = (to.r + to.g + to.b - from.r - from.g - from.b) / 3 / 255;
  return offset < 0 ? darken(color, -offset) : lighten(color, offset);
}

/** Copies what it changes, and leaves a theme that has no colour at the path as it is. */
function replaceColor<T extends object>(tree: T, [name = '', ...rest]: string[], color: string): T {
  if (Array.isArray(tree) || !Object.hasOwn(tree, name)) return tree;
  const current: unknown = Reflect.get(tree, name);
  if (rest.length === 0) return typeof current === 'string' ? { ...tree, [name]: color } : tree;
  return typeof current === 'object' && current !== null
    ? { ...tree, [name]: replaceColor(current, rest, color) }
    : tree;
}
