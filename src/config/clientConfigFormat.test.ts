import { expect, test } from 'vitest';
import { canonicalJson } from './clientConfigFormat';

test('members are sorted by code unit, whatever order an object keeps, and values take their shortest form', () => {
  const text =
    '{"\\ufb33":1.0,"😀":-0,"b":[1e21,"\\u00e9\\u0001"],"B":{"9":null,"10":true},"__proto__":0,"b2":1,"b2":2}';
  expect(canonicalJson(JSON.parse(text))).toBe(
    '{"B":{"10":true,"9":null},"__proto__":0,"b":[1e+21,"é\\u0001"],"b2":2,"😀":0,"\ufb33":1}',
  );
});
