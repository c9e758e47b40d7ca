/*
 * Starts the same call twice on a fresh machine, hangs up once, and expects a single history entry
 * whose length comes from the machine's clock.
 */
import { expect, test } from 'vitest';
import { startTestMachine } from './testMachine';

test("a call that is requested twice is one call, and is listed in its contact's history", async () => {
  const { onMachine, clock, end } = await startTestMachine();
  const { data: contacts } = await onMachine<{ data: { id: string }[] }>('live-contacts');
  const contactId = contacts[0]?.id;
  const start = () =>
    onMachine<{ data: { callId: string } }>('live-call-start', {
      contactId,
      transport: 'rtc',
      dialToken: 'd',
    });
  const startedAt = clock.now();
  const { data: call } = await start();
  // Requested while the first call still runs, so the same callId must come back.
  expect((await start()).data).toEqual(call);

  const ended = clock.sleep(5000);
  await clock.until(() => clock.now() >= startedAt + 5000);
  await ended;
  // The clock has moved on 5000 ms since startedAt, hence 5 seconds.
  await onMachine('live-call-hangup', { callId: call.callId });
  expect(await onMachine('live-contact-history', { contactId, limit: 50 })).toEqual({
    success: true,
    data: [{ startedAt, durationSecs: 5 }],
  });
  await end();
});
