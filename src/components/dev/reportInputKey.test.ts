/*
 * Runs each table row as a test of its own: Enter clears only without Shift and with more than
 * whitespace, while Escape clears in any row.
 */
import { expect, test } from 'vitest';
import { reportInputKey } from './reportInputKey';

test.each([
  ['Enter', false, 'text', 'Enter', true],
  ['Enter', false, ' \n', 'Enter', false],
  ['Enter', true, 'text', 'Enter + Shift', false],
  ['Escape', false, '', 'Escape', true],
  ['Escape', true, 'text', 'Escape + Shift', true],
  ['ArrowUp', false, 'text', 'ArrowUp', false],
] as const)('%s with shift %s in %j reads %j and clears: %s', (key, shiftKey, text, label, clears) => {
  expect(reportInputKey({ key, shiftKey }, text)).toEqual({ label, clears });
});
