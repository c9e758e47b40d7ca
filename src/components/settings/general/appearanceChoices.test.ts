/*
 * Checks the cycles of the appearance rows and the texts for the preferred language, including
 * stored values that the app does not know.
 */
import { expect, test } from 'vitest';
import { nextAvatarStyle, nextThemePreference, shownAvatarStyle, shownLanguage } from './appearanceChoices';

test('pressing cycles through all appearances and avatar styles', () => {
  const themes = [nextThemePreference('light'), nextThemePreference('dark'), nextThemePreference('adaptive')];
  expect(themes).toEqual(['dark', 'adaptive', 'light']);
  expect(nextAvatarStyle('brutalist')).toBe('pixelated');
  // 'cubist' is unknown and shown as gradient, whose successor is brutalist.
  expect(nextAvatarStyle(shownAvatarStyle('cubist'))).toBe('brutalist');
});

test.each([
  [null, 'Automatic (Deutsch)'],
  ['fr', 'Français'],
  ['pl', 'Automatic'],
])('the preferred language %s reads "%s" on a German device', (preferred, text) => {
  expect(shownLanguage(preferred, 'de')).toBe(text);
});
