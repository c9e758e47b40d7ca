/*
 * Drives an `InterestReport` with a clock moved by hand and a fake socket whose answers the test
 * gives itself. `setUp` builds them together: an emit that finds a connection is recorded in
 * `sent` with a function that acknowledges it, so a test can answer late, refuse or stay silent.
 * Timeouts and retries run only when the test passes time on the clock.
 */
import { expect, test } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import { type Interest, InterestReport, SESSION_INTEREST_CAPABILITY } from './interestReport';

const interestIn = (...sessionIds: string[]): Interest => ({ sessionIds, relayCopyMachineIds: [] });

function setUp() {
  const clock = manualClock();
  const server = { capabilities: [SESSION_INTEREST_CAPABILITY], isConnected: true };
  const sent: { sessionIds: readonly string[]; answer: (acknowledgement?: unknown) => void }[] = [];
  const report = new InterestReport(
    {
      hasServerCapability: (name) => server.capabilities.includes(name),
      emitWithOptionalAck: (_, payload, onAck) => {
        if (!server.isConnected) return false;
        const { sessionIds } = payload as Interest;
        sent.push({ sessionIds, answer: (acknowledgement) => onAck?.(acknowledgement) });
        return true;
      },
    },
    clock,
  );
  return { clock, server, sent, report };
}

test('the interest is reported once, and again only when it has changed', () => {
  const { sent, report, server } = setUp();
  report.publish(interestIn('a'));
  report.publish(interestIn('a'));
  expect([sent.length, report.status]).toEqual([1, 'pending']);
  sent[0]?.answer();
  report.publish(interestIn('a'));
  expect([sent.length, report.status]).toEqual([1, 'acked']);

  // The capability is checked before the interest is compared, so even a changed one stays unsent.
  server.capabilities = [];
  report.publish(interestIn('b'));
  expect(sent).toHaveLength(1);
});

test('a quick change to another session and back is still reported', () => {
  const { sent, report } = setUp();
  report.publish(interestIn('a'));
  sent[0]?.answer({ ok: true });
  report.publish(interestIn('b'));
  report.publish(interestIn('a'));
  expect(sent.map(({ sessionIds }) => sessionIds)).toEqual([['a'], ['b'], ['a']]);
  // The refusal belongs to the second report, and the third has raised `sequence` since, so it
  // starts no retry.
  sent[1]?.answer({ ok: false });
  expect(report.status).toBe('pending');
});

test('a refusal and a missing answer are followed by four more attempts, and a late answer ends them', () => {
  const { clock, sent, report } = setUp();
  const statuses: string[] = [];
  report.onStatusChange(() => {
    throw new Error('broken');
  });
  report.onStatusChange((status) => statuses.push(status));
  report.publish(interestIn('a'));
  sent[0]?.answer({ ok: false });
  // The refusal starts the first delay at once; the later attempts get no answer and fail after
  // 1500 ms, which starts the next delay.
  for (const [index, delayMs] of [1000, 2000, 4000, 8000].entries()) {
    clock.pass(delayMs - 1);
    expect(sent).toHaveLength(index + 1);
    clock.pass(1);
    expect(sent).toHaveLength(index + 2);
    clock.pass(1500);
    expect(report.status).toBe('failed');
  }
  clock.pass(100_000);
  expect(sent).toHaveLength(5);
  expect(statuses.slice(0, 4)).toEqual(['pending', 'failed', 'pending', 'failed']);

  // Failure has cleared `reported`, so the same interest goes out again with a fresh count of
  // failures. It times out, and the late answer cancels the retry that was due after 1000 ms.
  report.publish(interestIn('a'));
  clock.pass(1500);
  sent[5]?.answer('fine');
  clock.pass(100_000);
  expect([sent.length, report.status]).toEqual([6, 'acked']);
});

test('without a connection nothing is waited for', () => {
  const { clock, server, sent, report } = setUp();
  report.publish(interestIn('a'));
  report.clear();
  sent[0]?.answer({ ok: false });
  server.isConnected = false;
  report.publish(interestIn('a'));
  clock.pass(100_000);
  expect([sent.length, report.status]).toEqual([1, 'idle']);
  // The failed emit set neither a timer nor `reported`, so the same interest can be sent on
  // reconnection.
  server.isConnected = true;
  report.publish(interestIn('a'));
  expect(sent).toHaveLength(2);
});
