import { expect, test } from 'vitest';
import { foldPermissionMode, PermissionModeSchema } from './permissionModes';

test.each([
  ['acceptEdits', 'acceptEdits'],
  ['plan', 'plan'],
  ['bypassPermissions', 'bypassPermissions'],
  ['read-only', 'plan'],
  ['yolo', 'default'],
  ['', 'default'],
  [undefined, 'default'],
])('the mode %o is offered as %s', (mode, offered) => {
  expect(foldPermissionMode(mode)).toBe(offered);
});

test('inside a record any text is folded, and another value fails the record', () => {
  expect(PermissionModeSchema.parse('read-only')).toBe('plan');
  expect(PermissionModeSchema.safeParse(1).success).toBe(false);
});
