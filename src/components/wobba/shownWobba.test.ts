// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { putSession, ROOT, resetStores, THREADS, XENA } from '@/sync/personas/personas.fixture';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { drawHook } from '@/utils/drawHook.fixture';
import { useShownWobbaAndThread } from './shownWobba';

/**
 * The mocked router hooks read these variables whenever they are called, so a case must set both
 * before it draws the hook.
 */
let path = '';
let params: Record<string, string> = {};
vi.mock('expo-router', () => ({ usePathname: () => path, useGlobalSearchParams: () => params }));

beforeEach(() => {
  resetStores();
  // The ids "last" and "root" differ, so a result tells which fallback was taken: "/ideas" gives
  // the persona shown last, "/" the default one.
  useWobbaStore.setState({
    wobbas: [ROOT, XENA],
    threadsByWobba: THREADS,
    currentWobbaId: 'last',
    rootWobbaId: 'root',
  });
  putSession('xena-new', { wobbaId: 'xena' });
});

test.each([
  ['/', {}, 'root'],
  ['/', { session: 'xena-task' }, 'xena'],
  ['/', { session: 'xena-new' }, 'xena'],
  ['/', { session: 'unknown' }, 'root'],
  ['/wobba/xena', {}, 'xena'],
  ['/session/xena-old', { id: 'xena-old' }, 'xena'],
  ['/ideas', {}, 'last'],
])('at %s with %o the threads of %s show, even if they have not loaded', (...[at, shown, expected]) => {
  path = at;
  params = shown;
  // The session parameter is read only with onPhone, which the cases with a session at "/" depend
  // on.
  expect(drawHook(() => useShownWobbaAndThread({ onPhone: true })).now().wobbaId).toBe(expected);
});
