import { expect, test } from 'vitest';
import { parseToken } from './parseToken';

const token = (claims: unknown) =>
  `header.${Buffer.from(JSON.stringify(claims)).toString('base64url')}.signature`;

test('every token of an account names the same subject', () => {
  expect(parseToken(token({ sub: 'üser-1', exp: 1 }))).toBe('üser-1');
  expect(parseToken(token({ exp: 2, sub: 'üser-1' }))).toBe('üser-1');
});

test.each(['', 'opaque', 'a.!!.c', 'a.bm8.c', token(null), token({}), token({ sub: 5 }), token({ sub: '' })])(
  '%j names nobody',
  (text) => {
    expect(parseToken(text)).toBeNull();
  },
);
