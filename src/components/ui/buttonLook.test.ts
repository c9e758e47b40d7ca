import { expect, test } from 'vitest';
import { buttonBox, isLongLabel } from './buttonLook';

test("a label of more than 32 characters may wrap, and the button's corners are less round", () => {
  const radius = (length: number) =>
    buttonBox('default', { longLabel: isLongLabel('x'.repeat(length)) }).borderRadius;
  expect([radius(32), radius(33)]).toEqual([999, 12]);
});
