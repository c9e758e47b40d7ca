import { expect, test } from 'vitest';
import { THEME_PRESETS } from '@/components/settings/theme/themePresets';
import { judgeContrast, parseColor } from './colorMath';
import { rgbToHsv } from './colorPicking';
import { darkTheme } from './darkTheme';
import { inkOf } from './ink';
import { lightTheme } from './lightTheme';
import { resolveTheme } from './resolveTheme';
import type { ThemeVariant } from './themeSpec';
import type { ThemeColors } from './themeTypes';

const pagesOf = ({ surface, surfaceHighest, groupped, chat }: ThemeColors) => [
  surface,
  surfaceHighest,
  groupped.background,
  groupped.card,
  chat.composerBackground,
  chat.panel,
];

/** On the page where it is the lowest. */
const contrastOf = (ink: string, colors: ThemeColors) =>
  Math.min(...pagesOf(colors).map((page) => judgeContrast(ink, page)?.ratio ?? 0));

const hue = (text: string) => rgbToHsv(parseColor(text) ?? expect.fail(text)).h;

test.each([
  ['a pale green', '#34C759', lightTheme],
  ['an orange', '#FF9500', lightTheme],
  ['a deep red', '#8B0000', darkTheme],
])('%s keeps its hue, and changes no more than reading needs', (_case, color, { colors }) => {
  const ink = inkOf(color, colors);
  expect(contrastOf(ink, colors)).toBeGreaterThanOrEqual(4.5);
  expect(contrastOf(ink, colors)).toBeLessThan(5.5);
  expect(Math.abs(hue(ink) - hue(color))).toBeLessThan(3);
});

test('what can be read stays as it is', () => {
  expect(inkOf('#1D4ED8', lightTheme.colors)).toBe('#1D4ED8');
});

const included = THEME_PRESETS.flatMap(({ spec }) =>
  (['light', 'dark'] as const).flatMap((appearance) =>
    spec[appearance]
      ? { name: `${spec.id} ${appearance}`, colors: resolveTheme(spec, appearance).colors }
      : [],
  ),
);

const ownTheme = (name: string, light: ThemeVariant) => ({
  name,
  colors: resolveTheme({ id: 'own', name, light }, 'light').colors,
});

test.each([
  ...included.map((theme) => ({ ...theme, least: 4.5 })),
  { ...ownTheme('with a changed colour', { overrides: { 'colors.success': '#ccffcc' } }), least: 4.5 },
  // No colour can be read better on all of these pages at once.
  { ...ownTheme('with dark pages and white cards', { background: '#202020' }), least: 3.5 },
  { ...ownTheme('with grey pages and white cards', { background: '#808080' }), least: 3.5 },
])('in the theme $name, the words of states can be read on every page', ({ colors, least }) => {
  const { ink } = colors;
  const words = [ink.success, ink.warningCritical, ink.textDestructive, ink.textLink, ink.status.connecting];
  for (const word of words) expect(contrastOf(word, colors)).toBeGreaterThanOrEqual(least);
});
