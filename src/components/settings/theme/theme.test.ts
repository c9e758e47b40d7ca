/*
 * Checks the theme page's plain functions without drawing a component: presets, draft edits,
 * decoding of imported text, file names, image sizes and the shortening of pictures. Most cases
 * start from a real preset, fetched through `presetSpec`, and compare the whole resulting spec, so
 * an edit that touches an unrelated field fails too. Import is tested both with faulty texts and
 * as a round trip through `serializeThemeSpec`. The tests share only constants and don't depend on
 * their order.
 */
import { expect, test } from 'vitest';
import { uiFailureText } from '@/text/presentationFailure';
import { lightTheme } from '@/theme/lightTheme';
import { resolveTheme } from '@/theme/resolveTheme';
import { serializeThemeSpec, type ThemeSpec } from '@/theme/themeSpec';
import { decodeThemeJson } from './decodeThemeJson';
import { createImageShortener } from './shortenImages';
import {
  chatBackgroundOf,
  editedThemeSpec,
  fillMissingVariant,
  patchVariant,
  withPickedImage,
} from './themeDraft';
import { fitThemeImage, formatImageSize, storedImageBytes } from './themeImage';
import { isBuiltinSpec, presetById } from './themePresets';
import { themeFileName } from './themeTransfer';

/**
 * A wrong name ends the test here, because `expect.fail` throws. Its `never` type is also why the
 * result needs no check for undefined.
 */
function presetSpec(name: string): ThemeSpec {
  return presetById(`preset:${name}`)?.spec ?? expect.fail(`no preset ${name}`);
}

test('presets are found by id, and use the built-in values for everything that they do not set', () => {
  expect(presetById('custom:local')).toBeUndefined();
  // `toBe` compares identity: with no values of its own, the default preset must give the built-in
  // theme object itself, not an equal copy.
  expect(resolveTheme(presetSpec('default'), 'light')).toBe(lightTheme);
  // Forest sets no `foreground` in its light variant, so the text colour has to come from the
  // built-in theme.
  expect(resolveTheme(presetSpec('forest'), 'light').colors.text).toBe(lightTheme.colors.text);
  expect([null, presetSpec('default'), presetSpec('sepia')].map(isBuiltinSpec)).toEqual([true, true, false]);
});

test('a modified preset becomes a custom theme, and an imported theme is one already', () => {
  const sepia = presetSpec('sepia');
  // An explicit `undefined` clears the preset's chat background, whereas a key that is left out
  // would keep it.
  const changed = patchVariant(sepia, 'dark', { accent: '#123456', chat: undefined });
  expect(changed).toEqual({
    ...sepia,
    id: 'custom:local',
    dark: { ...sepia.dark, accent: '#123456', chat: undefined },
  });
  // `toEqual` treats an undefined key like a missing one, so the text is checked as well: the one
  // remaining "chat" is that of the light variant.
  expect(serializeThemeSpec(changed).match(/"chat"/g)).toHaveLength(1);
  expect(patchVariant({ ...sepia, id: 'mine' }, 'light', {}).id).toBe('mine');

  // Oled has no light variant, so its dark one is copied there.
  const oled = presetSpec('oled');
  expect(fillMissingVariant(oled, 'light')).toEqual({ ...oled, id: 'custom:local', light: oled.dark });
});

test('the editor shows the draft, else the saved theme, else an empty one', () => {
  const [draft, saved] = [presetSpec('oled'), presetSpec('sepia')];
  expect(editedThemeSpec(null, null)).toEqual({ id: 'custom:local', name: 'Custom', light: {}, dark: {} });
  expect([editedThemeSpec(draft, saved), editedThemeSpec(null, saved)]).toEqual([draft, saved]);
});

test('a new chat background has the colours of the built-in theme, and a new image keeps the dimming', () => {
  const { colors } = lightTheme;
  expect(chatBackgroundOf('gradient', colors)).toEqual({
    kind: 'gradient',
    from: '#ffffff',
    to: '#F8F8F8',
    angle: 180,
  });
  expect(chatBackgroundOf('none', colors)).toBeUndefined();
  // The background before was a solid colour, which has no dimming to keep, so the first image
  // starts at 0.2.
  const first = withPickedImage(chatBackgroundOf('solid', colors), 'a');
  expect(first).toEqual({ kind: 'image', uri: 'a', dim: 0.2 });
  expect(withPickedImage({ kind: 'image', uri: 'a', dim: 0.6 }, 'b')).toMatchObject({ uri: 'b', dim: 0.6 });
});

const named = { id: 'mine', name: 'Mine' };

// A string must equal the whole message. A pattern is used where only part of the wording is
// fixed, such as the start of a JSON parse error.
test.each<[string, string | RegExp]>([
  ['  \n', 'The content is empty'],
  ['{"id":', /^Could not parse the JSON: ./],
  ['42', /^[^:]+: ?.*object/],
  [JSON.stringify(named), 'A theme needs at least a light or a dark appearance'],
  [
    JSON.stringify({ ...named, dark: { accent: '#zz0000' } }),
    'dark.accent: A theme color must be a #hex or rgb()/rgba() color',
  ],
  [
    JSON.stringify({ ...named, dark: { chat: { kind: 'image', uri: 'https://a.example/seen.png' } } }),
    'dark.chat.uri: The image must be part of the theme itself, not an address',
  ],
])('the text %j is refused with an explanation', (text, fault) => {
  const decoded = decodeThemeJson(text);
  // A text that is accepted by mistake gives an empty list, which then fails against the one
  // expected message.
  const errors = decoded.ok ? [] : decoded.errors.map(uiFailureText);
  expect(errors).toEqual([typeof fault === 'string' ? fault : expect.stringMatching(fault)]);
});

test('an exported theme can be imported, and an older one applies to both appearances', () => {
  const spec = presetSpec('oled');
  expect(decodeThemeJson(serializeThemeSpec(spec))).toEqual({ ok: true, spec });
  // The colours of an older theme stand at the top level. They must end up in both variants, while
  // `base` and the unknown `extra` disappear.
  const old = decodeThemeJson(JSON.stringify({ ...named, base: 'dark', accent: '#112233', extra: 1 }));
  const variant = { accent: '#112233' };
  expect(old).toEqual({ ok: true, spec: { ...named, light: variant, dark: variant } });
});

test.each([
  ['My theme', 'My-theme'],
  ['🎨!', 'theme'],
  ['a - b', 'a---b'],
  ['x.y', 'x-y'],
  ['../../暖褐', '暖褐'],
  ['cafe\u0301', 'cafe'],
  ['暖'.repeat(300), '暖'.repeat(50)],
])('the theme %j is exported as %s', (name, file) => {
  expect(themeFileName({ ...named, name })).toBe(`${file}.norvo-theme.json`);
});

test('pictures are scaled to fit, and their size is shown in short', () => {
  expect(fitThemeImage({ width: 4000, height: 3000 })).toEqual({ width: 1920, height: 1440 });
  expect(fitThemeImage({ width: 800, height: 600 })).toEqual({ width: 800, height: 600 });
  // The scale is 1920 / 90000, which would round the width to 0, so it is raised to 1.
  expect(fitThemeImage({ width: 1, height: 90_000 })).toEqual({ width: 1, height: 1920 });
  // Five characters give 3.75 bytes, rounded down to 3. Without a comma, `indexOf` returns -1 and
  // the whole text counts.
  expect(['data:image/jpeg;base64,AAAAA', 'AAAA'].map(storedImageBytes)).toEqual([3, 3]);
  expect([0, 1023, 1024, 1024 ** 2 - 1, 1024 ** 2].map(formatImageSize)).toEqual([
    '0B',
    '1023B',
    '1KB',
    '1024KB',
    '1.0MB',
  ]);
});

test('long pictures are removed from a text, and restored in the same place', () => {
  const [one, two] = ['A', 'B'].map((letter) => `data:image/jpeg;base64,${letter.repeat(5000)}`);
  // `short` is below the length limit and stays as it is. `mark` looks like a mark, but no ninth
  // picture was kept, so `restore` must leave it alone.
  const text = JSON.stringify({ one, two, short: 'data:image/png;base64,AA', mark: 'data:image/…9' });
  const images = createImageShortener();
  const shown = images.shorten(text);
  expect(shown.length).toBeLessThan(200);
  // The text is edited between the two steps, as a user would do in the field.
  expect(images.restore(shown.replace('"two"', '"three"'))).toBe(text.replace('"two"', '"three"'));
});
