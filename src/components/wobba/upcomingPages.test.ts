import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { ALL_SETTINGS_DESTINATIONS } from '@/components/settings/settingsDestinations';
import { isPageBuilt } from './upcomingPages';

const ROUTES = join(__dirname, '../../app/(app)');

test('no settings page is offered that has no route', () => {
  const paths = ['/dev', '/skills', '/settings', ...ALL_SETTINGS_DESTINATIONS.map(({ path }) => path)];
  const hasRoute = (path: string) =>
    [`${path}.tsx`, `${path}/index.tsx`].some((file) => existsSync(join(ROUTES, file)));
  expect(paths.filter((path) => isPageBuilt(path) && !hasRoute(path))).toEqual([]);
});
