/*
 * Runs the in-app test runner under Vitest and checks the reducer that keeps its results.
 * Importing the suite files registers their suites, so the first test can run them here. The
 * second registers a suite of its own with cases that fail on purpose, and the third passes
 * actions to the reducer without any runner.
 */
import { expect, test } from 'vitest';
import { NO_TEST_RUN, testRunReducer, testTotals } from '../testRunState';
import * as inApp from './testRunner';
import './keyDerivationSuite';
import './aesSuite';

/**
 * The namespace import keeps the runner's `expect` apart from that of Vitest, which judges the
 * outcome.
 */
const { testRunner } = inApp;

test('the suites of the app pass here too', async () => {
  const results = await testRunner.runAll();
  const totals = new Map(results.map(({ name, tests }) => [name, testTotals(tests)]));
  // These totals count the cases of the suites, so they change when a case is added or removed
  // there.
  expect(totals.get('Key Derivation Tests')).toEqual({ total: 6, passed: 6, failed: 0 });
  expect(totals.get('AES Tests')).toEqual({ total: 2, passed: 2, failed: 0 });
});

test('a failed case reports its error, the others still run, and a suite that registers again is replaced', async () => {
  const bytes = Uint8Array.of(1, 2);
  // Replaced by the next registration, so "gone" must not appear in the results.
  inApp.describe('Trial', () => inApp.it('gone', async () => {}));
  inApp.describe('Trial', () => {
    inApp.it('other bytes', async () => inApp.expect(bytes).toEqual(Uint8Array.of(1, 3)));
    // Rejects with a plain string, which must become the message just as an `Error` would.
    inApp.it('a rejection', () => Promise.reject('no connection'));
    inApp.it('the same bytes', async () => inApp.expect(bytes).toEqual(Uint8Array.of(1, 2)));
    inApp.it('not the same', async () => inApp.expect(bytes).not.toEqual(Uint8Array.of(1, 2)));
    // `toBe` asks for the same object, so equal bytes in another array fail.
    inApp.it('another object', async () => inApp.expect(bytes).toBe(Uint8Array.of(1, 2)));
  });
  const result = await testRunner.runSuite('Trial');
  expect(result?.tests.map(({ name, error }) => [name, error?.message])).toEqual([
    ['other bytes', 'Expected 0102 to equal 0103'],
    ['a rejection', 'no connection'],
    ['the same bytes', undefined],
    ['not the same', 'Expected 0102 not to equal 0102'],
    ['another object', 'Expected 0102 to be 0102'],
  ]);
  expect(await testRunner.runSuite('Unknown')).toBeNull();
});

test('a suite that runs again moves to the end, and one without results changes nothing', () => {
  const suite = (name: string, ...passed: boolean[]) => ({
    name,
    tests: passed.map((hasPassed, index) => ({ name: `${index}`, passed: hasPassed, duration: 1 })),
  });
  const started = testRunReducer(NO_TEST_RUN, { type: 'allStarted' });
  const all = testRunReducer(started, { type: 'ended', results: [suite('A', false), suite('B', true)] });
  const again = testRunReducer(all, { type: 'suiteStarted' });
  expect(again).toEqual({ ...all, running: true });
  // B keeps its result and comes first, while the new result of A replaces the failed one at the
  // end.
  expect(testRunReducer(again, { type: 'ended', results: [suite('A', true)] })).toEqual({
    running: false,
    results: [suite('B', true), suite('A', true)],
  });
  expect(testRunReducer(again, { type: 'ended', results: [] })).toEqual(all);
});
