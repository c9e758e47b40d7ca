/*
 * Runs the retry loop against scripted outcomes, with a sleep that records its pauses instead of
 * waiting. A table then fixes which errors count as a race.
 */
import { expect, test } from 'vitest';
import { isRetryablePageRace, retryPageRace } from './pageRaceRetry';

const race = new Error('get-session-messages: revision changed; retry newest page');

/** Loads with these outcomes in turn, and returns the pauses between them. */
async function load(...outcomes: (Error | string)[]) {
  const pauses: number[] = [];
  const result = await retryPageRace(
    async () => {
      const outcome = outcomes.shift();
      if (typeof outcome === 'string') return outcome;
      throw outcome;
    },
    { sleep: async (ms) => void pauses.push(ms) },
  ).catch((error: unknown) => error);
  return { result, pauses };
}

test('a page that lost a race is requested three times in all', async () => {
  // The pauses are 150 * 1 and 150 * 2. After the third failure the error is thrown at once, so
  // "page" in the next line is never loaded.
  expect(await load(race, race, 'page')).toEqual({ result: 'page', pauses: [150, 300] });
  expect(await load(race, race, race, 'page')).toEqual({ result: race, pauses: [150, 300] });
  const offline = new Error('offline');
  expect(await load(offline, 'page')).toEqual({ result: offline, pauses: [] });
});

// Texts are matched as substrings, so a prefix or a trailing "(2)" doesn't matter, but the code
// PLAN_REVISION_CHANGED alone is not enough.
test.each([
  ['PLAN_REVISION_CHANGED: independent SQL writer', true],
  [new Error('failed: PLAN_REVISION_CHANGED: continuation changed during read (2)'), true],
  ['PLAN_REVISION_CHANGED: profile/lineage changed during read', true],
  ['PLAN_REVISION_CHANGED: the disk is full', false],
  [undefined, false],
])('whether %s is such a race', (error, isRace) => {
  expect(isRetryablePageRace(error)).toBe(isRace);
});
