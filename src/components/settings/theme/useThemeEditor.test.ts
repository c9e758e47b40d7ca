// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test, vi } from 'vitest';
import { Modal } from '@/modal';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { loadCustomThemeSpecJson } from '@/sync/settings/persistence';
import { darkTheme } from '@/theme/darkTheme';
import { lightTheme } from '@/theme/lightTheme';
import { configureStyleRuntime } from '@/theme/styleRuntime';
import { useThemeStore } from '@/theme/themeStore';
import { drawHook } from '@/utils/drawHook.fixture';
import { useThemeEditor } from './useThemeEditor';

configureStyleRuntime({ light: lightTheme, dark: darkTheme }, 'light');

// Saves one theme that fits and then one that doesn't. The second must neither replace the stored
// theme nor be lost from the editor.
test('a theme stays a draft if the device has no room for it', () => {
  const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});
  const editor = drawHook(useThemeEditor);
  act(() => editor.now().patch({ accent: '#111111' }));
  act(() => editor.now().save());
  const stored = loadCustomThemeSpecJson();
  expect([editor.now().hasDraft, stored]).toEqual([false, expect.stringContaining('#111111')]);

  // Taken before the spy replaces it, since the mock would otherwise call itself.
  const set = defaultKeyValueStore.set;
  vi.spyOn(defaultKeyValueStore, 'set').mockImplementation((key, value) => {
    // Only a text with the second colour fails, so the first theme can still be written back
    // during the recovery.
    if (String(value).includes('#222222')) throw new Error('The quota has been exceeded.');
    set(key, value);
  });
  act(() => editor.now().patch({ accent: '#222222' }));
  act(() => editor.now().save());
  expect(alert).toHaveBeenCalledOnce();
  // The failed theme is a draft again, and the editor still shows its accent.
  expect([editor.now().hasDraft, editor.now().variant.accent]).toEqual([true, '#222222']);
  expect(loadCustomThemeSpecJson()).toBe(stored);
  // Without the draft, the first theme appears, which proves that the store holds it again too,
  // and not just the device.
  act(() => useThemeStore.getState().discardDraft());
  expect(editor.now().variant.accent).toBe('#111111');
});
