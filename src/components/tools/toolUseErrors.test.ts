import { expect, test } from 'vitest';
import { isCancelError, parseAllToolUseErrors, parseToolUseError } from './toolUseErrors';

const marked = (text: string) => `<tool_use_error>${text}</tool_use_error>`;

test.each([
  [`Sorry. ${marked(' Two\nlines ')} ${marked('More')}`, 'Two\nlines', ['Two\nlines', 'More']],
  [marked(' '), '', ['']],
  [marked(''), '', []],
  ['<tool_use_error>cut off', null, []],
  [{ error: marked('x') }, null, []],
])('the errors in %j', (value, first, all) => {
  expect(parseToolUseError(value)).toEqual({ isToolUseError: first !== null, errorMessage: first });
  expect(parseAllToolUseErrors(value)).toEqual(all);
});

test.each([
  ['OPERATION CANCELLED', true],
  ['[Request interrupted by user for tool use]', true],
  [marked('x'), true],
  ['The file was not found', false],
  [{ error: 'User aborted' }, false],
])('%j tells of a cancellation: %s', (value, expected) => {
  expect(isCancelError(value)).toBe(expected);
});
