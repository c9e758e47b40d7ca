/*
 * Switches the simulated system between Mac and others and checks that ⌘, with or without a plus
 * sign, becomes "Ctrl+" on the others.
 */
import { expect, test, vi } from 'vitest';
import { withMainModifier } from './mainModifier';

/**
 * Hoisted because `vi.mock` moves above the imports.
 */
const host = vi.hoisted(() => ({ isMac: false }));
vi.mock('./tauri', () => ({ isMacOS: () => host.isMac }));

test.each([
  ['Enter inserts a newline and ⌘+Enter sends.', 'Enter inserts a newline and Ctrl+Enter sends.'],
  ['⌘N', 'Ctrl+N'],
])('names the key of the system in "%s"', (text, elsewhere) => {
  host.isMac = true;
  expect(withMainModifier(text)).toBe(text);
  host.isMac = false;
  expect(withMainModifier(text)).toBe(elsewhere);
});
