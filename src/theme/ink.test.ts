import { expect, test } from 'vitest';
import { judgeContrast, parseColor } from './colorMath';
import { rgbToHsv } from './colorPicking';
import { darkTheme } from './darkTheme';
import { inkOn } from './ink';
import { lightTheme } from './lightTheme';
import { resolveTheme } from './resolveTheme';

const hue = (text: string) => rgbToHsv(parseColor(text) ?? expect.fail(text)).h;

test.each([
  ['a pale green on white', '#34C759', '#ffffff'],
  ['an orange on a grey panel', '#FF9500', '#EAEAEC'],
  ['a deep red on black', '#8B0000', '#0f0f0f'],
])('%s keeps its hue, and changes no more than reading needs', (_case, color, background) => {
  const ink = inkOn(color, background);
  const ratio = judgeContrast(ink, background)?.ratio ?? 0;
  expect(ratio).toBeGreaterThanOrEqual(4.5);
  expect(ratio).toBeLessThan(4.7);
  expect(Math.abs(hue(ink) - hue(color))).toBeLessThan(3);
});

test('what can be read stays as it is', () => {
  expect(inkOn('#1D4ED8', '#ffffff')).toBe('#1D4ED8');
});

const own = { id: 'mine', name: 'Mine', dark: { overrides: { 'colors.success': '#004400' } } };

test.each([
  ['light', lightTheme],
  ['dark', darkTheme],
  ["user's", resolveTheme(own, 'dark')],
])('in the %s theme, the words of states can be read on every page', (_name, { colors }) => {
  const { ink, groupped, chat, surface, surfaceHighest } = colors;
  const words = [ink.success, ink.warningCritical, ink.textDestructive, ink.textLink, ink.status.connecting];
  const pages = [surface, surfaceHighest, groupped.background, groupped.card, chat.panel, chat.userBubble];
  const faint = words.flatMap((color) => pages.filter((page) => !judgeContrast(color, page)?.passesText));
  expect(faint).toEqual([]);
});
