/*
 * Replays pages and appends single rows against the real store, then looks at what became of the
 * session, its tasks, its usage and its live stream. Each test starts from a fresh store with one
 * session, "a", that has a live subscriber. `replay` applies a page's effects and returns its
 * messages, while `append` also hands its message to the store. Many cases first stream some text,
 * because the main question is when a record may end, empty or leave alone what is being streamed.
 * Record times are small numbers, and their order decides which record counts as the present.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { installEnginePort } from '../../store/enginePort';
import { storage } from '../../store/storage';
import { sessionRow } from '../../store/testRecords.fixture';
import type { Session } from '../../store/types';
import { addLiveSubscriber, removeLiveSubscriber } from '../loadRules/liveSubscription';
import type { PersistedRow } from './persistedRows';
import {
  applyAppendedPersistedSessionMessage,
  normalizePersistedSessionMessages,
  type ReplayOptions,
} from './replayPersistedRows';

const readQueue = vi.fn();

beforeEach(() => {
  // The mock is shared by the whole file, so its calls must be cleared for the count of queue
  // reads to hold.
  vi.clearAllMocks();
  installEnginePort({ invalidatePendingQueue: readQueue });
  // The second argument replaces the state instead of merging into it, so nothing from the
  // previous test remains.
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow()]);
  addLiveSubscriber('a');
  // Vitest runs a function returned from `beforeEach` after the test, which ends the subscription
  // made above.
  return () => removeLiveSubscriber('a');
});

/**
 * A function, not a value: it reads the store at each call, so an assertion sees the session as it
 * is after the latest write.
 */
const session = () => storage.getState().sessions.get('a') ?? expect.fail('the session is there');
const liveStream = () => storage.getState().sessionLiveStream.get('a');
/**
 * Puts a new map with a new session into the store, leaving the old objects untouched.
 */
const change = (fields: Partial<Session>) =>
  storage.setState(({ sessions }) => ({ sessions: new Map(sessions).set('a', { ...session(), ...fields }) }));
/**
 * Streams under the id "live" unless told otherwise; a finished message with that id is the one
 * that replaces the text.
 */
const stream = (text: string, messageId = 'live') =>
  storage.getState().applyLiveStream('a', { kind: 'text-delta', text, messageId });

/**
 * Builds a row as it is stored, with the record as JSON in `text`. The id comes from the time, so
 * two rows of the same time share an id.
 */
function row(createdAt: number, data: object, type = 'acp'): PersistedRow {
  const text = JSON.stringify({ role: 'agent', content: { type, provider: 'norvo', data } });
  return { id: `row-${createdAt}`, createdAt, role: 'assistant', text };
}

/**
 * The rows are taken as oldest first here, whereas the function's own default is newest first.
 */
const replay = (rows: PersistedRow[], options?: ReplayOptions) =>
  normalizePersistedSessionMessages('a', rows, { inputOrder: 'oldest-first', ...options });
const append = (value: unknown) =>
  applyAppendedPersistedSessionMessage('a', value, storage.getState().upsertSessionMessages);

const started = { type: 'task_started', id: 't', description: 'Build' };
const suggestion = { type: 'prompt-suggestion', suggestions: ['Go on'] };

test('a page that contains a whole turn leaves the session idle, its task done and its live text gone', () => {
  stream('Hel');
  const rows = [
    row(5, started),
    row(6, { type: 'message', message: 'Hello', id: 'm' }),
    row(7, suggestion),
    row(9, { type: 'task_complete', id: 't', summary: 'built' }),
  ];
  // The page is handed over backwards, so the effects come out right only if the rows are put in
  // order of time first: the end at 9 must follow the start at 5.
  const messages = replay(rows.toReversed(), { inputOrder: 'newest-first' });
  // Only the message row yields a message; the task and suggestion rows act through their effects.
  expect(messages.map(({ id }) => id)).toEqual(['row-6']);
  expect(session()).toMatchObject({
    thinking: false,
    thinkingAt: 9,
    updatedAt: 9,
    promptSuggestions: ['Go on'],
  });
  // The record of the end has no description and no start time, so "Build" and 5 must survive from
  // the start when the two are merged.
  expect(storage.getState().sessionMessages.get('a')?.taskLifecycle.get('t')).toMatchObject({
    state: 'completed',
    startedAt: 5,
    description: 'Build',
    summary: 'built',
  });
  expect(liveStream()).toBeUndefined();
  // One read of the queue for the whole page, not one for each row.
  expect(readQueue).toHaveBeenCalledExactlyOnceWith('a');
});

test('a running turn goes on streaming when its page is read again, although two rows are out of order', () => {
  const message = { type: 'message', message: 'Done' };
  // The list has four records for six rows, so the last two fall back to messages "m4" and "m5".
  // Their times, 52 and 51, run against their sequence numbers, 5 and 6.
  const records = [started, message, { type: 'task_complete', id: 't' }, { ...started, id: 'u' }];
  const rows = [5, 6, 7, 50, 52, 51].map((at, index) => ({
    ...row(at, records[index] ?? { ...message, id: `m${index}` }),
    seq: index + 1,
  }));
  rows.forEach(append);
  stream('Hel');
  replay(rows);
  // Read twice, since a replay must not leave anything behind that makes the next one end the
  // stream.
  replay(rows);
  expect(liveStream()?.text).toBe('Hel');
  // The start of task "u" at 50 remains the latest activity; the finished task "t" before it must
  // not end the turn.
  expect(session()).toMatchObject({ thinking: true, thinkingAt: 50 });
});

test('a turn that a fork took over from its parent unfinished is not its own', () => {
  // The inherited history ends at row-6, and the session was created at 7. The start at 5
  // therefore belongs to the parent, while the one at 8 is the session's own.
  const contextSnapshot = { visibleHistoryMaterialized: true, inheritedVisibleLastMessageId: 'row-6' };
  change({ createdAt: 7, metadata: { path: '/a', host: 'vm', contextSnapshot } });
  replay([row(5, started), row(6, { type: 'message', message: 'Hello' })]);
  expect(session().thinking).toBe(false);
  append(row(8, started));
  expect(session().thinking).toBe(true);
});

test('a page of two thousand rows is written as often as one of ten', () => {
  // Counts how often the store notifies its subscribers during one replay. `from` puts the second
  // page later than the first, so that its records are newer than what the store already holds.
  const writesOf = (turns: number, from: number) => {
    const artifact = { id: 'f', sessionId: 'a', canonicalPath: '/f.md' };
    const rows = Array.from({ length: turns }, (_, turn) => {
      const at = from + turn * 10;
      return [
        row(at, { ...started, id: `t${at}` }),
        row(at + 1, { type: 'thinking', text: 'Hm' }),
        row(at + 2, { type: 'message', message: 'Hello', id: 'm' }),
        row(at + 3, { type: 'token_count', input_tokens: at, output_tokens: 1 }),
        row(at + 4, { type: 'context_usage', total_tokens: at }),
        row(at + 5, {
          type: 'session-artifact',
          artifact: { ...artifact, updatedAtMs: at, toolCallId: `c${at}` },
        }),
        row(at + 6, suggestion),
        row(at + 7, { type: 'session-state', state: 'compressing' }),
        row(at + 8, { type: 'task_complete', id: `t${at}` }),
        row(at + 9, { type: 'session-state', state: 'idle' }),
      ];
    }).flat();
    const written = vi.fn();
    const unsubscribe = storage.subscribe(written);
    replay(rows);
    unsubscribe();
    return written.mock.calls.length;
  };
  const few = writesOf(1, 100);
  // 200 turns of ten rows each need exactly as many writes as one turn, so effects have to be
  // gathered and written at the end.
  expect(writesOf(200, 1000)).toBe(few);
  expect(few).toBeLessThanOrEqual(8);
  // Gathering must not lose calls: one from the first page and 200 from the second, though the
  // artifact is the same throughout.
  expect(storage.getState().sessionArtifactCalls.get('a')?.get('f')).toHaveLength(201);
});

test('finished messages of a long turn replace the streamed text once, and only their own', () => {
  stream('Hello', 'm2');
  const written = vi.fn();
  const messages = (...ids: string[]) =>
    ids.map((id, index) => row(20 + index, { type: 'message', message: 'Hello', id }));
  // A time ahead of the rows, which start at 20, leaves no newer `updatedAt` to write; otherwise
  // the count of writes below would include it.
  change({ updatedAt: 99 });
  const unsubscribe = storage.subscribe(written);
  replay(messages('m0', 'm1'));
  // Neither "m0" nor "m1" is the streamed message, so the text stays even though the words are
  // equal.
  expect(liveStream()?.text).toBe('Hello');
  expect(written).not.toHaveBeenCalled();
  replay(messages('m1', 'm2', 'm3', 'm4'));
  // Empty, not undefined: the message is finished but the turn is not, so the stream itself
  // remains.
  expect(liveStream()?.text).toBe('');
  expect(written).toHaveBeenCalledOnce();
  unsubscribe();
});

describe('what is shown now', () => {
  // The start at 60 is later than the suggestion at 50, so at the transcript's end this page
  // leaves no suggestions.
  const past = [row(50, suggestion), row(60, started)];

  test('stays as it is when the user scrolls up, though the older page ends inside a turn', () => {
    change({ promptSuggestions: ['Ship it'], lastTurnError: true });
    const usage = row(61, { type: 'token_count', input_tokens: 3, output_tokens: 1 });
    replay([...past, usage], { fromHistory: true });
    expect(session()).toMatchObject({ thinking: false, updatedAt: 1, promptSuggestions: ['Ship it'] });
    expect(liveStream()).toBeUndefined();
    // Usage and tasks are applied even from an older page. Only the activity, suggestions and
    // stream are held back.
    expect(session().contextTokens).toBe(3);
    expect(storage.getState().sessionMessages.get('a')?.taskLifecycle.get('t')?.state).toBe('running');
    // The same rows at the transcript's end are the present.
    replay(past);
    expect(session()).toMatchObject({
      thinking: true,
      updatedAt: 60,
      promptSuggestions: [],
      lastTurnError: false,
    });
    expect(liveStream()?.active).toBe(true);
  });

  test('stays as it is when a page is late and the next turn runs', () => {
    // The activity at 70 is newer than everything on the page, so the abort at 65 must not stop
    // the running turn. The `updatedAt` checked below still moves to 65.
    change({ promptSuggestions: ['Ship it'], thinking: true, thinkingAt: 70 });
    stream('Hel');
    replay([...past, row(65, { type: 'turn_aborted', id: 't' })]);
    expect(session()).toMatchObject({ thinking: true, updatedAt: 65, promptSuggestions: ['Ship it'] });
    expect(liveStream()?.text).toBe('Hel');
  });

  test('goes on streaming when the page of the running turn is read again', () => {
    // The start is applied once before the text is streamed, which makes the replay below a second
    // reading of the same start.
    append(past[1]);
    stream('Hel');
    const generation = storage.getState().getLiveStreamGeneration('a');
    replay(past);
    expect(liveStream()?.text).toBe('Hel');
    // An unchanged generation shows that the stream was continued, not restarted with the same
    // text.
    expect(storage.getState().getLiveStreamGeneration('a')).toBe(generation);
  });

  test('goes on streaming when its first words came before the page with its start', () => {
    // Not every agent names the message that it streams.
    storage.getState().applyLiveStream('a', { kind: 'text-delta', text: '…lo' });
    const rest = [
      { type: 'message', message: 'Hi', id: 'm' },
      { type: 'task_complete', id: 't' },
    ];
    // The page ends one turn at 70 and starts the next at 71. The streamed words came without a
    // message id, and they must outlast both the finished message "m" and the end of its turn.
    replay([...past, ...rest.map((item) => row(70, item)), row(71, { ...started, id: 'next' })]);
    expect(liveStream()?.text).toBe('…lo');
  });
});

// The last column is the live text afterwards: "Hel" is untouched, an empty string means the
// stream goes on without its text, and undefined means there is no stream. Where `thinkingAt`
// stays 4, the record at 5 did not count as a change of activity. The nameless task still starts a
// turn, although no task can be recorded for it.
test.each<[string, object, Partial<Session>, string | undefined]>([
  ['a started task', started, { thinking: true, promptSuggestions: [] }, ''],
  ['a nameless task', { ...started, id: ' ' }, { thinking: true, promptSuggestions: [] }, ''],
  ['a running agent', { type: 'session-state', state: 'running' }, { thinking: true }, 'Hel'],
  [
    'compression',
    { type: 'session-state', state: 'compressing' },
    { thinking: true, thinkingStatus: 'compressing' },
    'Hel',
  ],
  [
    'a wait for the user',
    { type: 'session-state', state: 'requires_action' },
    { thinking: false, thinkingStatus: 'requires_action' },
    undefined,
  ],
  ['an unknown state', { type: 'session-state', state: 'dreaming' }, { thinkingAt: 4 }, 'Hel'],
  ['a passing error', { type: 'error', message: 'Again', recoverable: true }, { thinkingAt: 4 }, 'Hel'],
  ['an error', { type: 'error', message: 'Over', recoverable: false }, { thinkingAt: 5 }, undefined],
  ['a blank suggestion', { type: 'prompt-suggestion', suggestions: [' '] }, { promptSuggestions: [] }, 'Hel'],
  ['the streamed message', { type: 'message', message: 'Hello', id: 'live' }, { thinkingAt: 4 }, ''],
])('%s changes the session as soon as it is appended', (_name, data, expected, text) => {
  // The activity is dated 4, just before the appended row at 5, so the row is new enough to take
  // effect.
  change({ thinkingAt: 4, promptSuggestions: ['Old'] });
  stream('Hel');
  expect(append(row(5, data))).toBe(true);
  expect(session()).toMatchObject({ updatedAt: 5, ...expected });
  expect(liveStream()?.text).toBe(text);
});

test('the stream of one vendor reports turns, and its messages leave the live text alone', () => {
  stream('Hel');
  append(row(5, { type: 'message', message: 'Hello' }, 'codex'));
  expect(liveStream()?.text).toBe('Hel');
  // The turn's end counts from this content type too, and it removes the stream that the message
  // left alone.
  append(row(6, { type: 'turn_aborted', id: 't' }, 'codex'));
  expect(liveStream()).toBeUndefined();
});

test('the context is as full as the newest record says, and the last counts of tokens stay', () => {
  append(row(5, { type: 'message', message: 'Hello' }));
  append(row(6, { type: 'token_count', input_tokens: 10, output_tokens: 5 }));
  append(row(8, { type: 'context_usage', total_tokens: 7, max_tokens: 100 }));
  // Arrives after the reading at 8 but is dated 7, so it is stale and its 99 must not show up.
  append(row(7, { type: 'token_count', input_tokens: 99, output_tokens: 9 }));
  // A limit of 0 is no limit, so the window of 100 from the record at 8 stays.
  append(row(9, { type: 'context_usage', total_tokens: 7, max_tokens: 0 }));
  // A mixture of two records: the input and output counts come from 6, the context size and the
  // time from 9.
  const latestUsage = { inputTokens: 10, outputTokens: 5, contextSize: 7, timestamp: 9 };
  expect(session()).toMatchObject({ contextTokens: 7, contextWindowTokens: 100, latestUsage });
  // The reducer holds its own copy of the usage, which must agree with the session's.
  expect(storage.getState().sessionMessages.get('a')?.reducerState.latestUsage).toMatchObject(latestUsage);
});

test('of an unknown session only tasks and artifacts are kept', () => {
  storage.getState().deleteSession('a');
  replay([row(5, started), row(6, { type: 'token_count', input_tokens: 1, output_tokens: 1 })]);
  expect(storage.getState().sessionMessages.get('a')?.taskLifecycle.has('t')).toBe(true);
  // The records must not bring the deleted session back or open a stream for it.
  expect([storage.getState().sessions.size, storage.getState().sessionLiveStream.size]).toEqual([0, 0]);
});

test('an appended value that is no row changes nothing, and one that is brings its message', () => {
  // Without `createdAt` the value is no row, and false tells the caller to read the transcript
  // instead.
  expect(append({ id: 'm', role: 'user', text: 'Hi' })).toBe(false);
  expect(storage.getState().sessionMessages.size).toBe(0);
  expect(append({ id: 'm', role: 'user', text: 'Hi', createdAt: 3 })).toBe(true);
  expect(storage.getState().sessionMessages.get('a')?.messages).toMatchObject([{ text: 'Hi' }]);
});
