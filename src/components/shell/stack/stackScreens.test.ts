/*
 * The test lists the route files on disk and looks each one up among the keys of stackScreens and
 * the paths of the settings. A route file that is added or renamed without a matching entry makes
 * it fail.
 */
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { findSettingsDestinationByPath } from '@/components/navigation/settingsDestinations';
import { stackScreens } from './stackScreens';

vi.mock('expo-router', () => ({}));
vi.mock('@/components/ui/Button', () => ({}));
vi.mock('@/components/ui/header/createHeader', () => ({ createDrillDownHeader: null }));

const ROUTES = join(__dirname, '../../../app');

test('every route file is named after a screen that the app knows', () => {
  const screens = stackScreens(false);
  const routes = readdirSync(ROUTES, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\.tsx?$/.test(file) && !/(^|\/)[_+]/.test(file))
    .map((file) => file.replace(/\.tsx?$/, ''));
  // For example, '(app)/ideas' is looked up as 'ideas', and as '/ideas' among the settings.
  const isKnown = (route: string) => {
    const name = route.replace('(app)/', '');
    return (
      screens.has(name) || name === 'settings/index' || findSettingsDestinationByPath(`/${name}`) !== null
    );
  };

  // Without this, a wrong folder without route files would pass the check below.
  expect(routes).toContain('(app)/index');
  expect(routes.filter((route) => !isKnown(route))).toEqual([]);
});
