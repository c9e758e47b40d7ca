// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { afterEach, expect, test, vi } from 'vitest';
import '@/theme/themeBootstrap';
import { ROOT, resetStores, storeSessions, XENA } from '@/sync/personas/personas.fixture';
import type { WobbaRecord } from '@/sync/personas/wobbaRecords';
import { useWobbaStore } from '@/sync/personas/wobbaStore';
import { storage } from '@/sync/store/storage';
import { WobbaRow } from './WobbaRow';

/**
 * Hoisted code runs before the imports, so the screen orientation and React's act flag are set
 * when the imported modules load. `drawn` has to exist that early too, because the mock of
 * `RailRow` below is hoisted and writes to it.
 */
const drawn = vi.hoisted((): string[] => {
  Object.defineProperty(screen, 'orientation', { value: { type: 'landscape-primary' } });
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: true });
  return [];
});
vi.mock('expo-router', () => ({
  router: {},
  useIsFocused: () => true,
  useNavigationContainerRef: () => ({}),
}));
// Each render of a `WobbaRow` renders one `RailRow`, so this replacement records the persona's
// name whenever its row renders.
vi.mock('./RailRow', () => ({
  RailRow: ({ label }: { label: string }) => {
    drawn.push(label);
    return null;
  },
  UnreadDot: () => null,
}));
afterEach(resetStores);

test('a row renders again only when its own persona has changed', () => {
  const personas: WobbaRecord[] = [{ ...ROOT, name: 'Wobba' }, XENA];
  storeSessions(...personas.map(({ mainThreadId }) => ({ id: mainThreadId })));
  useWobbaStore.getState().setWobbas(personas);
  const open = () => {};
  function List() {
    return useWobbaStore(({ wobbas }) => wobbas).map((wobba) => (
      <WobbaRow key={wobba.id} wobba={wobba} active={false} onPress={open} />
    ));
  }
  const root = createRoot(document.createElement('div'));
  // The array is emptied in place because the mock holds the same one. `act` finishes the renders
  // before the names are joined, so an empty string means that no row has rendered.
  const drawnBy = (change: () => void) => {
    drawn.length = 0;
    act(change);
    return drawn.join(' ');
  };
  const { applySessionActivity, applySessionUnread, updateSessionMetadata } = storage.getState();

  expect(drawnBy(() => root.render(<List />))).toBe('Wobba Xena');
  expect(drawnBy(() => applySessionActivity(XENA.mainThreadId, { kind: 'turn-start', at: Date.now() }))).toBe(
    'Xena',
  );
  // The row shows nothing of what changes while its conversation continues.
  expect(drawnBy(() => updateSessionMetadata(XENA.mainThreadId, { description: 'new' }))).toBe('');
  expect(drawnBy(() => applySessionUnread(XENA.mainThreadId, true))).toBe('Xena');
  // Each load returns the personas as new records.
  const renamed = personas.map((wobba) => ({ ...wobba, name: wobba === XENA ? 'Basil' : wobba.name }));
  // The list itself renders again here and both records are new objects. Only the comparison by
  // value keeps the unchanged row out, which is why the result is 'Basil' and not 'Wobba Basil'.
  expect(drawnBy(() => useWobbaStore.getState().setWobbas(renamed))).toBe('Basil');
  act(() => root.unmount());
});
