// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { drawHook } from '@/sync/store/drawHook.fixture';
import { useStorefrontRedirect } from './useStorefrontRedirect';

const state = vi.hoisted(() => ({ path: '/', replace: vi.fn() }));

vi.mock('expo-router', () => ({ usePathname: () => state.path, router: state }));
vi.mock('@/platform/runningApp', () => ({ platformName: () => 'ios', applicationId: () => null }));

test('every path that the store hides is replaced by the home, also one right after another', () => {
  const { draw, unmount } = drawHook(useStorefrontRedirect);
  const replaced = ['/settings', '/terminal', '/user/42', '/session/7'].filter((path) => {
    state.path = path;
    state.replace.mockClear();
    draw(useStorefrontRedirect);
    return state.replace.mock.calls.some(([href]) => href === '/');
  });
  expect(replaced).toEqual(['/terminal', '/user/42']);
  unmount();
});
