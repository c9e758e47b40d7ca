import { expect, test } from 'vitest';
import { scrubClientMetadata, scrubClientString } from './scrub';

const BEGIN = '-----BEGIN PRIVATE KEY-----';
const END = '-----END PRIVATE KEY-----';
const KEY = 'k3y\n'.repeat(100);
const TOKEN = `eyJ${'a'.repeat(9)}.eyJ${'b'.repeat(9)}.${'c'.repeat(9)}`;

test.each([
  [
    'whole keys',
    `a ${BEGIN}\n${KEY}${END} b ${BEGIN}\n${KEY}${END} c`,
    'a [REDACTED:PEM] b [REDACTED:PEM] c',
  ],
  ['a key without its end', `a ${BEGIN}\n${KEY}`, 'a [REDACTED:PEM]'],
  ['a secret reference', 'see secret://vault/one, then', 'see [REDACTED:SECRET_REF], then'],
  [
    'a bearer credential',
    `Authorization: bearer ${'x'.repeat(8)}`,
    'Authorization: Bearer [REDACTED:BEARER]',
  ],
  ['a signed token', `token ${TOKEN}!`, 'token [REDACTED:JWT]!'],
  [
    'an API key',
    `use sk-${'1'.repeat(12)} or risk-${'1'.repeat(12)}`,
    `use [REDACTED:API_KEY] or risk-${'1'.repeat(12)}`,
  ],
  ['a cookie header', 'set-cookie: a=b; c=d\nnext', 'Cookie: [REDACTED:COOKIE]\nnext'],
])('%s leaves no trace', (_case, text, scrubbed) => {
  expect(scrubClientString(text)).toBe(scrubbed);
});

test('a key that is longer than what is kept of a text leaves nothing of itself', () => {
  expect(scrubClientMetadata({ value: `${BEGIN}\n${KEY}${END}` })).toEqual({ value: '[REDACTED:PEM]' });
});

test('the names of fields decide, and bulk is cut', () => {
  expect(
    scrubClientMetadata({
      'x-norvo-action-id': 'act',
      password: 'p',
      authorName: 'Ada',
      prompt: 'é',
      content: { a: 'é' },
      env: { GITHUB_PAT: 'g' },
      path: '/work',
      list: Array.from({ length: 20 }, (_, index) => index),
      long: 'x'.repeat(300),
      deep: { 1: { 2: { 3: { 4: {} } } } },
    }),
  ).toEqual({
    password: '[REDACTED:FIELD]',
    authorName: '[REDACTED:FIELD]',
    prompt: '[BODY_OMITTED:bytes=2]',
    content: '[BODY_OMITTED:bytes=10]',
    env: '[BODY_OMITTED:bytes=18]',
    path: '/work',
    list: [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, '[OMITTED_ITEMS:4]'],
    long: `${'x'.repeat(256)}...[TRUNCATED]`,
    deep: { 1: { 2: { 3: { 4: '[TRUNCATED:DEPTH]' } } } },
  });
});
