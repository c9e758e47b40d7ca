/*
 * Runs the choice of a route on fake timers, against a machine whose capabilities become readable
 * only once `hello` has resolved, and checks both the route and the time that the choice took.
 */
import { expect, test, vi } from 'vitest';
import type { DaemonInfo } from '../store/types';
import { resolveTranscriptOpenRoute } from './openRoute';

const windows: DaemonInfo = { version: '1', capabilities: ['transcript-view-sync.v2'] };

/** The machine reports its capabilities after this time, or never. */
function machine(saysAfterMs: number, info?: DaemonInfo) {
  let known: DaemonInfo | undefined;
  const hello = vi.fn(async () => {
    await new Promise((resolve) => setTimeout(resolve, saysAfterMs));
    // The rejection ends the wait as early as an answer does.
    if (!info) throw new Error('away');
    known = info;
  });
  return { readInfo: () => known, hello };
}

// The wait ends at 1800 ms: an answer after 1700 ms still counts, one after 1900 ms doesn't.
test.each([
  ['a machine with windows', machine(1700, windows), 'window-v2', 1700],
  ['a machine without', machine(10, { version: '1', capabilities: [] }), 'page', 10],
  ['a machine that is too slow', machine(1900, windows), 'page', 1800],
  ['a machine that is away', machine(5), 'page', 5],
])('%s', async (_, ports, route, waitedMs) => {
  vi.useFakeTimers({ now: 0 });
  // The clock starts at 0, so `Date.now()` is the time waited.
  const resolved = resolveTranscriptOpenRoute(ports).then((answer) => [answer, Date.now()]);
  await vi.runAllTimersAsync();
  expect(await resolved).toEqual([route, waitedMs]);
  vi.useRealTimers();
});

test('around a message every machine returns a page, and its capabilities are not requested', async () => {
  const ports = machine(0, windows);
  expect(await resolveTranscriptOpenRoute({ ...ports, aroundMessageId: 'm' })).toBe('page');
  expect(ports.hello).not.toHaveBeenCalled();
});
