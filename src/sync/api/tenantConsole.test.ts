/*
 * Feeds raw answers through the role check into the link check: a missing status counts as active,
 * while null, an unknown role or an unreadable answer hides the link.
 */
import { expect, test } from 'vitest';
import { tenantConsoleLinkVisible, tenantRoleOf } from './tenantConsole';

test.each([
  [{ membership: { role: 'admin' } }, true],
  [{ membership: { role: 'owner', status: 'active' } }, true],
  [{ membership: { role: 'owner', status: 'invited' } }, false],
  [{ membership: { role: 'owner', status: null } }, false],
  [{ membership: { role: 'member' } }, false],
  [{ membership: { role: 'king' } }, false],
  [{ membership: null }, false],
  ['no record', false],
])('%j leads to the console: %s', (answer, leads) => {
  expect(tenantConsoleLinkVisible(tenantRoleOf(answer), true)).toBe(leads);
  // Where the link isn't allowed, no role shows it.
  expect(tenantConsoleLinkVisible(tenantRoleOf(answer), false)).toBe(false);
});
