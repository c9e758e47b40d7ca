import { describe, expect, test } from 'vitest';
import { parseColor } from './colorMath';
import { darkTheme } from './darkTheme';
import { lightTheme } from './lightTheme';
import { resolveTheme } from './resolveTheme';
import type { ThemeSpec, ThemeVariant } from './themeSpec';

const spec = (variant: ThemeVariant, shared: Partial<ThemeSpec> = {}): ThemeSpec => ({
  id: 'mine',
  name: 'Mine',
  light: variant,
  dark: variant,
  ...shared,
});
const brightness = (color: string) => {
  const { r, g, b } = parseColor(color) ?? expect.fail(color);
  return (r + g + b) / 3;
};

test('without a choice for the appearance the built-in theme itself is drawn', () => {
  expect(resolveTheme(null, 'dark')).toBe(darkTheme);
  expect(resolveTheme(spec({ contrast: 0 }), 'light')).toBe(lightTheme);
  expect(resolveTheme({ id: 'mine', name: 'Mine', light: { accent: '#ff0000' } }, 'dark')).toBe(darkTheme);
});

test('a font choice also reaches the appearance that the theme says nothing about', () => {
  const theme = resolveTheme({ id: 'mine', name: 'Mine', light: {}, fontUi: 'system' }, 'dark');
  expect(theme.fonts).toEqual({ ui: 'system', mono: null });
  expect(theme.colors.chat.backdrop).toBe(darkTheme.colors.surface);
});

test('the accent reaches every control that is drawn in it, and steps towards the middle', () => {
  const light = resolveTheme(spec({ accent: '#3366CC' }), 'light').colors;
  const dark = resolveTheme(spec({ accent: '#3366CC' }), 'dark').colors;
  expect(light.accent).toMatchObject({ base: '#3366cc', on: '#FFFFFF', subtle: 'rgba(51, 102, 204, 0.14)' });
  expect([
    light.button.primary.background,
    light.radio.active,
    light.radio.dot,
    light.overlay.focusRing,
    light.switch.track.active,
  ]).toEqual(Array(5).fill('#3366cc'));
  expect(light.button.primary.tint).toBe('#FFFFFF');
  expect(brightness(light.accent.pressed)).toBeGreaterThan(brightness(light.accent.hover));
  expect(brightness(light.accent.hover)).toBeGreaterThan(brightness('#3366cc'));
  expect(brightness(dark.accent.pressed)).toBeLessThan(brightness(dark.accent.hover));
  expect(brightness(dark.accent.hover)).toBeLessThan(brightness('#3366cc'));
});

test('panels keep their distance from a new background, in the conversation and on list pages', () => {
  const { surfaceHigh, surfaceHighest, surfacePressed, chat, groupped, text } = resolveTheme(
    spec({ background: '#303030', foreground: '#eeeeee' }),
    'dark',
  ).colors;
  expect({ surfaceHigh, surfaceHighest, surfacePressed }).toEqual({
    surfaceHigh: '#2f2f2f',
    surfaceHighest: '#414141',
    surfacePressed: '#474747',
  });
  expect(chat).toMatchObject({
    backdrop: '#303030',
    composerBackground: '#515151',
    panelLow: '#3b3b3b',
    panel: '#474747',
    agentText: text,
  });
  expect(groupped).toMatchObject({ listPage: '#303030', listCard: '#3b3b3b', listCardRaised: '#474747' });
});

test.each([
  [2, 'the text', '#37343c', '#b2b2b2'],
  [-1, 'the page', '#5f5b64', '#ededed'],
])(
  'contrast %i moves secondary text and dividers towards %s',
  (contrast, _target, textSecondary, divider) => {
    expect(resolveTheme(spec({ contrast }), 'light').colors).toMatchObject({ textSecondary, divider });
  },
);

describe('the conversation backdrop', () => {
  test('a gradient is veiled, and list pages follow', () => {
    const { chat, groupped } = resolveTheme(
      spec({ chat: { kind: 'gradient', from: '#102030', to: '#405060', angle: 180 } }),
      'dark',
    ).colors;
    expect(chat).toMatchObject({
      backdrop: '#102030',
      scrim: 'rgba(0, 0, 0, 0.45)',
      composerBackground: 'rgba(0, 0, 0, 0.45)',
      userBubble: darkTheme.colors.chat.userBubble,
    });
    expect(groupped).toMatchObject({
      listPage: chat.backdrop,
      listCard: chat.panelLow,
      listCardRaised: chat.panel,
    });
  });

  test('behind a picture lies the surface', () => {
    const picture: ThemeVariant = { background: '#fafafa', chat: { kind: 'image', uri: 'data:,', dim: 0 } };
    expect(resolveTheme(spec(picture), 'light').colors.chat.backdrop).toBe('#fafafa');
  });
});

test('an opaque sidebar shows the colours that were seen through it', () => {
  const { sidebar, sidebarRowHover, sidebarRowSelected } = resolveTheme(
    spec({}, { translucentSidebar: false }),
    'dark',
  ).colors;
  expect(sidebar).toMatchObject({ card: '#2c2c2c', rowHover: '#3a3a3a', rowSelected: '#3a3a3a' });
  expect([sidebarRowHover, sidebarRowSelected]).toEqual(['#3a3a3a', '#3a3a3a']);
});

describe('overrides', () => {
  test('replace one colour after all others were derived, and never touch the built-in theme', () => {
    const before = structuredClone(lightTheme);
    const overrides = { 'colors.accent.base': '#123456', 'colors.button.primary.tint': '#abcdef' };
    const { colors } = resolveTheme(spec({ accent: '#ff0000', overrides }), 'light');
    expect(colors.accent.base).toBe('#123456');
    expect(colors.button.primary).toMatchObject({ background: '#ff0000', tint: '#abcdef' });
    expect(lightTheme).toEqual(before);
  });

  test.each([
    'colors.nothing',
    'colors.nothing.base',
    'colors.accent',
    'colors.text.length',
    'colors.shadow.opacity',
    'colors.constructor',
    'dark',
    'fonts.ui',
    'palette.entity.0',
    '',
  ])('leave the theme as it is where "%s" holds no colour', (path) => {
    const shared = { fontUi: 'plex' } as const;
    expect(resolveTheme(spec({ overrides: { [path]: '#123456' } }, shared), 'light')).toEqual(
      resolveTheme(spec({}, shared), 'light'),
    );
  });
});
