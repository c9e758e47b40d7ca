/*
 * Requests are answered by hand, in the order in which they were made, so the tests decide when a
 * call is still running. Only calls that overlap are shared; no answer is kept afterwards.
 */
import { expect, test } from 'vitest';
import { requestsByHand } from '../windowSync/requestsByHand.fixture';
import { InflightDedupe, sessionMessagesRequestKey } from './inflightDedupe';

test('identical requests share one call and its outcome, and the next one after it gets a new call', async () => {
  const calls = requestsByHand<[], string>();
  const dedupe = new InflightDedupe<string>();
  const ask = (offset: number) =>
    dedupe.run(sessionMessagesRequestKey('m', { sessionId: 'a', offset }), calls.ask);

  const both = [ask(0), ask(0)];
  const other = ask(50);
  expect(dedupe.size()).toBe(2);
  calls.next().answer('newest');
  calls.next().answer('older');
  expect(await Promise.all([...both, other])).toEqual(['newest', 'newest', 'older']);
  expect(dedupe.size()).toBe(0);

  // The retry starts inside the failure handler. It gets a new call only because the failed one is
  // forgotten before its callers hear of the failure.
  const asksAgain = ask(0).catch(() => ask(0));
  const shares = ask(0);
  calls.next().fail();
  await expect(shares).rejects.toThrow('unreachable');
  calls.next().answer('second');
  expect(await asksAgain).toBe('second');
});

// The parameters are sorted by name before they go into the key, while the machine's id still
// tells requests apart.
test('the order of the parameters makes no other request', () => {
  const key = sessionMessagesRequestKey('m', { sessionId: 'a', limit: 50 });
  expect(sessionMessagesRequestKey('m', { limit: 50, sessionId: 'a' })).toBe(key);
  expect(sessionMessagesRequestKey('n', { limit: 50, sessionId: 'a' })).not.toBe(key);
});
