// @vitest-environment happy-dom
import { act } from 'react';
import { expect, test } from 'vitest';
import { drawHook } from '@/utils/drawHook.fixture';
import { useComposerMenus } from './useComposerMenus';

test('in an initial draft, the cursor is unknown until the input reports it', () => {
  const value = 'two beans';
  const options = { value, input: { current: null }, prefixes: ['@'], source: undefined, commands: [] };
  const { now } = drawHook(() => useComposerMenus(options));
  expect(now().cursor).toBeNull();
  act(() => now().listeners.onStateChange({ text: value, selection: { start: 3, end: 3 } }));
  expect(now().cursor).toBe(3);
});
