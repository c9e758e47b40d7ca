/*
 * Runs the outbox against the real store, with time and the engine's requests moved by hand. A
 * changed submission reaches projectSubmissions through the store's subscription, which draws or
 * removes the bubble and starts or ends the wait for the record. When a pause runs out, the look
 * asks first for a load and then for the message's details, so a test has to settle the two in
 * that order. Most checks compare rows and submissions together, because the two can differ while
 * a message is under way.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { noteTime } from '@/utils/otherClocks';
import { storage } from '../store/storage';
import { textRecord, textRecords } from '../store/testRecords.fixture';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { ACCEPTED_RECONCILE_BACKOFF_MS, ACK_TIMEOUT_MS } from './optimisticDelivery';
import { composed, openOutbox, shown, stored } from './outbox.fixture';
import { pendingQueueSync } from './pendingQueueSync';

/**
 * The defaults only satisfy the type checker, for which an array element may be undefined. The
 * pauses are 60_000 and 120_000 ms.
 */
const [SECOND_LOOK_MS = 0, THIRD_LOOK_MS = 0] = ACCEPTED_RECONCILE_BACKOFF_MS;

let outbox: ReturnType<typeof openOutbox>;

beforeEach(() => {
  outbox = openOutbox();
});

// Every outbox subscribes to the one shared store. Without this, the outbox of an earlier test
// would go on projecting submissions and starting waits on its own clock.
afterEach(() => outbox.endOutbox());

/** Lets time pass until the delivery is checked, and the transcript's page comes in. */
async function lookAfter(ms: number, page: () => void = () => {}): Promise<void> {
  // This ends the pause in awaitRecord, whose check then waits for the load. The page comes in
  // while that load is open. Afterwards the details request is waiting, and the caller has to
  // answer it or let it fail.
  outbox.clock.pass(ms);
  await settled();
  page();
  outbox.loads.next().answer();
  await settled();
}

/** Replaces the resident transcript with its newest page. */
function replaceTranscript(...ids: string[]): void {
  const page = ids.map((id) => stored(id));
  outbox.optimisticDelivery.onUpsert('a', page);
  storage.getState().applySessionMessagesLocal('a', page, false, { source: 'network', isFirstPage: true });
  // The subscription reacts only to changed submissions. A page without any of their records
  // changes none, so this call is what brings back the bubbles that the page took away.
  outbox.optimisticDelivery.projectSubmissions('a', storage.getState().sessionSubmissions.get('a') ?? []);
}

test('a bubble becomes the row that its machine keeps, with all that it showed', () => {
  const skill = { id: 's', name: 'review', description: 'Reads' };
  const image = { uri: 'blob:1', media_type: 'image/png', data: 'AA==' };
  outbox.addLocalSubmission('a', { ...composed('m', 'go'), skills: [skill], images: [image] }, 'sending');
  const bubble = storage.getState().sessionMessages.get('a')?.messages[0];
  expect(bubble).toMatchObject({
    displayText: '@review go',
    images: [{ data: 'AA==' }],
    meta: { deliveryState: 'sending', permissionMode: 'default' },
  });

  // The stored record holds the sent text but no displayText, so the row can only have that from
  // its bubble. For this, onUpsert writes the record over the bubble before it forgets the
  // submission.
  const text = bubble?.kind === 'user-text' ? bubble.text : '';
  outbox.upsertSessionMessages('a', [stored('m', text)]);
  expect(shown()).toEqual({ rows: ['m'], submissions: ['m forgotten'] });
  expect(storage.getState().sessionMessages.get('a')?.messages[0]).toMatchObject({
    id: bubble?.id,
    displayText: '@review go',
  });
});

test('an effort that only the agent knows does not keep a message from showing', () => {
  storage.getState().updateSessionRuntimeEffort('a', 'ludicrous');
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  expect(shown().rows).toEqual(['m sending']);
});

test('a message without any sign of its arrival has failed after one look at the transcript', async () => {
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  outbox.clock.pass(ACK_TIMEOUT_MS - 1);
  await settled();
  // After 29_999 of the 30_000 ms nothing has been requested yet.
  expect(outbox.loads.waiting).toEqual([]);

  await lookAfter(1);
  expect(shown().rows).toEqual(['m sending']);
  // No record and no acceptance lead to noteFailed at once, without the two longer pauses.
  outbox.details.next().answer([]);
  await settled();
  expect(shown()).toEqual({ rows: ['m failed'], submissions: ['m failed'] });
});

test('a message that its machine has, while the transcript is behind, is delivered', async () => {
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  await lookAfter(ACK_TIMEOUT_MS);
  expect(outbox.details.waiting[0]?.args).toEqual(['a', ['m']]);
  // The load brought no row, but the record found by its id goes through onUpsert and settles the
  // message just as an arriving row would.
  outbox.details.next().answer([stored('m')]);
  await settled();
  expect(shown()).toEqual({ rows: ['m'], submissions: ['m forgotten'] });
});

test('an accepted message that never shows up is unconfirmed after three looks', async () => {
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  outbox.noteSubmissionAccepted('a', 'm');
  // Each pause starts only after the look before it has ended, so the verdict falls after 30 + 60
  // + 120 = 210 seconds.
  for (const pauseMs of [ACK_TIMEOUT_MS, SECOND_LOOK_MS, THIRD_LOOK_MS]) {
    expect(shown().rows).toEqual(['m sending']);
    await lookAfter(pauseMs);
    // A failed request counts as no record. Since the message was accepted, awaitRecord goes on to
    // its next pause instead of failing it.
    outbox.details.next().fail();
    await settled();
  }
  expect(shown()).toEqual({ rows: ['m unconfirmed'], submissions: ['m unconfirmed'] });

  // The wait is over by now, but the submission is still there, so a late record can settle it.
  outbox.upsertSessionMessages('a', [stored('m')]);
  expect(shown()).toEqual({ rows: ['m'], submissions: ['m forgotten'] });
});

test.each<[what: string, happens: () => void, rows: string[], submissions: string[]]>([
  ['its row arrives', () => outbox.upsertSessionMessages('a', [stored('m')]), ['m'], ['m forgotten']],
  ['the machine accepts it', () => outbox.noteSubmissionAccepted('a', 'm'), ['m sending'], ['m sending']],
  [
    'its sending fails',
    () => outbox.markOptimisticUserMessageFailed('a', 'm', 'too long'),
    ['m failed too long'],
    ['m failed'],
  ],
  ['it has to wait in the queue', () => outbox.rollbackSubmissionToQueued('a', 'm'), [], ['m queued']],
  [
    'it is sent anew',
    () => {
      // Going back to the queue ends the first watch, and sending starts another under the same
      // key. The old look must therefore compare the watch itself: finding just any watch there,
      // it would fail the new attempt.
      outbox.rollbackSubmissionToQueued('a', 'm');
      outbox.markSubmissionSending('a', 'm');
    },
    ['m sending'],
    ['m sending'],
  ],
])(
  'what happens during a look counts for more than its verdict: %s',
  async (_, happens, rows, submissions) => {
    outbox.addLocalSubmission('a', composed('m'), 'sending');
    await lookAfter(ACK_TIMEOUT_MS, happens);
    // This answer alone would make an unaccepted message fail, so a row without "failed" shows
    // that the event was respected.
    outbox.details.next().answer([]);
    await settled();
    expect(shown()).toEqual({ rows, submissions });
  },
);

test('the row may come before the answer to the sending, and after its failure', async () => {
  outbox.addLocalSubmission('a', composed('early'), 'sending');
  outbox.upsertSessionMessages('a', [stored('early')]);
  // The submission is already forgotten, and neither call may revive it. noteAccepted remembers an
  // id only while its state is "sending".
  outbox.markSubmissionSending('a', 'early');
  outbox.noteSubmissionAccepted('a', 'early');
  outbox.addLocalSubmission('a', composed('late'), 'sending');
  outbox.markOptimisticUserMessageFailed('a', 'late');
  expect(outbox.reloads).toEqual(['a']);
  outbox.upsertSessionMessages('a', [stored('late')]);
  expect(shown()).toEqual({ rows: ['early', 'late'], submissions: ['early forgotten', 'late forgotten'] });
  // Both waits ended when their messages left "sending", so the timeout finds nothing to check.
  outbox.clock.pass(ACK_TIMEOUT_MS);
  await settled();
  expect(outbox.loads.waiting).toEqual([]);
});

test('a message that was given up too early goes on when the answer comes after all', async () => {
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  await lookAfter(ACK_TIMEOUT_MS);
  outbox.details.next().fail();
  await settled();
  expect(shown().rows).toEqual(['m failed']);
  // noteAccepted first returns the failed message to "sending", which starts a new wait, and then
  // marks it as accepted.
  outbox.noteSubmissionAccepted('a', 'm');
  expect(shown()).toEqual({ rows: ['m sending'], submissions: ['m sending'] });
});

test('a retried message is shown as sending, without the reason of its failure', () => {
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  // This goes to the queue directly, the same one that the outbox uses, and so asks for no reload.
  pendingQueueSync.noteFailed('a', 'm', 'no way');
  expect(shown().rows).toEqual(['m failed no way']);
  pendingQueueSync.addLocal('a', composed('m'), 'sending');
  expect(shown().rows).toEqual(['m sending']);
});

test('a page that replaces the transcript removes no outgoing message, and delays no verdict', async () => {
  for (const id of ['lost', 'sent', 'waiting']) outbox.addLocalSubmission('a', composed(id), 'sending');
  outbox.markOptimisticUserMessageFailed('a', 'lost', 'too long');
  // A queued message has no bubble, so "waiting" is missing from the rows below but remains among
  // the submissions.
  outbox.rollbackSubmissionToQueued('a', 'waiting');
  replaceTranscript('old');
  expect(shown().rows).toEqual(['old', 'lost failed too long', 'sent sending']);

  // The first look in a new conversation brings such a page itself.
  await lookAfter(ACK_TIMEOUT_MS, () => replaceTranscript());
  // The page redrew the bubble but did not restart its wait, since watch() keeps an existing one.
  // The verdict still falls after the first 30 seconds.
  outbox.details.next().answer([]);
  await settled();
  expect(shown().rows).toEqual(['lost failed too long', 'sent failed']);

  replaceTranscript('sent');
  expect(shown()).toEqual({
    rows: ['sent', 'lost failed too long'],
    submissions: ['lost failed', 'sent forgotten', 'waiting queued'],
  });
});

test('a failed message that could not be sent again stays, and arrives with a later attempt', () => {
  const sendAgain = () => outbox.optimisticDelivery.showDirectMessage('a', stored('m'));
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  outbox.markOptimisticUserMessageFailed('a', 'm');
  // The row loses its failure and looks like a record, while the submission is "sending".
  // showBubble leaves such a row alone until the state changes.
  sendAgain();
  expect(shown()).toEqual({ rows: ['m'], submissions: ['m sending'] });
  outbox.markOptimisticUserMessageFailed('a', 'm');
  // The kept direct record is what the failed bubble is made from again after the page.
  replaceTranscript('old');
  expect(shown()).toEqual({ rows: ['old', 'm failed'], submissions: ['m failed'] });

  sendAgain();
  outbox.upsertSessionMessages('a', [stored('m')]);
  expect(shown()).toEqual({ rows: ['old', 'm'], submissions: ['m forgotten'] });
});

test('a message past the queue survives every page, while it is sent and after it failed', () => {
  outbox.optimisticDelivery.showDirectMessage('a', stored('m'));
  replaceTranscript('old');
  expect(shown()).toEqual({ rows: ['old', 'm sending'], submissions: ['m sending'] });
  outbox.markOptimisticUserMessageFailed('a', 'm');
  // The bubble now carries a delivery state, unlike the row that the first page took away, and
  // must survive in this form too.
  replaceTranscript('old');
  expect(shown()).toEqual({ rows: ['old', 'm failed'], submissions: ['m failed'] });
  replaceTranscript('old', 'm');
  expect(shown()).toEqual({ rows: ['old', 'm'], submissions: ['m forgotten'] });
});

test('two sessions may use the same id', () => {
  for (const sessionId of ['a', 'b']) outbox.addLocalSubmission(sessionId, composed('m'), 'sending');
  outbox.upsertSessionMessages('b', [stored('m')]);
  expect(shown('a')).toEqual({ rows: ['m sending'], submissions: ['m sending'] });
  expect(shown('b')).toEqual({ rows: ['m'], submissions: ['m forgotten'] });
});

test('no request is sent for a session that was deleted', async () => {
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  // The pause still runs out, but awaitRecord looks for the session before it requests anything.
  storage.getState().deleteSession('a');
  outbox.clock.pass(ACK_TIMEOUT_MS);
  await settled();
  expect(outbox.loads.waiting).toEqual([]);
});

test('a message stands below what was read, though the clock of its machine is ahead', () => {
  const [ahead] = textRecords(1, 1).map((record) => ({ ...record, createdAt: Date.now() + 60_000 }));
  if (ahead) outbox.upsertSessionMessages('a', [ahead]);
  // The ids are in reverse alphabetical order, so sorting by id could not give the expected rows.
  for (const id of ['m', 'l']) outbox.addLocalSubmission('a', composed(id), 'sending');
  expect(shown().rows).toEqual(['r1', 'm sending', 'l sending']);
});

test('what comes later stands below a message that never arrived, though the clock of its machine is behind', () => {
  const behind = Date.now() - 3_600_000;
  noteTime('m', behind);
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  outbox.markOptimisticUserMessageFailed('a', 'm');
  // One second after the sending by the machine's clock, but almost an hour before it by this
  // device's. The failed bubble must keep its place from when it was sent.
  outbox.upsertSessionMessages('a', [{ ...textRecord(1), createdAt: behind + 1_000 }]);
  expect(shown().rows).toEqual(['m failed', 'r1']);
  // Keeps the hour's lag out of later tests.
  noteTime('m', Date.now());
});

test('a message past the queue stands above its answer, though the clock of its machine is behind', () => {
  // stored() counts its times up from 1, far below Date.now(). If the row kept this time, the
  // answer would stand above it.
  outbox.optimisticDelivery.showDirectMessage('a', { ...stored('m'), createdAt: Date.now() });
  outbox.upsertSessionMessages('a', [stored('m'), stored('answer')]);
  expect(shown().rows).toEqual(['m', 'answer']);
});

test('a device that slept through the wait checks the transcript before the message fails', async () => {
  outbox.addLocalSubmission('a', composed('m'), 'sending');
  // 300 seconds exceed all three pauses together, yet only the first has begun, so a single look
  // is made.
  await lookAfter(10 * ACK_TIMEOUT_MS);
  expect(shown().rows).toEqual(['m sending']);
  outbox.details.next().answer([stored('m')]);
  await settled();
  expect(shown().rows).toEqual(['m']);
});
