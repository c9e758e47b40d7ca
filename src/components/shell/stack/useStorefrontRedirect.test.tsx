// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { useStorefrontRedirect } from './useStorefrontRedirect';

/**
 * Vitest moves `vi.mock` above the imports, so what its factories read has to be hoisted as well.
 * The object doubles as the router, which makes its `dismissTo` the spy.
 */
const state = vi.hoisted(() => ({ path: '/', dismissTo: vi.fn() }));

vi.mock('expo-router', () => ({ usePathname: () => state.path, router: state }));
vi.mock('@/platform/runningApp', () => ({ platformName: () => 'ios', applicationId: () => null }));

test('every path that the app store does not allow redirects to the home, even several in a row', () => {
  const { draw, unmount } = drawHook(useStorefrontRedirect);
  const left = ['/settings', '/terminal', '/user/42', '/session/7'].filter((path) => {
    state.path = path;
    // Without this, the redirect of '/terminal' would still count for '/user/42', which comes
    // right after it in the same mounted hook.
    state.dismissTo.mockClear();
    draw(useStorefrontRedirect);
    return state.dismissTo.mock.calls.some(([href]) => href === '/');
  });
  expect(left).toEqual(['/terminal', '/user/42']);
  unmount();
});
