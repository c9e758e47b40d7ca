import { expect, test } from 'vitest';
import { composeOutboxMessage, type OutboxMessage } from './outboxMessage';
import {
  addLocalSubmission,
  beginWithdrawal,
  forgetSubmission,
  markFailed,
  markSending,
  markUnconfirmed,
  mergeHostQueue,
  queuedPayloads,
  rollbackToQueued,
  type Submission,
  type SubmissionState,
} from './submissions';

function message(id: string, text = id): OutboxMessage {
  return composeOutboxMessage({ id, text, images: [], skills: [], goalMode: false, goalBudget: null }, 1);
}

const idsAndStates = (submissions: readonly Submission[]) =>
  submissions.map(({ id, state }) => `${id} ${state}`);

/** One message that got its state while read 4 was the newest. */
function inState(state: SubmissionState): readonly Submission[] {
  const sending = addLocalSubmission([], message('a'), 'sending', 4);
  switch (state) {
    case 'sending':
      return sending;
    case 'queued':
      return rollbackToQueued(sending, 'a');
    case 'withdrawing':
      return beginWithdrawal(rollbackToQueued(sending, 'a'), 'a');
    case 'failed':
      return markFailed(sending, 'a', 'no way');
    case 'unconfirmed':
      return markUnconfirmed(sending, 'a');
    case 'forgotten':
      return forgetSubmission(sending, 'a', 4);
  }
}

test.each<{ state: SubmissionState; listed: SubmissionState; missing: SubmissionState | null }>([
  { state: 'queued', listed: 'queued', missing: 'queued' },
  { state: 'withdrawing', listed: 'withdrawing', missing: 'withdrawing' },
  { state: 'sending', listed: 'sending', missing: 'sending' },
  { state: 'failed', listed: 'queued', missing: 'failed' },
  { state: 'unconfirmed', listed: 'queued', missing: 'unconfirmed' },
  { state: 'forgotten', listed: 'forgotten', missing: null },
])('a $state message after a read of the queue that lists it, and one that does not', (row) => {
  const submissions = inState(row.state);
  expect(idsAndStates(mergeHostQueue(submissions, [message('a')], 5))).toEqual([`a ${row.listed}`]);
  expect(idsAndStates(mergeHostQueue(submissions, [], 5))).toEqual(row.missing ? [`a ${row.missing}`] : []);

  // The answer of read 4 may be older than the change.
  expect(mergeHostQueue(submissions, [message('a')], 4)).toBe(submissions);
  expect(mergeHostQueue(submissions, [], 4)).toBe(submissions);
});

test('a withdrawn message is not restored by an answer that was under way', () => {
  let submissions = mergeHostQueue([], [message('a'), message('b')], 1);
  submissions = forgetSubmission(beginWithdrawal(submissions, 'a'), 'a', 2);
  submissions = mergeHostQueue(submissions, [message('a'), message('b')], 2);
  expect(queuedPayloads(submissions)).toEqual([message('b')]);
  expect(idsAndStates(mergeHostQueue(submissions, [message('b')], 3))).toEqual(['b queued']);
});

test('a message that left the queue shows for one more read, until its row is there', () => {
  const waiting = mergeHostQueue([], [message('a')], 1);
  const missed = mergeHostQueue(waiting, [], 2);
  expect(idsAndStates(missed)).toEqual(['a queued']);
  expect(mergeHostQueue(missed, [], 3)).toEqual([]);
  expect(mergeHostQueue(missed, [message('a')], 3)).toEqual(waiting);
});

test('a message written here that left the queue waits until the transcript has been asked as well', () => {
  let submissions = addLocalSubmission([], message('a'), 'queued', 0);
  submissions = mergeHostQueue(submissions, [message('a')], 1);
  for (const read of [2, 3, 4]) submissions = mergeHostQueue(submissions, [], read);
  expect(idsAndStates(submissions)).toEqual(['a queued']);
});

test('a message that was taken out of the queue to be steered is kept when it has to wait again', () => {
  let submissions = mergeHostQueue([], [message('a')], 1);
  submissions = rollbackToQueued(markSending(submissions, 'a', 1), 'a');
  for (const read of [2, 3, 4]) submissions = mergeHostQueue(submissions, [], read);
  expect(idsAndStates(submissions)).toEqual(['a queued']);
});

test('waiting messages stand in the order of the queue, the others keep their places', () => {
  let submissions = addLocalSubmission(undefined, message('mine'), 'queued', 0);
  submissions = addLocalSubmission(submissions, message('sent'), 'sending', 0);
  submissions = addLocalSubmission(submissions, message('on its way'), 'queued', 0);
  submissions = mergeHostQueue(submissions, [message('theirs'), message('mine', 'edited there')], 1);
  expect(idsAndStates(submissions)).toEqual([
    'theirs queued',
    'sent sending',
    'on its way queued',
    'mine queued',
  ]);
  expect(queuedPayloads(submissions).map(({ text }) => text)).toEqual([
    'theirs',
    'on its way',
    'edited there',
  ]);
  expect(mergeHostQueue(submissions, [message('theirs'), message('mine', 'edited there')], 2)).toBe(
    submissions,
  );
});

test('nothing but adding it again revives a forgotten message', () => {
  const forgotten = inState('forgotten');
  for (const late of [
    markSending(forgotten, 'a', 5),
    rollbackToQueued(forgotten, 'a'),
    markFailed(forgotten, 'a'),
    markUnconfirmed(forgotten, 'a'),
  ]) {
    expect(late).toBe(forgotten);
  }
  expect(idsAndStates(addLocalSubmission(forgotten, message('a'), 'sending', 5))).toEqual(['a sending']);
});

test('a retry forgets why the message failed, and only a waiting message is withdrawn', () => {
  const failed = inState('failed');
  expect(failed[0]?.failureReason).toBe('no way');
  expect(markFailed(failed, 'a', 'no way')).toBe(failed);
  const retried = addLocalSubmission(failed, message('a', 'again'), 'sending', 5);
  expect(retried).toEqual([{ id: 'a', state: 'sending', payload: message('a', 'again'), changedAtRead: 5 }]);
  expect(beginWithdrawal(retried, 'a')).toBe(retried);
});
