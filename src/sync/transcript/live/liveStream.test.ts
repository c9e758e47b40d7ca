/*
 * Runs single events through the stream reducer and compares the resulting states, then checks the
 * rows built from a state. Two rules get tests of their own: when the previous state object itself
 * is returned, and when a long text is cut.
 */
import { expect, test } from 'vitest';
import {
  buildLiveTimelineMessages,
  EMPTY_LIVE_STREAM,
  isLiveMessageId,
  isLiveStreamEmpty,
  LIVE_BUFFER_MAX_CHARS,
  type LiveStreamEvent,
  type LiveStreamState,
  reduceLiveStream,
} from './liveStream';

/**
 * Every field that an event could clear is filled, except the notice, so a wrongly kept or dropped
 * value shows up.
 */
const streaming: LiveStreamState = {
  text: 'Hel',
  thinking: 'Hm',
  notice: null,
  active: true,
  userTranscript: 'Say it',
  updatedAt: 1,
  publicMessageId: 'a',
};

// Each row names only the fields that differ from the state above. toEqual treats an undefined
// property like a missing one, so publicMessageId: undefined also matches a state without it.
test.each<[string, LiveStreamEvent, Partial<LiveStreamState>]>([
  ['a piece joins the text', { kind: 'text-delta', text: 'lo' }, { text: 'Hello' }],
  [
    'a piece of another message starts the text anew',
    { kind: 'text-delta', text: 'So', messageId: 'b' },
    { text: 'So', publicMessageId: 'b' },
  ],
  ['thinking grows beside the text', { kind: 'thinking-delta', text: 'm' }, { thinking: 'Hmm' }],
  ['the end keeps the text', { kind: 'stream-end' }, { thinking: '', active: false }],
  [
    'the finished message replaces its text',
    { kind: 'canonical-message', messageId: 'a' },
    { text: '', publicMessageId: undefined, active: false },
  ],
  ['the finished thinking replaces the streamed one', { kind: 'canonical-thinking' }, { thinking: '' }],
  [
    'a start keeps what the user says',
    { kind: 'stream-start' },
    { text: '', thinking: '', publicMessageId: undefined },
  ],
  [
    'a notice replaces everything',
    { kind: 'notice', notice: 'Failed' },
    { ...EMPTY_LIVE_STREAM, publicMessageId: undefined, notice: 'Failed' },
  ],
  ['a retry is shown beside the text', { kind: 'retry-notice', notice: 'Again' }, { notice: 'Again' }],
  ['the speech ends', { kind: 'user-transcript-clear' }, { userTranscript: '' }],
])('%s', (_name, event, change) => {
  expect(reduceLiveStream(streaming, event, 9)).toEqual({ ...streaming, ...change, updatedAt: 9 });
});

test('the arrival of another message returns the same state', () => {
  // toBe compares identity: not even updatedAt may change. An event without an id counts as
  // another message too, because the stream already belongs to 'a'.
  expect(reduceLiveStream(streaming, { kind: 'canonical-message', messageId: 'b' }, 9)).toBe(streaming);
  expect(reduceLiveStream(streaming, { kind: 'canonical-message' }, 9)).toBe(streaming);
});

test('a long stream keeps its newest part', () => {
  // Exactly at the limit, with a single x in front. Adding z makes it one character too long, so
  // the x is cut off.
  const full = { ...streaming, text: `x${'y'.repeat(LIVE_BUFFER_MAX_CHARS - 1)}` };
  const { text } = reduceLiveStream(full, { kind: 'text-delta', text: 'z' }, 9);
  expect(text).toHaveLength(LIVE_BUFFER_MAX_CHARS);
  expect([text[0], text.at(-1)]).toEqual(['y', 'z']);
});

test('a long stream stays whole for a reader who has left its end, also once they are back there', () => {
  const full = { ...streaming, text: 'x'.repeat(LIVE_BUFFER_MAX_CHARS) };
  const read = reduceLiveStream(full, { kind: 'text-delta', text: 'y' }, 9, true);
  // The reader flag is off again, but the text is already one character over the limit, and such a
  // text is no longer cut. It ends up two over.
  const followed = reduceLiveStream(read, { kind: 'text-delta', text: 'z' }, 9);
  expect(followed.text).toBe(`${full.text}yz`);
});

test('the live rows stand in the order of speech, thinking and answer, also when sorted by time', () => {
  // With updatedAt at 1000 the rows get 999, 1000 and 1001, so sorting by time can't swap them.
  const rows = buildLiveTimelineMessages('s', { ...streaming, updatedAt: 1000 });
  expect(rows).toEqual([
    { kind: 'user-text', id: 'live:user:s', createdAt: 999, text: 'Say it' },
    { kind: 'agent-text', id: 'live:thinking:s', createdAt: 1000, text: 'Hm', isThinking: true },
    { kind: 'agent-text', id: 'live:assistant:s', realID: 'a', createdAt: 1001, text: 'Hel' },
  ]);
  expect(rows.every(({ id }) => isLiveMessageId(id))).toBe(true);
  expect(buildLiveTimelineMessages('s', EMPTY_LIVE_STREAM)).toEqual([]);
});

test('a notice alone is something to show', () => {
  // An active stream without any content still counts as empty.
  expect(isLiveStreamEmpty({ ...EMPTY_LIVE_STREAM, active: true })).toBe(true);
  expect(isLiveStreamEmpty({ ...EMPTY_LIVE_STREAM, notice: 'Failed' })).toBe(false);
});
