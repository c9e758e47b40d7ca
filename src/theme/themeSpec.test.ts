import { expect, test, vi } from 'vitest';
import { MAX_CHAT_IMAGE_CHARS, parseThemeSpec, serializeThemeSpec } from './themeSpec';
import { explainThemeSpecErrors } from './themeSpecErrors';
import { forcedAppearance } from './themeVariants';

vi.mock('@/text', () => ({ t: (key: string) => `words for ${key}` }));

const named = { id: 'mine', name: 'Mine' };

test('a spec keeps the known members and gains the defaults; its export reads back the same', () => {
  const spec = parseThemeSpec({
    ...named,
    unknown: 1,
    light: {
      chat: { kind: 'gradient', from: '#fff', to: '#000' },
      overrides: { 'colors.text': 'rgb(1,2,3)' },
    },
    fontMono: 'mono-system',
  });
  expect(spec).toEqual({
    ...named,
    light: {
      chat: { kind: 'gradient', from: '#fff', to: '#000', angle: 180 },
      overrides: { 'colors.text': 'rgb(1,2,3)' },
    },
    fontMono: 'mono-system',
  });
  expect(forcedAppearance(spec)).toBe('light');
  expect(parseThemeSpec(JSON.parse(serializeThemeSpec(spec ?? expect.fail())))).toEqual(spec);
});

test('the older form serves both appearances, each with its own copy', () => {
  const overrides = { 'colors.text': '#111111' };
  const spec = parseThemeSpec({ ...named, base: 'dark', accent: '#ff0000', overrides, fontUi: 'plex' });
  const variant = { accent: '#ff0000', overrides };
  expect(spec).toStrictEqual({ ...named, light: variant, dark: variant, fontUi: 'plex' });
  expect(spec?.light?.overrides).not.toBe(spec?.dark?.overrides);
});

test.each([
  ['no appearance', { ...named, fontUi: 'system' }],
  ['no name', { id: 'mine', light: {} }],
  ['a colour by name', { ...named, light: { accent: 'red' } }],
  ['half a step of contrast', { ...named, dark: { contrast: 0.5 } }],
  [
    'too large a picture',
    { ...named, dark: { chat: { kind: 'image', uri: 'x'.repeat(MAX_CHAT_IMAGE_CHARS + 1) } } },
  ],
  ['no object', 'theme'],
])('refuses %s, and says why', (_fault, value) => {
  expect(parseThemeSpec(value)).toBeNull();
  expect(explainThemeSpecErrors(value)).toHaveLength(1);
});

test('a fault is named by its path and in the words of the interface', () => {
  expect(explainThemeSpecErrors({ ...named, light: { accent: 'red' } })).toEqual([
    'light.accent: words for i18nFinal.themeColor',
  ]);
  expect(explainThemeSpecErrors(named)).toEqual(['words for i18nFinal.themeAppearance']);
  expect(explainThemeSpecErrors({ ...named, light: {} })).toEqual([]);
});
