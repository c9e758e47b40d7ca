/*
 * Checks the single text that describeError makes of strings, numbers, errors and bare objects.
 */
import { expect, test } from 'vitest';
import { describeError } from './redact';

// An object without a prototype makes String throw, hence 'unknown'. The 600 characters end as 499
// and an ellipsis.
test.each([
  [undefined, 'unknown'],
  ['offline', 'offline'],
  [404, '404'],
  [
    Object.assign(new Error('no answer'), { code: 'E_NET', responseCode: null }),
    'code=E_NET message=no answer',
  ],
  [{}, '[object Object]'],
  [Object.create(null), 'unknown'],
  [new Error('Bearer abc was refused'), '[redacted]'],
  ['mail to ann@home.example failed', '[redacted]'],
  ['x'.repeat(600), `${'x'.repeat(499)}…`],
])('%# a failure is described shortly and without secrets', (failure, description) => {
  expect(describeError(failure)).toBe(description);
});
