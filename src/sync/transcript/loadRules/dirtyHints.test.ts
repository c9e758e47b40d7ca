/*
 * Checks that only a finite revision above zero and a presence of exactly `true` are taken from a
 * hint, and that other payloads yield a neutral result.
 */
import { expect, test } from 'vitest';
import { classifySessionDirtyHint } from './dirtyHints';

test.each([
  [{ rev: 7 }, 7, false],
  [{ rev: 7, presence: true }, 7, true],
  [{ rev: 0, presence: 'true' }, null, false],
  [{ rev: -1 }, null, false],
  [{ rev: '7' }, null, false],
  [{ rev: Number.POSITIVE_INFINITY }, null, false],
  [null, null, false],
])('a dirty hint of %j', (payload, transcriptRev, refreshPresence) => {
  expect(classifySessionDirtyHint(payload)).toEqual({ transcriptRev, refreshPresence });
});
