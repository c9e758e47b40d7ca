// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { storeSessions } from '@/sync/personas/personas.fixture';
import { storage } from '@/sync/store/storage';
import { drawHook } from '@/utils/drawHook.fixture';
import { CommandPaletteProvider } from './CommandPaletteProvider';

// The shortcut imports this module, so the stub keeps the real dialog out of the test.
vi.mock('./toggleCommandPalette', () => ({ toggleCommandPalette: () => {} }));

/**
 * `dispatchEvent` returns false once a listener calls `preventDefault`, which only works on a
 * cancelable event. Both modifiers are set, so the platform doesn't matter.
 */
const takesShortcut = () =>
  !window.dispatchEvent(
    new KeyboardEvent('keydown', { key: 'k', ctrlKey: true, metaKey: true, cancelable: true }),
  );

test('the shortcut follows the setting, and a closed palette draws nothing while sessions change', () => {
  const { results, unmount } = drawHook(() => CommandPaletteProvider({ children: null }));
  expect(takesShortcut()).toBe(false);
  act(() => storage.getState().applyLocalSettings({ commandPaletteEnabled: true }));
  expect(takesShortcut()).toBe(true);

  // Counted after the setting's own redraw, so that only drawings caused by the 100 writes could
  // add to it.
  const drawings = results.length;
  for (let write = 0; write < 100; write++) act(() => void storeSessions({ id: `session-${write}` }));
  expect(results).toHaveLength(drawings);
  unmount();
  expect(takesShortcut()).toBe(false);
});
