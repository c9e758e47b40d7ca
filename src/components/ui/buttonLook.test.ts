import { expect, test } from 'vitest';
import { buttonBox, buttonTextInset, isLongLabel } from './buttonLook';

test('a label of more than 32 characters may wrap, and squares the button', () => {
  const radius = (length: number) =>
    buttonBox('default', { longLabel: isLongLabel('x'.repeat(length)) }).borderRadius;
  expect([radius(32), radius(33)]).toEqual([999, 12]);
});

test('a compact icon button is a circle of 32, and labels stand in by padding and gap', () => {
  expect(buttonBox('compact', { iconOnly: true })).toMatchObject({
    minHeight: 32,
    width: 32,
    paddingHorizontal: 0,
  });
  expect([buttonTextInset('compact'), buttonTextInset(), buttonTextInset('large')]).toEqual([16, 20, 24]);
});
