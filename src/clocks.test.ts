/**
 * Keeps comparisons with this device's clock, which may be set at any time, in `utils/clock.ts` and `utils/otherClocks.ts`.
 * An age there counts as long ago once the clock was set back, and a wait uses `systemClock`, which nobody sets.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';

const ALLOWED = [
  'utils/clock.ts',
  // Its rules get the time of `systemClock`.
  'components/chat/scroll/',
  // A reminder rings by the phone's own clock.
  'sync/inbox/device/toolOperations.ts',
];

/** `clock.now()` and `performance.now()` are other clocks, and so is a rule's `machineNowMs`. */
const NOW = String.raw`(?<![\w.])(?:Date\.now\(\)|now(?:Ms)?\b(?:\(\))?)`;
const MOMENT = String.raw`(?:[\w.?]+(?:\([^()]*\))?|\([^()]*(?:\([^()]*\)[^()]*)*\))`;
const BY_HAND = new RegExp(
  [
    String.raw`${NOW}\s*-\s*${MOMENT}\s*[<>]`,
    String.raw`(?<!=)[<>]=?\s*${NOW}\s*-\s`,
    String.raw`Date\.now\(\)(?:\s*\+\s*${MOMENT})?\s*[<>]`,
    String.raw`(?<!=)[<>]=?\s*Date\.now\(\)`,
  ].join('|'),
  'g',
);

const comparisons = (source: string) => source.match(BY_HAND) ?? [];

test('ages and deadlines are not compared with the clock by hand', () => {
  const modules = readdirSync(__dirname, { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => /\.[jt]sx?$/.test(file) && !/\.(test|fixture|d)\.tsx?$/.test(file))
    .filter((file) => !ALLOWED.some((place) => file.startsWith(place)));
  expect(modules).toContain('utils/otherClocks.ts');
  const found = modules.flatMap((file) =>
    comparisons(readFileSync(join(__dirname, file), 'utf8')).map((text) => `${file}: ${text}`),
  );
  expect(found).toEqual([]);
});

test.each([
  ['if (now - entry.at < FRESH_MS) return;', 1],
  ['const isOld = Date.now() - (times.get(key) ?? 0) >= TTL_MS;', 1],
  ['return known && now() - known.at\n  < TTL_MS;', 1],
  ['if (LIMIT_MS > nowMs - startedAt) return;', 1],
  ['while (Date.now() < deadline) await pause(50);', 1],
  ['if (Date.now() + PAUSE_MS >= deadline) return null;', 1],
  ['if (entry.until > Date.now()) return entry;', 1],
  ['if (systemClock.now() - start >= LIMIT_MS) throw error;', 0],
  ['const read = () => Date.now();', 0],
  ['notify({ durationMs: Date.now() - startedAt });', 0],
])('%j holds %i such comparisons', (source, count) => {
  expect(comparisons(source)).toHaveLength(count);
});
