import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { navigateToSettings } from './navigateToSettings';
import {
  ALL_SETTINGS_DESTINATIONS,
  findSettingsDestinationByPath,
  SETTINGS_CATEGORIES,
  SETTINGS_DESTINATIONS,
  STANDALONE_SETTINGS_PATHS,
  settingsHref,
} from './settingsDestinations';

const state = vi.hoisted(() => ({ language: 'en', push: vi.fn(), replace: vi.fn() }));

vi.mock('@/text', () => ({ t: (key: string) => `${state.language}:${key}` }));
vi.mock('expo-router', () => ({ router: state }));

test('every destination has its own id, and the navigation lists sixteen', () => {
  expect(Object.entries(SETTINGS_DESTINATIONS).filter(([key, { id }]) => key !== id)).toEqual([]);
  expect([SETTINGS_CATEGORIES.length, STANDALONE_SETTINGS_PATHS.length]).toEqual([16, 5]);
});

test('every offered page has a route', () => {
  const routes = join(__dirname, '../../app/(app)');
  const hasRoute = ({ path }: { path: string }) =>
    [`${path}.tsx`, `${path}/index.tsx`].some((file) => existsSync(join(routes, file)));
  expect(ALL_SETTINGS_DESTINATIONS.filter((destination) => !hasRoute(destination))).toEqual([]);
});

test('only pages about a machine get its id', () => {
  expect(settingsHref('storage', { machineId: 'm 1&' })).toBe('/settings/storage?machineId=m%201%26');
  expect(settingsHref('storage', { machineId: '' })).toBe('/settings/storage');
  expect(settingsHref('about', { machineId: 'm' })).toBe('/settings/about');
});

test('a page is opened on top of the current one or in its place', () => {
  navigateToSettings('general');
  navigateToSettings('storage', { machineId: 'm', replace: true });
  expect(state.push.mock.calls).toEqual([['/settings/appearance']]);
  expect(state.replace.mock.calls).toEqual([['/settings/storage?machineId=m']]);
});

test.each([
  ['/settings/storage/', 'storage'],
  ['/settings/storage?machineId=m', 'storage'],
  ['/settings/storage/#top', 'storage'],
  ['/settings/Storage', undefined],
  ['/settings', undefined],
  ['/', undefined],
])('%s is the page "%s"', (path, id) => {
  expect(findSettingsDestinationByPath(path)?.id).toBe(id);
});

test('texts follow the language', () => {
  const { nav, meta } = SETTINGS_DESTINATIONS.theme;
  state.language = 'de';
  expect([nav?.label, meta?.subtitle]).toEqual([
    'de:settingsNavigation.theme',
    'de:settingsNavigation.themeHint',
  ]);
});
