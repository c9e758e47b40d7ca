/*
 * Drives the transcript actions through a whole store and checks the rows, flags and plan they
 * leave behind. The cases cover pages, live records and cached ones, the limits on how much is
 * held, and the state of tasks and tool calls. Many checks compare by reference, since an
 * unchanged row, list or session should stay the same object. Most tests work on the session `a`
 * in a store of their own.
 */
import { afterEach, describe, expect, test, vi } from 'vitest';
import { addTranscriptList } from '../transcript/loadRules/liveSubscription';
import type {
  AgentToolCallItem,
  AgentToolResultItem,
  NormalizedMessage,
} from '../transcript/records/normalizedMessage';
import type { LivePlan } from '../transcript/reducer/reducerTypes';
import type { UpsertMessagesOptions } from './actionTypes';
import { createStorage } from './storage';
import { sessionRow, textRecord, textRecords } from './testRecords.fixture';

// Done here and not at the end of a test, so that the real clock also comes back after a failure.
afterEach(() => vi.useRealTimers());

/**
 * The state is spread once, so the actions can be taken from the result, but its data fields stay
 * as they were at this moment. Read current data through `transcript()` or `getState()`.
 */
function storeWithSession() {
  const store = createStorage();
  store.getState().applySessions([sessionRow()]);
  // Fails the test with a clear message when there is no transcript, which spares the callers a
  // check for undefined.
  const transcript = (id = 'a') =>
    store.getState().sessionMessages.get(id) ?? expect.fail(`There is a transcript of ${id}`);
  return { ...store.getState(), getState: store.getState, subscribe: store.subscribe, transcript };
}

const firstPage: UpsertMessagesOptions = { source: 'network', isFirstPage: true };

/**
 * Puts the call and its result into one record, tied together by the same id, so that the tool has
 * already finished when the record is applied.
 */
function toolRecord(id: string, name: string, input: unknown, createdAt: number): NormalizedMessage {
  const place = { uuid: id, parentUUID: null };
  const call: AgentToolCallItem = { ...place, type: 'tool-call', id, name, input, description: null };
  const result: AgentToolResultItem = { ...place, type: 'tool-result', tool_use_id: id, is_error: false };
  return { id: `record-${id}`, createdAt, isSidechain: false, role: 'agent', content: [call, result] };
}

describe('a transcript', () => {
  test('grows by the new rows alone while live records come in, and is cut back at a page’s end', () => {
    const { upsertSessionMessages, applySessionMessagesLocal, transcript } = storeWithSession();
    // 120 records come in, and the transcript keeps 100 messages of them.
    applySessionMessagesLocal('a', textRecords(1, 120), false, firstPage);
    expect(transcript()).toMatchObject({ isLoaded: true, hasOlderMessages: false, oldestRowId: 'r22' });
    expect(transcript().messages).toHaveLength(100);

    const before = transcript().chatItems;
    // `changed` names rows and not records: the text of `r121` is the row `r121#0`.
    expect(upsertSessionMessages('a', [textRecord(121)])).toEqual({
      changed: ['r121#0'],
      hasReadyEvent: false,
    });
    const after = transcript().chatItems;
    // One live record takes the list to 101 without a cut, and the 100 items before it stay the
    // same objects.
    expect(after).toHaveLength(101);
    expect(before.every((item, index) => item === after[index])).toBe(true);

    // 50 more records would make 151 rows. This time the oldest are cut off and 100 are left: 171
    // - 100 + 1 = 72 is the first.
    upsertSessionMessages('a', textRecords(122, 171));
    expect(transcript().messages.map(({ id }) => id)).toEqual(
      textRecords(72, 171).map(({ id }) => `${id}#0`),
    );
    // The cut itself makes older messages available again. `oldestRowId` and the count of 99 both
    // leave out the oldest shown message, `r72`.
    expect(transcript()).toMatchObject({
      hasOlderMessages: true,
      hasNewerMessages: false,
      oldestRowId: 'r73',
      deliveredRowCount: 99,
    });
  });

  // 50 records follow 150. A reader at row 10 would lose their place if the oldest were cut, so
  // rows 1 to 150 stay and the new ones are held back as newer messages. A reader at row 140 is
  // still inside 101 to 200, so the usual cut applies.
  test.each([
    ['that is about to be cut off stays, and what came since waits', 'r10#0', 1, 150, true],
    ['near its end loses nothing when the oldest rows are', 'r140#0', 101, 200, false],
  ])('a reader’s place %s', (_, rowId, first, last, hasNewerMessages) => {
    const { upsertSessionMessages, transcript } = storeWithSession();
    // This list doesn't follow the end, so its reader's place has to be respected. It is
    // registered under the session's id and not in this test's store, and other tests use `a` too,
    // so it must be taken away with `leave`.
    const leave = addTranscriptList('a', { isFollowing: () => false, readerPlace: () => ({ rowId }) });
    upsertSessionMessages('a', textRecords(1, 150));
    upsertSessionMessages('a', textRecords(151, 200));
    const { messages } = transcript();
    expect([messages[0]?.id, messages.at(-1)?.id]).toEqual([`r${first}#0`, `r${last}#0`]);
    expect(transcript().hasNewerMessages).toBe(hasNewerMessages);
    leave();

    // Going to the end loads its page.
    upsertSessionMessages('a', textRecords(151, 200), { ...firstPage, pageBoundary: true });
    // Just the 50 rows of the page are left in both cases, whatever was held before.
    expect(transcript()).toMatchObject({ hasNewerMessages: false, messages: { length: 50 } });
  });

  test('that starts anew with a first page keeps the objects of the messages that are still there', () => {
    const { upsertSessionMessages, transcript } = storeWithSession();
    upsertSessionMessages('a', textRecords(1, 3));
    const { messages, chatItems, reducerState } = transcript();
    upsertSessionMessages('a', textRecords(1, 3), firstPage);
    // The reducer starts over with a new state, as the third check shows, yet equal results give
    // back the old arrays.
    expect(transcript().messages).toBe(messages);
    expect(transcript().chatItems).toBe(chatItems);
    expect(transcript().reducerState).not.toBe(reducerState);
    // The pages share `r3` alone: `r1` and `r2` go, and `r3` is still the object that stood at
    // index 2.
    upsertSessionMessages('a', textRecords(3, 4), firstPage);
    expect(transcript().messages.map(({ id }) => id)).toEqual(['r3#0', 'r4#0']);
    expect(transcript().messages[0]).toBe(messages[2]);
  });

  test('from the device stays a placeholder until its machine has answered', () => {
    const { upsertSessionMessages, transcript } = storeWithSession();
    upsertSessionMessages('a', textRecords(1, 3), { source: 'cache' });
    // A live record says nothing about whether the cached rows are current, so the flag stays
    // until the first page comes.
    upsertSessionMessages('a', [textRecord(90)]);
    expect(transcript().isCachePlaceholder).toBe(true);
    upsertSessionMessages('a', textRecords(80, 90), firstPage);
    expect(transcript().isCachePlaceholder).toBe(false);
  });

  test('updates its session’s token usage; the row stays the same object when nothing changed', () => {
    const { upsertSessionMessages, getState } = storeWithSession();
    const usage = { input_tokens: 10, output_tokens: 5 };
    // The record has no content and so no row to show, but its usage still counts.
    const withUsage: NormalizedMessage = { ...textRecord(1), role: 'agent', content: [], usage };
    upsertSessionMessages('a', [withUsage]);
    const row = getState().sessions.get('a');
    // The context is the 10 input tokens without the 5 output tokens, and the timestamp is the
    // record's `createdAt`.
    expect(row).toMatchObject({ latestUsage: { inputTokens: 10, timestamp: 1 }, contextTokens: 10 });
    // This record carries no usage, so the session must not be replaced by an equal copy.
    upsertSessionMessages('a', [textRecord(2)]);
    expect(getState().sessions.get('a')).toBe(row);
  });

  test('loses an optimistic message that is taken back, and not one that has arrived', () => {
    const { upsertSessionMessages, removeOptimisticUserMessage, transcript } = storeWithSession();
    const message = (id: string): NormalizedMessage => ({
      id,
      createdAt: 1,
      isSidechain: false,
      role: 'user',
      content: { type: 'text', text: id },
    });
    const meta = { deliveryState: 'sending' } as const;
    upsertSessionMessages('a', [
      { ...message('one'), meta },
      { ...message('two'), meta },
    ]);
    // The same id without the `sending` state means that the message has arrived, so taking it
    // back below has no effect.
    upsertSessionMessages('a', [message('two')]);
    removeOptimisticUserMessage('a', 'one');
    removeOptimisticUserMessage('a', 'two');
    expect(transcript().messages.map(({ id }) => id)).toEqual(['two#user']);
    expect(transcript().chatItems).toEqual(transcript().messages);
    // Sent again under the same id, it shows again.
    expect(upsertSessionMessages('a', [{ ...message('one'), meta }]).changed).toEqual(['one#user']);
  });
});

describe('the plan, when a first page comes', () => {
  const resident = { content: 'Resident', status: 'pending' };
  // The resident plan is written at time 10, so 50 makes this one newer, and the case with 5 makes
  // it older.
  const machine = { todos: [{ content: 'Machine', status: 'pending' } as const], timestamp: 50 };
  // Differs from the resident plan, and so shows that the plan changed after the page was
  // requested.
  const elsewhere: LivePlan = { todos: [], timestamp: 1 };

  // A missing `plan` says nothing about the plan, while null says that the machine has none. When
  // `planAtRequestStart` isn't the plan held now, the resident one stays, even against the
  // machine's later time of 50 or its null.
  test.each<[string, UpsertMessagesOptions, string[]]>([
    ['stays when the machine sends none', {}, ['Resident']],
    ['is the machine’s newer one', { plan: machine }, ['Machine']],
    ['stays when the machine’s is older', { plan: { ...machine, timestamp: 5 } }, ['Resident']],
    ['is emptied when the machine has none', { plan: null }, []],
    [
      'stays when it changed while the page was on its way',
      { plan: machine, planAtRequestStart: elsewhere },
      ['Resident'],
    ],
    [
      'stays when it came while the page was on its way',
      { plan: null, planAtRequestStart: null },
      ['Resident'],
    ],
  ])('%s', (_name, options, expected) => {
    const { upsertSessionMessages, applyTaskLifecycle, transcript } = storeWithSession();
    applyTaskLifecycle('a', { taskId: 't', state: 'running', updatedAt: 1 });
    upsertSessionMessages('a', [toolRecord('plan', 'TodoWrite', { todos: [resident] }, 10)]);
    upsertSessionMessages('a', [textRecord(20)], { ...firstPage, ...options });
    expect(transcript().reducerState.latestTodos?.todos.map(({ content }) => content)).toEqual(expected);
    // A first page rebuilds the messages, but the known tasks outlive it in each of these cases.
    expect([...transcript().taskLifecycle.keys()]).toEqual(['t']);
  });

  // The plan changes here too after the request began, but a change from the cache doesn't count
  // as newer than the machine's answer. This holds for a cached null as well as for an empty plan.
  test.each([null, { ...machine, todos: [], timestamp: 5 }])(
    'is the machine’s, though the cached one was shown meanwhile: %j',
    (plan) => {
      const { upsertSessionMessages, transcript } = storeWithSession();
      upsertSessionMessages('a', [textRecord(1)], { source: 'cache', plan });
      upsertSessionMessages('a', [textRecord(1)], { ...firstPage, plan: machine, planAtRequestStart: null });
      expect(transcript().reducerState.latestTodos).toMatchObject(machine);
    },
  );

  test('is the machine’s where there was none', () => {
    const { upsertSessionMessages, transcript } = storeWithSession();
    // The plan is taken over even though the page has no messages.
    upsertSessionMessages('a', [], { ...firstPage, plan: machine, planAtRequestStart: null });
    expect(transcript().reducerState.latestTodos).toMatchObject(machine);
  });
});

test('of nine transcripts the one untouched for the longest time is emptied, unless it is protected', () => {
  vi.useFakeTimers();
  const { upsertSessionMessages, evictResidentTranscripts, transcript } = storeWithSession();
  for (const id of '123456789') {
    // Gives each transcript a time of its own, so that `1` is the one untouched for longest.
    vi.advanceTimersByTime(1);
    upsertSessionMessages(id, [textRecord(1)]);
  }
  // Protecting `1` doesn't move the choice on to `2`: nothing is emptied.
  expect(evictResidentTranscripts(new Set('1'))).toEqual([]);
  expect(evictResidentTranscripts(new Set())).toEqual(['1']);
  // The entry stays in the map, but empty and marked as not loaded.
  expect(transcript('1')).toMatchObject({
    messages: [],
    chatItems: [],
    isLoaded: false,
    isCachePlaceholder: true,
  });
  expect(evictResidentTranscripts(new Set())).toEqual([]);
  // The same record counts as new again, so nothing of the emptied transcript may be remembered as
  // already applied.
  expect(upsertSessionMessages('1', [textRecord(1)]).changed).toEqual(['r1#0']);
});

test('an older update of a task is ignored, and fields that a newer one leaves out are kept', () => {
  const { applyTaskLifecycles, transcript, subscribe } = storeWithSession();
  // Both updates come in one call and are merged: the start and the description are from the
  // first, the state and the end from the second.
  applyTaskLifecycles('a', [
    { taskId: 't', state: 'running', updatedAt: 5, startedAt: 5, description: 'Build' },
    { taskId: 't', state: 'completed', updatedAt: 9, completedAt: 9 },
  ]);
  const notified = vi.fn();
  subscribe(notified);
  // It arrives last, but 8 is before the stored 9. Order goes by `updatedAt` and not by arrival,
  // and a dropped update doesn't even wake the subscribers.
  applyTaskLifecycles('a', [{ taskId: 't', state: 'error', updatedAt: 8 }]);
  expect(notified).not.toHaveBeenCalled();
  expect(transcript().taskLifecycle.get('t')).toEqual({
    taskId: 't',
    state: 'completed',
    updatedAt: 9,
    startedAt: 5,
    completedAt: 9,
    description: 'Build',
    summary: null,
    taskType: null,
  });
});

test('a tool call may have changed something unless it is known to only read', () => {
  const { upsertSessionMessages, isMutableToolCall } = storeWithSession();
  upsertSessionMessages('a', [toolRecord('look', 'Read', {}, 1), toolRecord('change', 'Edit', {}, 2)]);
  // An id without a known call counts as a change, so a caller errs towards looking again.
  expect(['look', 'change', 'unknown'].map((id) => isMutableToolCall('a', id))).toEqual([false, true, true]);
});
