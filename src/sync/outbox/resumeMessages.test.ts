import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { defaultKeyValueStore } from '@/platform/keyValueStore';
import { forgetKeptComposers } from '../cache/keptComposers';
import { noteAccountChange } from '../server/captureAccount';
import { loadUnsentTexts, saveUnsentText } from '../settings/persistence';
import { storage } from '../store/storage';
import type { OutboxMessage } from '../submissions/outboxMessage';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { composed, openOutbox, shown, stored } from './outbox.fixture';
import { resumeMessages } from './resumeMessages';

const windows = vi.hoisted(() => ({ open: new Set<string>() }));
vi.mock('@/platform/openWindows', () => ({
  THIS_WINDOW: 'this',
  openWindows: async () => new Set(['this', ...windows.open]),
  inTurnOfWindows: (_name: string, task: () => Promise<void>) => task(),
}));
const machineGetSession = vi.hoisted(() => vi.fn(() => new Promise(() => {})));
vi.mock('../ops/sessionLists', () => ({ machineGetSession }));

let outbox: ReturnType<typeof openOutbox>;
beforeEach(async () => {
  defaultKeyValueStore.clearAll();
  await forgetKeptComposers();
  windows.open.clear();
  outbox = openOutbox();
});
afterEach(() => outbox.endOutbox());

const image = { id: 'i', uri: 'data:image/png;base64,AAAA', media_type: 'image/png', data: 'AAAA' };
const whole: OutboxMessage = {
  ...composed('whole'),
  images: [image],
  replyTo: { excerpt: 'how?' },
  goalMode: true,
  goalBudget: 5,
};

function restart(): void {
  outbox.endOutbox();
  outbox = openOutbox();
  for (const unsent of loadUnsentTexts()) saveUnsentText({ ...unsent, windowId: 'closed' });
}

async function resumed(): Promise<OutboxMessage[]> {
  const messages: OutboxMessage[] = [];
  await resumeMessages((sessionId, message) => {
    messages.push(message);
    outbox.addLocalSubmission(sessionId, message, 'queued');
  });
  return messages;
}

test('what was still to be sent goes on in its order, once, and as it was composed', async () => {
  outbox.addLocalSubmission('a', { ...whole, createdAt: 2 }, 'queued');
  // The clock was set back.
  outbox.addLocalSubmission('a', { ...composed('later'), createdAt: 1 }, 'sending');
  for (const _start of [1, 2]) {
    restart();
    const [first, second] = await Promise.all([resumed(), resumed()]);
    expect([...first, ...second]).toMatchObject([{ ...whole, createdAt: 2 }, { id: 'later' }]);
  }
});

test.each<[string, happens: () => void | Promise<void>]>([
  ['the machine has it', () => outbox.noteSubmissionInHostQueue('a', 'm', 'listed')],
  ['it was withdrawn', () => outbox.forgetSubmission('a', 'm')],
  ['another window has it', () => void windows.open.add('closed')],
  ['its conversation is deleted', () => storage.getState().deleteSession('a')],
])('a message does not go on by itself after a restart if %s', async (_, happens) => {
  outbox.addLocalSubmission('a', composed('m'), 'queued');
  await happens();
  restart();
  expect(await resumed()).toEqual([]);
});

test('a machine that does not answer holds up only its own conversations', async () => {
  outbox.addLocalSubmission('a', composed('m'), 'queued');
  restart();
  for (const unsent of loadUnsentTexts())
    saveUnsentText({ ...unsent, sessionId: 'elsewhere', machineId: 'silent', keptAt: 0 });
  const sent: string[] = [];
  void resumeMessages((sessionId) => sent.push(sessionId));
  await settled();
  expect(machineGetSession).toHaveBeenCalledWith('silent', 'elsewhere');
  expect(sent).toEqual(['a']);
});

test('a message whose images the device could not keep has failed, and another account sends nothing', async () => {
  outbox.addLocalSubmission('a', whole, 'queued');
  restart();
  const messages = resumed();
  noteAccountChange();
  expect(await messages).toEqual([]);
  expect(shown().submissions).toEqual([]);
  await forgetKeptComposers();
  expect(await resumed()).toEqual([]);
  expect(shown().submissions).toEqual(['whole failed']);
});

test('what has failed is there again whole, as a failed message, and an answer goes back to where it was written', async () => {
  outbox.addLocalSubmission('a', whole, 'queued');
  outbox.markOptimisticUserMessageFailed('a', 'whole');
  const answer = { ...composed('answer'), answers: { cardId: 'c' } };
  outbox.addLocalSubmission('b', answer, 'sending');
  outbox.markOptimisticUserMessageFailed('b', 'answer');
  // The server refused a reply that was typed into a notification.
  saveUnsentText({ sessionId: 'a', id: 'refused', text: 'Yes', keptAt: 0 });
  restart();
  expect(await resumed()).toMatchObject([answer]);
  expect(shown()).toEqual({
    rows: ['refused failed', 'whole failed'],
    submissions: ['refused failed', 'whole failed'],
  });
  expect(storage.getState().sessionSubmissions.get('a')?.[1]?.payload).toMatchObject(whole);
  expect(loadUnsentTexts()).toHaveLength(3);
});

test.each([
  { writtenAt: 20, hasOlder: true, rows: ['first', 'm failed', 'second'] },
  { writtenAt: 5, hasOlder: false, rows: ['m failed', 'first', 'second'] },
  // Older pages join before the first row.
  { writtenAt: 5, hasOlder: true, rows: ['first', 'm failed', 'second'] },
])(
  'what has failed stands where it was written: $writtenAt, $hasOlder',
  async ({ writtenAt, hasOlder, rows }) => {
    outbox.addLocalSubmission('a', { ...composed('m'), createdAt: writtenAt }, 'sending');
    outbox.markOptimisticUserMessageFailed('a', 'm');
    restart();
    const page = ['first', 'second'].map((id, at) => ({ ...stored(id), createdAt: 10 + 20 * at }));
    storage.getState().applySessionMessagesLocal('a', page, hasOlder);
    await resumed();
    expect(shown().rows).toEqual(rows);
  },
);

test('messages stay on the device until their record has come, or the composer has them again', () => {
  const kept = () => loadUnsentTexts().map(({ id }) => id);
  for (const id of ['one', 'two']) outbox.addLocalSubmission('a', composed(id), 'queued');
  outbox.noteSubmissionInHostQueue('a', 'one', 'listed');
  expect(kept()).toEqual(['two']);
  outbox.beginSubmissionWithdrawal('a', 'one');
  expect(kept()).toEqual(['two', 'one']);
  outbox.forgetSubmission('a', 'one');
  outbox.upsertSessionMessages('a', [stored('two')]);
  expect(kept()).toEqual([]);
});
