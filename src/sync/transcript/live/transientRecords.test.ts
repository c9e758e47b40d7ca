/*
 * Sends raw records through validation and into the real store, then reads the live stream that
 * results. Each test starts with a fresh store and a session that has just got its subscriber.
 * That matters for numbered text: when it doesn't connect to what came before, it is marked with
 * an ellipsis only shortly after joining.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { storage } from '../../store/storage';
import { sessionRow } from '../../store/testRecords.fixture';
import { addLiveSubscriber, removeLiveSubscriber } from '../loadRules/liveSubscription';
import { RawRecordSchema } from '../records/rawRecord';
import { executorNotice, runtimeNoticeText } from './liveNotices';
import {
  applyTransientSessionRecord,
  forgetTransientFrames,
  registerLiveInterruptHandler,
  setCanonicalCatchUp,
} from './transientRecords';

const catchUp = vi.fn();

beforeEach(() => {
  vi.clearAllMocks();
  // The handler is kept at module level, and a gap in the numbers calls it.
  setCanonicalCatchUp(catchUp);
  storage.setState(storage.getInitialState(), true);
  storage.getState().applySessions([sessionRow()]);
  // This sets the start of the subscription to now, so the session counts as just joined for the
  // next three seconds.
  addLiveSubscriber('a');
  // Vitest runs the returned function after each test. Subscriber counts and frame cursors live
  // outside the store, so resetting the store doesn't remove them.
  return () => {
    removeLiveSubscriber('a');
    forgetTransientFrames('a');
  };
});

/** Applies a record after the validation that every record passes. */
function apply(data: object, options?: { skipDeltas: boolean }): boolean {
  // A record that fails validation becomes null, which is refused.
  const content = { type: 'acp', provider: 'norvo', data };
  return applyTransientSessionRecord(
    'a',
    RawRecordSchema.safeParse({ role: 'agent', content }).data ?? null,
    options,
  );
}

const liveStream = () => storage.getState().sessionLiveStream.get('a');

test('streamed records grow the live text, and a new message starts it anew', () => {
  apply({ type: 'stream-start' });
  apply({ type: 'text-delta', text: 'Hel', messageId: 'm1' });
  apply({ type: 'text-delta', text: 'lo', messageId: 'm1' });
  apply({ type: 'thinking-delta', text: 'Hm' });
  apply({ type: 'live-user-transcript', text: 'Say it' });
  const streamed = { text: 'Hello', publicMessageId: 'm1', thinking: 'Hm', userTranscript: 'Say it' };
  expect(liveStream()).toMatchObject(streamed);
  // The new message id drops the old text and the thinking. The two records after it clear the
  // user's words and end the stream.
  apply({ type: 'text-delta', text: 'So', messageId: 'm2' });
  apply({ type: 'live-ended' });
  apply({ type: 'stream-end' });
  expect(liveStream()).toMatchObject({ text: 'So', thinking: '', userTranscript: '', active: false });
});

test('a retry is shown beside the text; an error replaces it, even one without details', () => {
  apply({ type: 'agent_message_chunk', text: 'Hel' });
  apply({ type: 'retry', attempt: 1, max_attempts: 3, delay_ms: 2000 });
  expect(liveStream()).toMatchObject({ text: 'Hel', active: true });
  // The notice is stored in an encoded form, so it is turned into text before the attempt and the
  // 2000 ms are looked for.
  expect(runtimeNoticeText(liveStream()?.notice ?? '')).toContain('(1/3) in 2 seconds');
  expect(apply({ type: 'error', message: 'Overloaded' })).toBe(true);
  expect(liveStream()).toMatchObject({ text: '', active: false, notice: executorNotice('Overloaded') });
  apply({ type: 'error', message: 'Sign in', recoverable: true });
  expect(liveStream()?.notice).toBe(executorNotice('Sign in', true));
});

test('while the text comes from another source, only the pieces of the stream are left out', () => {
  const skip = { skipDeltas: true };
  // `text-delta` is read only by the step that the option skips. `agent_message_chunk` is read by
  // the step after it and still gets through.
  expect(apply({ type: 'text-delta', text: 'twice' }, skip)).toBe(false);
  expect(apply({ type: 'agent_message_chunk', text: 'once' }, skip)).toBe(true);
  expect(liveStream()?.text).toBe('once');
});

test('a record that comes twice is dropped, and a missing one has the transcript read again', () => {
  const piece = (_seq: number, _epoch = 3) => apply({ type: 'text-delta', text: `${_seq}`, _seq, _epoch });
  // The first piece sets the cursor to epoch 3, seq 3. The second 4 is stale, and 9 belongs to an
  // older epoch, however high its number.
  expect([piece(3), piece(4), piece(4), piece(9, 2)]).toEqual([true, true, false, false]);
  // A kind of record that this version doesn't know has its number, too.
  expect(apply({ type: 'hologram', _seq: 5, _epoch: 3 })).toBe(false);
  // The unknown record returned false but still moved the cursor to 5, so 6 connects and nothing
  // is read again.
  expect(piece(6)).toBe(true);
  expect(catchUp).not.toHaveBeenCalled();
  // Seq 7 is missing. The piece is shown all the same, after an ellipsis, while the stored
  // transcript is requested.
  expect(piece(8)).toBe(true);
  expect(catchUp).toHaveBeenCalledExactlyOnceWith('a');
  // Without a cursor, seq 1 is taken as the first of a stream instead of being dropped as stale.
  // That alone requests no catch-up.
  forgetTransientFrames('a');
  expect(piece(1)).toBe(true);
  // Each ellipsis stands for a part that was streamed before or between.
  expect(liveStream()?.text).toBe('…346…8…1');
});

test('a message that begins after a pause lacks nothing, though its first pieces are the first to arrive', () => {
  vi.useFakeTimers();
  // Subscribing anew counts the start from the fake clock. Ten seconds later the three-second
  // limit has passed, so the first numbered piece gets no ellipsis.
  removeLiveSubscriber('a');
  addLiveSubscriber('a');
  vi.advanceTimersByTime(10_000);
  apply({ type: 'text-delta', text: 'Hello', _seq: 7, _epoch: 3 });
  vi.useRealTimers();
  expect(liveStream()?.text).toBe('Hello');
});

test('the first text after a start lacks nothing, whether or not the start has a number', () => {
  apply({ type: 'text-delta', text: 'Before', _seq: 7, _epoch: 3 });
  // The start has no numbers here and leaves the cursor at 7, then at 21. Seq 20 and 30 are
  // therefore gaps, but the remembered start keeps the ellipsis away.
  for (const _seq of [20, 30]) {
    apply({ type: 'stream-start' });
    apply({ type: 'text-delta', text: 'Hel', _seq, _epoch: 3 });
    apply({ type: 'text-delta', text: 'lo', _seq: _seq + 1, _epoch: 3 });
    expect(liveStream()?.text).toBe('Hello');
  }
});

test('an interruption calls the handler that was registered last', () => {
  const [first, second] = [vi.fn(), vi.fn()];
  const removeFirst = registerLiveInterruptHandler('a', first);
  const removeSecond = registerLiveInterruptHandler('a', second);
  // Removing the first handler must not remove the second, which has taken its place.
  removeFirst();
  expect(apply({ type: 'live-interrupted' })).toBe(true);
  removeSecond();
  // The record counts as handled even with no handler left, and it doesn't touch the live stream.
  expect(apply({ type: 'live-interrupted' })).toBe(true);
  expect([first.mock.calls.length, second.mock.calls.length]).toEqual([0, 1]);
  expect(liveStream()).toBeUndefined();
});

test('what is no streamed record is refused', () => {
  expect(applyTransientSessionRecord('a', null)).toBe(false);
  // An error needs a text as its message; a number yields no event. A stored kind of record yields
  // none either.
  expect(apply({ type: 'error', message: 7 })).toBe(false);
  expect(apply({ type: 'message', message: 'stored' })).toBe(false);
  expect(liveStream()).toBeUndefined();
});
