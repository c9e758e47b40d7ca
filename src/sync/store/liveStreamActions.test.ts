/*
 * Checks which pieces of a streamed turn reach the store, which are dropped or held back, and when
 * subscribers are notified. Each test creates its own store and applies the session `a`, without
 * which stream events are ignored. Subscribers, lists and views are registered outside the store,
 * so a test that adds them has to remove them at its end, or they would still count in the next
 * one.
 */
import { expect, test, vi } from 'vitest';
import { LIVE_BUFFER_MAX_CHARS } from '../transcript/live/liveStream';
import {
  addLiveStreamView,
  addLiveSubscriber,
  addTranscriptList,
  removeLiveSubscriber,
} from '../transcript/loadRules/liveSubscription';
import { createStorage } from './storage';
import { sessionRow } from './testRecords.fixture';

test('streamed pieces are kept only for a known session that somebody watches', () => {
  const store = createStorage();
  const notified = vi.fn();
  const { applySessions, applyLiveStream } = store.getState();
  addLiveSubscriber('a');
  // Session `a` has a subscriber but isn't in the store yet, so the piece is ignored.
  applyLiveStream('a', { kind: 'text-delta', text: 'lost' });
  applySessions([sessionRow(), sessionRow({ id: 'b' })]);
  // Subscribing after the sessions are applied keeps that write out of the count.
  store.subscribe(notified);
  applyLiveStream('b', { kind: 'text-delta', text: 'lost' });
  expect(notified).not.toHaveBeenCalled();

  applyLiveStream('a', { kind: 'text-delta', text: 'Hi' });
  // An empty piece changes nothing that a view shows, so it causes no write and the count stays at
  // 1.
  applyLiveStream('a', { kind: 'text-delta', text: '' });
  expect(store.getState().sessionLiveStream.get('a')?.text).toBe('Hi');
  expect(notified).toHaveBeenCalledTimes(1);
  removeLiveSubscriber('a');
});

test('a message of which nobody saw the beginning shows from there on; one that somebody has left is interrupted', () => {
  const store = createStorage();
  const { applySessions, applyLiveStream } = store.getState();
  const say = (text: string, messageId: string) => {
    applyLiveStream('a', { kind: 'text-delta', text, messageId });
    const { sessionLiveStream, sessionLiveStreamInterrupted } = store.getState();
    return [sessionLiveStream.get('a')?.text, sessionLiveStreamInterrupted.has('a')];
  };
  // Sends a piece while nobody is subscribed. Its text is lost, but the store's actions remember
  // its message id, by which the next piece of that message is known to follow a gap.
  const missing = (text: string, messageId: string) => {
    removeLiveSubscriber('a');
    say(text, messageId);
    addLiveSubscriber('a');
  };
  applySessions([sessionRow()]);
  applyLiveStream('a', { kind: 'stream-start' });
  addLiveSubscriber('a');
  missing('Half a ', 'm1');
  // The transcript's newest page, read only now, contains the start of the turn.
  applyLiveStream('a', { kind: 'stream-start' });
  // The repeated start has not erased the memory of the dropped piece, so the text opens with an
  // ellipsis. It isn't interrupted, because no earlier text of this message was on show.
  expect([say('sentence', 'm1'), say('.', 'm1')]).toEqual([
    ['…sentence', false],
    ['…sentence.', false],
  ]);
  missing(' Another', 'm1');
  // This time `m1` already has text from before the subscriber left, so the gap marks the stream
  // as interrupted. The mark outlasts the next piece and goes with the first piece of `m2`.
  expect([say(' one', 'm1')[1], say('!', 'm1')[1], say('Whole', 'm2')]).toEqual([
    true,
    true,
    ['Whole', false],
  ]);
  removeLiveSubscriber('a');
});

test('a long stream loses its start, unless a reader has left the end of its list', () => {
  const store = createStorage();
  const { applySessions, applyLiveStream } = store.getState();
  applySessions([sessionRow()]);
  addLiveSubscriber('a');
  const lengthFor = (isFollowing: boolean) => {
    const leave = addTranscriptList('a', { isFollowing: () => isFollowing });
    applyLiveStream('a', { kind: 'stream-start' });
    // One character over the limit is the smallest text that has to be cut. The cut is decided
    // when the piece is applied, while the list is still open.
    applyLiveStream('a', { kind: 'text-delta', text: 'x'.repeat(LIVE_BUFFER_MAX_CHARS + 1) });
    leave();
    return store.getState().sessionLiveStream.get('a')?.text.length;
  };
  expect([lengthFor(false), lengthFor(true)]).toEqual([LIVE_BUFFER_MAX_CHARS + 1, LIVE_BUFFER_MAX_CHARS]);
  removeLiveSubscriber('a');
});

test('the generation of a stream counts its restarts, ends and clearings', () => {
  const store = createStorage();
  const { applySessions, applyLiveStream, ...actions } = store.getState();
  applySessions([sessionRow()]);
  const generationAfter = (change: () => void) => {
    change();
    return actions.getLiveStreamGeneration('a');
  };
  actions.markLiveStreamInterrupted('a', true);
  // `stream-end` leaves the number at 1, as only a start, a canonical message and
  // `clear-and-finish` count as restarts. The last two steps clear the stream through other
  // actions, and each raises the number as well. No subscriber is needed, since only text and
  // thinking pieces are dropped without one.
  expect([
    generationAfter(() => {}),
    generationAfter(() => applyLiveStream('a', { kind: 'stream-start' })),
    generationAfter(() => applyLiveStream('a', { kind: 'stream-end' })),
    generationAfter(() => applyLiveStream('a', { kind: 'canonical-message', messageId: 'm' })),
    generationAfter(() => applyLiveStream('a', { kind: 'clear-and-finish' })),
    generationAfter(() => actions.clearLiveStream('a')),
    generationAfter(() => actions.resetSessionMessages('a')),
  ]).toEqual([0, 1, 1, 2, 3, 4, 5]);
  expect(store.getState().sessionLiveStreamInterrupted.has('a')).toBe(false);
  expect(store.getState().sessionLiveStream.has('a')).toBe(false);
});

test('a stream covered by another screen grows without notifying subscribers until it shows again, but its end notifies them', () => {
  const store = createStorage();
  const { applySessions, applyLiveStream, uncoverLiveStream } = store.getState();
  const text = () => store.getState().sessionLiveStream.get('a')?.text;
  const say = (text: string, messageId = 'm') =>
    applyLiveStream('a', { kind: 'text-delta', text, messageId });
  applySessions([sessionRow()]);
  addLiveSubscriber('a');
  const endCovered = addLiveStreamView('a', true);
  // The first piece is written although the stream is covered, because the store has no state yet
  // that it could continue.
  say('One');
  const notified = vi.fn();
  const stop = store.subscribe(notified);
  say(', two');
  say(', three');
  expect([text(), notified.mock.calls.length]).toEqual(['One', 0]);
  // This writes the text held back so far but leaves the view covered, so `, four` is held back
  // again until `stream-end` writes it along with the end.
  uncoverLiveStream('a');
  expect(text()).toBe('One, two, three');

  say(', four');
  applyLiveStream('a', { kind: 'stream-end' });
  expect(text()).toBe('One, two, three, four');
  // The transcript's own row takes the place of the message that is streamed, and of no other.
  say('Next', 'n');
  applyLiveStream('a', { kind: 'canonical-message', messageId: 'm' });
  expect(text()).toBe('Next');

  say(' and last', 'n');
  const endShown = addLiveStreamView('a', false);
  // One view now shows the stream, so this piece is written at once and brings the held back ` and
  // last` with it.
  say('!', 'n');
  expect(text()).toBe('Next and last!');
  for (const end of [stop, endCovered, endShown]) end();
  removeLiveSubscriber('a');
});

test('pieces that arrive faster than they are drawn notify subscribers once for each frame', async () => {
  const frames: (() => void)[] = [];
  // The stub only collects the callbacks, so a frame is drawn when the test says so. It has to be
  // in place before the first piece, since without `requestAnimationFrame` no piece waits.
  vi.stubGlobal('requestAnimationFrame', (draw: () => void) => frames.push(draw));
  const store = createStorage();
  const { applySessions, applyLiveStream } = store.getState();
  const shown = () => store.getState().sessionLiveStream.get('a')?.text;
  const drawFrame = () => {
    // `splice(0)` empties the list first, so a callback requested during this frame waits for the
    // next one. Work that the callbacks put off with a timer of no delay runs before the promise
    // resolves.
    for (const draw of frames.splice(0)) draw();
    return new Promise((resolve) => setTimeout(resolve));
  };
  applySessions([sessionRow()]);
  addLiveSubscriber('a');
  const texts = [];
  for (const text of ['o', 'n', 'e', ' two']) {
    applyLiveStream('a', { kind: 'text-delta', text });
    texts.push(shown());
  }
  await drawFrame();
  texts.push(shown());
  applyLiveStream('a', { kind: 'text-delta', text: ' three' });
  texts.push(shown());
  applyLiveStream('a', { kind: 'stream-end' });
  texts.push(shown());
  // `o` is written at once and the next three pieces wait for the frame. Showing `one two` starts
  // another wait, which holds back ` three` until `stream-end` writes everything without waiting
  // for a frame.
  expect(texts).toEqual(['o', 'o', 'o', 'o', 'one two', 'one two', 'one two three']);
  removeLiveSubscriber('a');
  vi.unstubAllGlobals();
});
