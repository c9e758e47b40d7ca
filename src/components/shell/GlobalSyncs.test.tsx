// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, test, vi } from 'vitest';
import { openRequest } from '@/components/navigation/openRequest';
import { connectMachines, resetStores } from '@/sync/personas/personas.fixture';
import { firstScreenStands } from '@/utils/firstScreen';
import { GlobalSyncs } from './GlobalSyncs';
import './syncs/MobileNotificationSync';

/**
 * Hoisted code runs before the imports, so React finds the flag for `act` when it loads, and
 * `push` exists by the time the router's mock needs it.
 */
const push = vi.hoisted(() => {
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  return vi.fn();
});
vi.mock('expo-router', () => ({
  router: { push },
  usePathname: () => '/',
  useGlobalSearchParams: () => ({}),
  useRootNavigationState: () => ({ key: 'root' }),
}));
vi.mock('@/modal', () => ({}));
vi.mock('@/hooks/useDeviceClass', () => ({ useIsTablet: () => true }));
vi.mock('@/sync/personas/useHomeMode', () => ({ useWobbaHomeMode: () => 'wobba' }));

test('a request opens in a browser too', async () => {
  resetStores();
  connectMachines();
  // `afterFirstScreen` holds its components back until this call, so without it nothing would
  // handle the request.
  firstScreenStands();
  const root = createRoot(document.createElement('div'));
  act(() => root.render(<GlobalSyncs isPane />));
  // Made before the pending imports are awaited, so the request must survive until its handler is
  // ready.
  openRequest({ machineId: 'm', requestId: 'r' });
  await act(() => vi.dynamicImportSettled());
  // Compares the whole list of calls, so a second push would fail the test too.
  expect(push.mock.calls).toEqual([['/interact?machine=m&request=r']]);
  act(() => root.unmount());
});
