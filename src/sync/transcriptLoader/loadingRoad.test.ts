/** Whole transcripts, opened and paged, by both ways of reading them. */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { readTranscript } from '../../../local-platform/machine/operations/transcript';
import { storage } from '../store/storage';
import { addLiveSubscriber, removeLiveSubscriber } from '../transcript/loadRules/liveSubscription';
import { normalizedOf, parsedChronological } from '../transcript/records/persistedRows';
import { settled } from '../transcript/windowSync/requestsByHand.fixture';
import { type OpenLoading, openLoading, WINDOWS } from './loading.fixture';

// A load that is put off ends with its test: it would read the next one's transcript.
beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => {
  removeLiveSubscriber('a');
  vi.useRealTimers();
});

describe.each([
  ['by windows', WINDOWS],
  ['by pages', []],
])('a transcript read %s', (_, capabilities) => {
  test('is shown without a gap from its newest message back to its first', async () => {
    const { loading, shown, span } = openLoading({ capabilities, rows: 2000 });
    await loading.loadVisibleSessionMessages('a');
    const [opened, newest] = span();
    let [first, last] = [opened, newest];
    while (shown().hasOlderMessages) {
      expect(await loading.loadOlderMessages('a')).toBe(true);
      const [nextFirst, nextLast] = span();
      // Each page must reach further back while the window still holds the message it began with;
      // otherwise the reader would lose the place between two pages.
      expect(nextFirst).toBeLessThan(first);
      expect(nextLast).toBeGreaterThanOrEqual(first);
      [first, last] = [nextFirst, nextLast];
    }
    // The window is bounded: on the way to the start it has let go of the newest messages, so the
    // way back needs a load of its own.
    expect(first).toBe(0);
    expect(last).toBeLessThan(newest);
    expect(await loading.loadLatestMessages('a')).toBe(true);
    expect(span()).toEqual([opened, newest]);
  });

  test('continues from the message that the user jumped to', async () => {
    const { loading, shown, span, say } = openLoading({
      capabilities: [...capabilities, 'session-message-anchor.v1'],
      rows: 2000,
    });
    await loading.loadVisibleSessionMessages('a');
    await loading.loadMessagesAround('a', 'a-695');
    const [first, last] = span();
    const live = say('live') ?? expect.fail('the row is new');
    // The store is given the new row directly. A window that ends before the newest message must
    // not take it, since the rows between are not loaded.
    storage.getState().upsertSessionMessages('a', normalizedOf(parsedChronological([live], 'oldest-first')));
    expect([span(), shown().hasNewerMessages]).toEqual([[first, last], true]);
    await loading.loadOlderMessages('a');
    expect(span()[0]).toBeLessThan(first);
    expect(span()[1]).toBeLessThanOrEqual(last);
    await loading.loadLatestMessages('a');
    expect(shown().messages.at(-1)?.realID).toBe('live');
  });

  test('is read on from an old window until its newest message, which new ones then follow', async () => {
    const { loading, shown, span, say, work, turns, push } = openLoading({
      capabilities: [...capabilities, 'session-message-anchor.v1'],
      rows: 300,
    });
    work('task', { type: 'tool-call', id: 'task', callId: 't', name: 'Task', input: {} });
    const chain = { isSidechain: true, parentToolUseId: 't' };
    // The steps become children of the task, so 120 rows in succession add no message of their
    // own, and the pages of newer ones have to get past them.
    for (let step = 0; step < 120; step++) work(`step ${step}`, { type: 'message', message: 'x', ...chain });
    turns(20);
    await loading.loadVisibleSessionMessages('a');
    await loading.loadMessagesAround('a', 'a-150');
    let last = span()[1];
    while (shown().hasNewerMessages) {
      // The end moves away by two messages before each page, so the loop ends only if the pages
      // gain on it. The pushed turn itself must not join a window that has not reached the end.
      push(turns(1));
      expect(await loading.loadNewerMessages('a')).toBe(true);
      const [first, next] = span();
      expect(first).toBeLessThan(last);
      expect(next).toBeGreaterThan(last);
      last = next;
    }
    expect(shown().messages.at(-1)?.realID).toMatch(/^answer/);
    push([say('live') ?? expect.fail('the row is new')]);
    expect([span()[1], shown().messages.at(-1)?.realID]).toEqual([last + 1, 'live']);
  });

  test('stays where its reader is when it is brought up to date', async () => {
    const { loading, span } = openLoading({ capabilities, rows: 2000 });
    addLiveSubscriber('a');
    await loading.loadVisibleSessionMessages('a');
    for (let pages = 0; pages < 3; pages++) await loading.loadOlderMessages('a');
    const read = span();
    await loading.refreshTranscript('a');
    expect(span()).toEqual(read);
    loading.refreshOpenSessionMessages('app-active');
    // The refresh is not awaited, so the sync flag tells when it is over. `vi.waitFor` also moves
    // the fake timers on between its checks.
    await vi.waitFor(() => expect(storage.getState().sessionMessages.get('a')?.isSyncing).toBe(false));
    expect(span()).toEqual(read);
  });

  test.each([0, 300])('returns what a growing window has lost, after %i older records', async (rows) => {
    const { loading, shown, span, say, transcript } = openLoading({ capabilities, rows });
    say('first');
    await loading.loadVisibleSessionMessages('a');
    // With no older records the flag starts as false and has to turn true once the window drops
    // its first messages; if it did not, the loop below would be skipped and `first` would stay
    // above 0.
    expect(shown().hasOlderMessages).toBe(rows > 0);
    for (let number = 0; number < 200; number++) {
      // Read before the append: it tells the runner which row the entry follows directly.
      const prevSeq = transcript.headSeq;
      const entry = say(`m${number}`) ?? expect.fail('the row is new');
      if (capabilities.length > 0) {
        void loading.transcriptSyncRunner.dispatch('a', {
          kind: 'live-append',
          ledgerEpoch: 1,
          entry,
          prevSeq,
        });
      } else {
        const records = normalizedOf(parsedChronological([entry], 'oldest-first'));
        storage.getState().upsertSessionMessages('a', records);
      }
    }
    let [first] = span();
    expect(first).toBeGreaterThan(0);
    while (shown().hasOlderMessages) {
      expect(await loading.loadOlderMessages('a')).toBe(true);
      const [nextFirst] = span();
      expect(nextFirst).toBeLessThan(first);
      first = nextFirst;
    }
    expect(first).toBe(0);
  });
});

const ANCHORS = 'session-message-anchor.v1';
const RELOAD = { force: true, silent: true, preserveViewport: true };

describe.each([
  ['windows', WINDOWS],
  ['pages and the cursor', ['transcript-cursor.v1']],
  ['pages alone', []],
])('on a machine with %s', (_, capabilities) => {
  /** Somebody looks at a transcript in which each turn makes two messages and four rows that show nothing. */
  async function openTurns(count: number) {
    const opened = openLoading({ capabilities: [...capabilities, ANCHORS] });
    // Turn n makes message 2n - 2, its question, and 2n - 1, its answer, counted from 0. The
    // expected positions below follow from this: 10 turns end at 19, and 460 turns at 919.
    opened.turns(count);
    await opened.loading.loadVisibleSessionMessages('a');
    addLiveSubscriber('a');
    return opened;
  }

  async function expectToReachTheStart({ loading, shown, span }: OpenLoading) {
    while (shown().hasOlderMessages) {
      const [first] = span();
      expect(await loading.loadOlderMessages('a')).toBe(true);
      // A window that starts at 0 can still have older rows that show nothing, so only one that
      // begins later must gain messages with each page.
      if (first > 0) expect(span()[0]).toBeLessThan(first);
    }
    expect(span()[0]).toBe(0);
  }

  test.each([0, 150])(
    'a window that live turns have cut leads back through %i earlier ones',
    async (count) => {
      const opened = await openTurns(count);
      opened.push(opened.turns(120));
      // The first live message stands at 2 * count, so the window has lost all earlier turns and
      // at least one live message.
      expect(opened.span()[0]).toBeGreaterThan(2 * count);
      await expectToReachTheStart(opened);
    },
  );

  test('the window around an old message is never taken for the end', async () => {
    const opened = await openTurns(400);
    const { loading, shown, span, push, turns } = opened;
    await loading.loadMessagesAround('a', 'question 200');
    const [, last] = span();
    await loading.loadOlderMessages('a');
    push(turns(60));
    expect([span()[1], shown().hasNewerMessages]).toEqual([last, true]);
    await expectToReachTheStart(opened);
    await loading.loadVisibleSessionMessages('a');
    expect([span()[1], shown().hasNewerMessages]).toEqual([919, false]);
  });

  test('a message sent from an old window does not close the gap behind it', async () => {
    const { loading, shown, say, push } = await openTurns(400);
    await loading.loadMessagesAround('a', 'question 200');
    const row = say('sent') ?? expect.fail('the row is new');
    const bubbles = normalizedOf(parsedChronological([row], 'oldest-first'));
    // The bubble is message 800, while the window stands around 398. Having the newest message in
    // the store says nothing about the hundreds between them, so the flag must outlive the bubble,
    // its pushed row and a reload.
    storage.getState().upsertSessionMessages(
      'a',
      bubbles.map((bubble) => ({ ...bubble, meta: { deliveryState: 'sending' } })),
    );
    push([row]);
    await loading.loadVisibleSessionMessages('a', { ...RELOAD, page: true });
    expect(shown().hasNewerMessages).toBe(true);
  });

  test.each([
    ['before the window', 'question 100'],
    ['behind the window', 'question 350'],
  ])('an older page after a rewind to %s gives way to the newest one', async (_, id) => {
    const { loading, shown, span, transcript, turns } = await openTurns(400);
    await loading.loadMessagesAround('a', 'question 200');
    transcript.cutFrom(id);
    // The cut leaves 99 or 349 turns, and the new ones are numbered 401 to 420, as the count goes
    // on. In the second case the rows of the window still exist, yet the newest page must replace
    // it.
    turns(20);
    await loading.loadOlderMessages('a');
    span();
    expect([shown().messages.at(-1)?.realID, shown().hasNewerMessages]).toEqual(['answer 420', false]);
  });

  test.each([0, 1])('a rewind on another device is seen, with %i turns after it', async (count) => {
    const { loading, span, transcript, turns, push } = await openTurns(10);
    // Six turns remain, messages 0 to 11. With no turn after the cut, nothing is pushed and only
    // the reload can show that the transcript is shorter.
    transcript.cutFrom('question 7');
    push(turns(count));
    loading.reloadSessionMessages('a');
    await vi.runAllTimersAsync();
    expect(span()).toEqual([0, 11 + 2 * count]);
  });

  test('a rewind of rows that were only pushed is seen', async () => {
    const { loading, span, transcript, turns, push } = await openTurns(10);
    push(turns(2));
    transcript.cutFrom('question 12');
    loading.reloadSessionMessages('a');
    await vi.runAllTimersAsync();
    expect(span()).toEqual([0, 21]);
  });

  test('a reload that only just reaches the window leaves no gap', async () => {
    const { loading, span, turns, work } = await openTurns(10);
    // None of this is pushed: 40 turns of six rows and 12 quiet ones put 252 rows behind the
    // window, of which 80 make messages.
    turns(40);
    for (let number = 0; number < 12; number++) work(`quiet ${number}`, { type: 'token_count' });
    await loading.loadVisibleSessionMessages('a', { ...RELOAD, page: true });
    expect(span()[1]).toBe(99);
  });

  test.each(['pushed', 'pulled'])('rows that are %s while the newest page travels are kept', async (road) => {
    const { loading, machine, hold, span, turns, push, transcript } = await openTurns(10);
    // This answer is taken before turn 11 exists and delivered after that turn is on screen, so it
    // is out of date on arrival. The comparison with `WINDOWS` is by identity: `describe.each`
    // passes that very array.
    const answer = readTranscript(transcript, { skeleton: capabilities === WINDOWS, limit: 100 });
    hold();
    const latest = loading.loadLatestMessages('a');
    await vi.advanceTimersByTimeAsync(0);
    machine.answersAtOnce = true;
    const rows = turns(1);
    // Where the cursor does not start a catch-up, the rows are pushed instead, so the same
    // expectations hold for all three machines.
    if (road === 'pushed' || !loading.transcriptCursor.catchUp('a')) push(rows);
    await vi.advanceTimersByTimeAsync(0);
    expect(span()).toEqual([0, 21]);
    machine.requests.next().answer(answer);
    await latest;
    await vi.runAllTimersAsync();
    expect(span()).toEqual([0, 21]);
  });

  test('however much is written while a conversation opens, it has no hole', async () => {
    const { loading, machine, hold, answer, span, turns } = openLoading({ capabilities });
    turns(100);
    hold();
    const opening = loading.loadVisibleSessionMessages('a');
    await settled();
    await answer();
    // Written after the first answer and before the ones that may follow. Each answer is made from
    // the transcript of its own moment, so the parts could fail to meet.
    turns(40);
    machine.answersAtOnce = true;
    while (machine.requests.waiting.length > 0) await answer();
    await opening;
    const [first, last] = span();
    expect(last - first).toBeGreaterThan(40);
  });

  test('rows that come while the user returns from an old window are kept', async () => {
    const { loading, machine, hold, span, turns, push, transcript } = await openTurns(100);
    await loading.loadMessagesAround('a', 'question 20');
    // Read before turn 101, so the newest page lacks it. The push arrives while the old window is
    // still shown and cannot take it, yet message 201 must be there in the end.
    const answer = readTranscript(transcript, { skeleton: capabilities === WINDOWS, limit: 200 });
    hold();
    void loading.loadLatestMessages('a');
    await vi.advanceTimersByTimeAsync(0);
    push(turns(1));
    machine.answersAtOnce = true;
    machine.requests.next().answer(answer);
    await vi.runAllTimersAsync();
    expect(span()[1]).toBe(201);
  });

  test('rows that come once more after the window has lost them stay out of it', async () => {
    const { span, turns, push } = await openTurns(0);
    const rows = turns(80);
    push(rows);
    const cut = span();
    // The first 50 rows are turns 1 to 8 and the start of turn 9, which the window has dropped.
    // Taken for new ones, they would stand behind the newest message or open a gap.
    push(rows.slice(0, 50));
    expect(span()).toEqual(cut);
  });

  test('rows of an unknown kind hide nothing that lies before them', async () => {
    const opened = openLoading({ capabilities });
    opened.turns(60);
    // 120 rows that make no message now stand after answer 60, so a load that stopped at rows it
    // cannot show could open empty.
    for (let number = 0; number < 120; number++) {
      opened.transcript.append(JSON.parse(`{"id":"note ${number}","role":"system","text":""}`), 0);
    }
    await opened.loading.loadVisibleSessionMessages('a');
    expect(opened.span()[1]).toBe(119);
    await expectToReachTheStart(opened);
  });

  test('a conversation opens on its own messages while a sub-agent has written more than a page', async () => {
    const { loading, shown, texts, say, work } = openLoading({ capabilities });
    say('question');
    work('task', { type: 'tool-call', id: 'task', callId: 't', name: 'Task', input: {} });
    const steps = Array.from({ length: 300 }, (_, number) => `step ${number}`);
    const chain = { isSidechain: true, parentToolUseId: 't' };
    for (const id of steps) work(id, { type: 'message', message: 'x'.repeat(1000), ...chain });
    await loading.loadVisibleSessionMessages('a');
    expect(texts()).toEqual(['question', 'task']);
    // The array must match in length too: all 300 steps are under the task, in the order in which
    // they were written.
    expect(shown().messages[1]).toMatchObject({ children: steps.map((realID) => ({ realID })) });
  });
});

test.each([
  ['has an epoch', {}],
  ['has no epoch', { ledgerEpoch: undefined }],
])(
  'windows lead on from a page around a message that %s, until the ledger is rewritten',
  async (_, change) => {
    const { loading, machine, calls, answer, hold, span, shown, transcript, turns } = openLoading({
      capabilities: [...WINDOWS, ANCHORS],
    });
    // The request is held so that its answer can be changed. Answers are switched back on first,
    // because whatever the load asks next should not wait.
    const jumpTo = async (id: string) => {
      hold();
      void loading.loadMessagesAround('a', id);
      await settled();
      machine.answersAtOnce = true;
      await answer(change);
    };
    turns(400);
    await jumpTo('question 200');
    transcript.cutFrom('question 100');
    turns(200);
    // The cut leaves 99 turns and 200 follow, 598 messages in all. The window comes from the
    // earlier ledger, so the older page gives way to the newest one, which ends at 597.
    await loading.loadOlderMessages('a');
    expect([span()[1], shown().hasNewerMessages]).toEqual([597, false]);

    await jumpTo('question 50');
    const [first] = span();
    await loading.loadOlderMessages('a');
    // One cut has raised the epoch to 2. The read by windows must name it even when the page
    // around the message did not.
    expect(calls().at(-1)?.params).toMatchObject({ skeleton: true, beforeSeq: 246, expectedEpoch: 2 });
    expect(span()[0]).toBeLessThan(first);
  },
);

test('the page that follows a reset replaces the window, even with the same ids', async () => {
  const { loading, machine, hold, answer, say, transcript, shown } = openLoading({
    capabilities: ['transcript-cursor.v1'],
  });
  say('m1');
  await loading.loadVisibleSessionMessages('a');
  addLiveSubscriber('a');
  transcript.cutFrom('m1');
  transcript.append({ id: 'm1', role: 'user', text: 'reworded' }, 0);
  hold();
  loading.transcriptCursor.catchUp('a');
  await settled();
  // The page after the reset is asked for while that answer is handled, so it must not be held as
  // well.
  machine.answersAtOnce = true;
  await answer({ reset: true });
  expect(shown().messages).toMatchObject([{ text: 'reworded' }]);
});
