/*
 * Checks which flag wins when several apply to the back button, and which address replaces a
 * missing screen below.
 */
import { expect, test } from 'vitest';
import { headerBackFallbackHref, resolveHeaderBack } from './headerBack';

test.each([
  ['a screen below', { hasPrevious: true }, 'back'],
  ['none below', {}, 'hidden'],
  ['none below a screen that always leads back', { alwaysOffered: true }, 'fallback'],
  ['options that hide it', { hasPrevious: true, alwaysOffered: true, hiddenByOptions: true }, 'hidden'],
])('the way back with %s', (_case, screen, way) => {
  // Each row names only the flags that it sets, which overwrite these.
  const plain = { hasPrevious: false, alwaysOffered: false, hiddenByOptions: false };
  expect(resolveHeaderBack({ ...plain, ...screen })).toBe(way);
});

// Unencoded, the slash in `a/b` would split the id into two path segments.
test.each([
  ['session/[id]/message/[messageId]', { id: 'a/b', messageId: 'm' }, '/session/a%2Fb'],
  ['session/[id]/files', undefined, '/'],
  ['file-preview', { id: 'x' }, '/'],
])('one level up from %s', (route, params, href) => {
  expect(headerBackFallbackHref(route, params)).toBe(href);
});
