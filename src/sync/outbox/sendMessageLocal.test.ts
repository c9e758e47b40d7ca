/*
 * Checks which parameters a direct message is sent with, and when a failed send is tried again.
 * The machine and the connection are plain functions passed in, so no socket is opened. The retry
 * tests also count the attempts, because the outcome alone would not show a message sent once too
 * often.
 */
import { expect, test, vi } from 'vitest';
import {
  buildSendMessageLocalParams,
  type DirectMessage,
  submitAfterSocketRecovery,
  submitSendMessageLocal,
} from './sendMessageLocal';

const message: DirectMessage = { sessionId: 'a', localId: 'm', text: 'hi', permissionMode: 'plan' };

test('only what a message has is sent, an empty display text included', () => {
  expect(Object.keys(buildSendMessageLocalParams(message))).toEqual([
    'requestId',
    'text',
    'images',
    'permission_mode',
    'id',
    'clientCapabilities',
    'ackOn',
  ]);
  const replyTo = { excerpt: 'how?' };
  expect(
    buildSendMessageLocalParams({ ...message, displayText: '', attachments: [], replyTo }),
  ).toMatchObject({ text: 'hi', images: [], permission_mode: 'plan', displayText: '', replyTo, id: 'm' });
});

test('a refusal of the machine is a failure', async () => {
  // The call itself succeeds here. The refusal is an ordinary answer, which becomes an error only
  // after `submitAfterSocketRecovery` has returned it.
  const refuse = async () => ({ success: false, error: 'PERMANENT_VALIDATION: too long' });
  await expect(submitSendMessageLocal(refuse, async () => {}, message)).rejects.toThrow('too long');
});

test.each([
  { failures: ['Socket not connected'], sent: 2, outcome: 'sent' },
  { failures: ['RPC request Timed Out', 'transport close'], sent: 2, outcome: 'transport close' },
  { failures: ['no such session'], sent: 1, outcome: 'no such session' },
])('after $failures it ends with "$outcome"', async ({ failures, sent, outcome }) => {
  const attempt = vi.fn(async () => 'sent');
  // Each failure is used up by one call, then 'sent' applies. Of two lost connections only the
  // first is caught, so the second attempt's 'transport close' is the outcome.
  for (const failure of failures) attempt.mockRejectedValueOnce(new Error(failure));
  const result = submitAfterSocketRecovery(attempt, async () => {});
  expect(await result.catch((error: Error) => error.message)).toBe(outcome);
  expect(attempt).toHaveBeenCalledTimes(sent);
});

test('nothing is sent again for another account', async () => {
  let isCurrent = true;
  const guard = () => {
    if (!isCurrent) throw new Error('Submission identity changed');
  };
  const attempt = vi.fn().mockRejectedValue(new Error('transport close'));
  // The account changes during the wait, after the guard has passed twice. Its third call, right
  // before the second attempt, is the one that throws.
  const signInAsAnother = async () => {
    isCurrent = false;
  };
  await expect(submitAfterSocketRecovery(attempt, signInAsAnother, guard)).rejects.toThrow(
    'Submission identity changed',
  );
  expect(attempt).toHaveBeenCalledOnce();
});
