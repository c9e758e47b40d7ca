import { expect, test } from 'vitest';
import { isRouteHiddenOnStorefront } from './storefrontPolicy';

test.each([
  ['/user', false],
  ['/user/', false],
  ['/user/42', true],
  ['/dev', true],
  ['/dev/logs', true],
  ['/devices', false],
  ['/settings/voice/?tab=1', true],
  ['/settings/voice#top', true],
  ['/settings', false],
  ['/?next=/dev', false],
])('the store hides %s: %s', (path, hidden) => {
  expect(isRouteHiddenOnStorefront(path, 'ios', 'app.norvo')).toBe(hidden);
  expect(isRouteHiddenOnStorefront(path, 'android', 'app.norvo')).toBe(false);
});

test('a build for end-to-end tests keeps the developer routes, and only those', () => {
  const hidden = ['/dev/logs', '/demo'].map((path) =>
    isRouteHiddenOnStorefront(path, 'ios', 'app.norvo.e2e'),
  );
  expect(hidden).toEqual([false, true]);
});
