/*
 * Checks that a valid override wins, while an unknown one such as "huge" gives way to the
 * conversation's default.
 */
import { expect, test } from 'vitest';
import { resolveDisplayMode } from './displayMode';

test.each([
  [{ agentKind: 'wobba' }, 'compact'],
  [{ belongsToWobba: true, override: 'huge' }, 'compact'],
  [{ wobbaId: 'w' }, 'compact'],
  [{ wobbaId: ' ', agentKind: 'coder' }, 'full'],
  [{ agentKind: 'wobba', override: 'full' }, 'full'],
])('%j is shown %s', (input, mode) => {
  expect(resolveDisplayMode(input)).toBe(mode);
});
