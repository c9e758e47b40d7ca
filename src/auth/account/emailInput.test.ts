import { expect, test } from 'vitest';
import { authFailureFromResponse, checkEmailInput } from './emailInput';

test.each([
  ['\u3000ｍｅ＠ｅｘａｍｐｌｅ。ｏｒｇ ', 'me@example.org'],
  ["O'Neil+`x`@a-b.c1", "O'Neil+`x`@a-b.c1"],
  ['me@localhost', null],
  ['me@-a.org', null],
  ['me@a..org', null],
  ['m e@a.org', null],
  ['\u212Aelvin@a.org', null],
])('%s is read as %s', (typed, email) => {
  expect(checkEmailInput(typed)).toEqual(
    email ? { ok: true, email } : { ok: false, error: { key: 'i18nAuth.invalidEmail' } },
  );
});

test.each([
  [{ error: ' Wrong password ', message: 'ignored' }, 'Wrong password'],
  [{ error: 'UNAUTHORIZED', message: 'Confirm your address first' }, 'Confirm your address first'],
  [{ error: 'Forbidden' }, 'Sign-in failed (HTTP 403)'],
  [null, 'Sign-in failed (HTTP 403)'],
])('the refusal %j says "%s"', (answer, message) => {
  expect(authFailureFromResponse(answer, 403, 'loginOperation').message).toBe(message);
});
