import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { loadUnsentTexts, saveUnsentText } from '../settings/persistence';
import { storage } from '../store/storage';
import type { UnsentMessage } from '../submissions/unsentTexts';
import { requestsByHand } from '../transcript/windowSync/requestsByHand.fixture';
import { composed, openOutbox, stored } from './outbox.fixture';
import { recoverUnsentTexts } from './recoverUnsentTexts';
import { userRecord } from './userRecord';

const machine = vi.hoisted(() => ({ queue: vi.fn(), transcript: vi.fn() }));
const windows = vi.hoisted(() => ({ open: new Set<string>() }));
vi.mock('@/platform/openWindows', () => ({
  THIS_WINDOW: 'this',
  openWindows: async () => new Set(['this', ...windows.open]),
}));
vi.mock('../ops/messageQueue', () => ({ sessionQueueList: machine.queue }));
vi.mock('../sync', () => ({ sync: { findCanonicalUserMessageIds: machine.transcript } }));

let outbox: ReturnType<typeof openOutbox>;
beforeEach(() => {
  defaultKeyValueStore.clearAll();
  outbox = openOutbox();
  machine.queue.mockResolvedValue([composed('waits')]);
  machine.transcript.mockResolvedValue(['arrived']);
});
afterEach(() => outbox.endOutbox());

const kept = () => loadUnsentTexts().map(({ id }) => id);
const leaveBehind = (...ids: string[]) => {
  for (const [keptAt, id] of ids.entries())
    saveUnsentText({ sessionId: 'a', id, text: id, keptAt, windowId: 'closed' });
};

async function recover(signal = new AbortController().signal) {
  const taken: string[] = [];
  const take = (messages: UnsentMessage[]) => taken.push(...messages.map(({ text }) => text));
  const giveBack = ({ text }: UnsentMessage) => taken.splice(taken.indexOf(text), 1);
  await recoverUnsentTexts('a', { take, giveBack }, signal);
  return taken;
}

test('words stay on the device until their record has come, and are left to the run that shows them', async () => {
  outbox.addLocalSubmission('a', composed('one'), 'sending');
  outbox.addLocalSubmission('a', composed('two'), 'queued');
  outbox.markOptimisticUserMessageFailed('a', 'one');
  for (const session of storage.getState().sessions.values()) {
    const id = `direct to ${session.id}`;
    outbox.optimisticDelivery.showDirectMessage(session.id, userRecord(id, { text: id }, session, {}));
  }
  expect(await recover()).toEqual([]);
  expect(kept()).toEqual(['one', 'two', 'direct to a', 'direct to b']);

  outbox.upsertSessionMessages('a', [stored('two')]);
  storage.getState().deleteSession('b');
  expect(kept()).toEqual(['one', 'direct to a']);
});

test('words that are being withdrawn are kept until the composer has them, though the machine had them', () => {
  outbox.addLocalSubmission('a', composed('m'), 'queued');
  outbox.noteSubmissionInHostQueue('a', 'm', 'listed');
  expect(kept()).toEqual([]);
  outbox.beginSubmissionWithdrawal('a', 'm');
  expect(kept()).toEqual(['m']);
  outbox.forgetSubmission('a', 'm');
  expect(kept()).toEqual([]);
});

test('after a restart those come back, once, that are neither in the queue nor in the transcript', async () => {
  leaveBehind('lost', 'waits', 'arrived', 'lost too');
  expect(await Promise.all([recover(), recover()])).toEqual([['lost', 'lost too'], []]);
  // The composer drops them once the user has changed or sent them.
  expect(kept()).toEqual(['lost', 'lost too']);
  expect(await recover()).toEqual([]);
});

test('the messages of another window are left to it for as long as it is open', async () => {
  leaveBehind('lost');
  windows.open.add('closed');
  expect(await recover()).toEqual([]);
  windows.open.clear();
  expect(await recover()).toEqual(['lost']);
});

test('the composer has them while the machine cannot be asked, and keeps those that had not arrived', async () => {
  leaveBehind('lost', 'arrived');
  expect(await recover(AbortSignal.abort())).toEqual([]);
  const inComposer: string[] = [];
  const composer = {
    take: (messages: UnsentMessage[]) => inComposer.push(...messages.map(({ text }) => text)),
    giveBack: ({ text }: UnsentMessage) => inComposer.splice(inComposer.indexOf(text), 1),
  };
  const { signal } = new AbortController();

  // The machine is silent.
  const { clock } = outbox;
  const answers = requestsByHand<[], string[]>();
  machine.transcript.mockImplementationOnce(answers.ask);
  const asking = recoverUnsentTexts('a', composer, signal, clock);
  await vi.waitFor(() => expect(answers.waiting).toHaveLength(1));
  expect(inComposer).toEqual([]);
  clock.pass(1_500);
  expect(inComposer).toEqual(['lost', 'arrived']);
  answers.next().fail();
  await expect(asking).rejects.toThrow('unreachable');
  expect(inComposer).toEqual(['lost', 'arrived']);

  // A composer outlives its page, but not the app.
  machine.queue.mockRejectedValue(new Error('unreachable'));
  const takenAgain = async () => {
    const take = vi.fn();
    await recoverUnsentTexts('a', { ...composer, take }, signal, clock).catch(() => {});
    return take.mock.calls.flat(2);
  };
  expect(await takenAgain()).toEqual([]);
  for (const unsent of loadUnsentTexts()) saveUnsentText({ ...unsent, windowId: 'closed' });
  expect(await takenAgain()).toMatchObject([
    { id: 'lost', isInComposer: true },
    { id: 'arrived', isInComposer: true },
  ]);

  machine.queue.mockResolvedValue([]);
  await recoverUnsentTexts('a', composer, signal, clock);
  expect(inComposer).toEqual(['lost']);
  expect(kept()).toEqual(['lost']);
});

test('words that arrive after all, by the queue or the transcript, leave the composer again', async () => {
  leaveBehind('one', 'two', 'three');
  const taken = await recover();
  outbox.upsertSessionMessages('a', [stored('one')]);
  outbox.addLocalSubmission('a', composed('two'), 'queued');
  expect(taken).toEqual(['three']);
  expect(kept()).toEqual(['three']);
});
