/*
 * Plays a take against streams and a clock that the tests move by hand. Sound goes in through
 * `push`, a fake stream shows text, breaks or finishes, and `end` resolves to the text along with
 * whether it came from the streams or from an upload. `begin` wires this up and collects the
 * streams in the order they are opened, so a test can ask for the second one and wait until it
 * exists. Sound is counted at ten samples a second, which keeps the expected sample counts easy to
 * follow.
 */
import { expect, test, vi } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import {
  DictationStreamError,
  type DictationStreamOptions,
  type DictationStreamResult,
} from './dictationStream';
import {
  StreamingDictationController,
  type StreamingDictationDependencies,
} from './StreamingDictationController';

const LOUD = 10_000;

/** One second is ten samples here, and a block as long as a test wants. */
const sound = (seconds: number, level = LOUD) => new Int16Array(seconds * 10).fill(level);

function begin(options: Partial<StreamingDictationDependencies> = {}) {
  const clock = manualClock();
  const streams: ReturnType<typeof openStream>[] = [];
  const openStream = (callbacks: DictationStreamOptions) => {
    const blocks: Int16Array[] = [];
    // Replaced when `finish` is called. Until then `done` and `reject` do nothing, so a test waits
    // for `finish` before it settles the result.
    let settle = { resolve: (_: DictationStreamResult) => {}, reject: (_: Error) => {} };
    return {
      callbacks,
      blocks,
      start: async () => {},
      pushPcm: (block: Int16Array) => void blocks.push(block),
      finish: vi.fn(
        () => new Promise<DictationStreamResult>((resolve, reject) => (settle = { resolve, reject })),
      ),
      abort: vi.fn(),
      show: (text: string) => callbacks.onText?.(text),
      drop: () => callbacks.onError?.(new DictationStreamError('gone', 'socket_close', 1006)),
      done: (text: string) => settle.resolve({ text, firstTextMs: 5, finishMs: 7 }),
      reject: (error: Error) => settle.reject(error),
    };
  };
  const reports = { onInterim: vi.fn(), onRollover: vi.fn(), reportFailure: vi.fn(), log: vi.fn() };
  const take = new StreamingDictationController({
    isEnabled: () => true,
    getServerUrl: () => 'https://norvo.example',
    getToken: async () => 'secret',
    createStream: (callbacks) => {
      const stream = openStream(callbacks);
      streams.push(stream);
      return stream;
    },
    clock,
    sampleRate: 10,
    ...reports,
    ...options,
  });
  take.begin();
  /** The stream with this number, once the take has opened it. */
  const stream = async (index: number) => {
    await vi.waitFor(() => expect(streams.length).toBeGreaterThan(index));
    const opened = streams[index];
    if (!opened) throw new Error('No such stream');
    return opened;
  };
  return { take, clock, streams, stream, ...reports };
}

/**
 * A call hands out the next text, or an empty string when none is left. A rejection set with
 * `mockRejectedValueOnce` uses up no text.
 */
const upload = (...texts: string[]) =>
  vi.fn(async (_segment: { sampleCount: number; whole: boolean }) => texts.shift() ?? '');

test('a take that its stream recognised completely needs no upload', async () => {
  const { take, stream, onInterim } = begin();
  take.push(sound(1));
  const first = await stream(0);
  take.push(sound(2));
  // The first second was pushed without waiting for the stream and must still arrive, ahead of the
  // two seconds pushed later.
  expect(first.blocks.map(({ length }) => length)).toEqual([10, 20]);
  // Punctuation alone is no text to show: `onInterim` reports nothing before `Hel`.
  first.show('。');
  first.show('Hel');
  expect(onInterim.mock.calls).toEqual([['Hel']]);

  const unused = upload();
  const ended = take.end(unused);
  await vi.waitFor(() => expect(first.finish).toHaveBeenCalled());
  // Sound that comes after `end` does not count: the total stays at 10 + 20 = 30 samples.
  take.push(sound(1));
  first.done('Hello');
  expect(await ended).toEqual({ via: 'stream', text: 'Hello', firstTextMs: 5, finishMs: 7 });
  expect(unused).not.toHaveBeenCalled();
  expect(take.totalSamples).toBe(30);
});

test('a break before the first word is replayed from the beginning, five times in a row', async () => {
  const { take, stream, clock, streams, reportFailure } = begin();
  for (let attempt = 0; attempt < 6; attempt += 1) {
    const broken = await stream(attempt);
    take.push(sound(1));
    // A new stream gets the earlier seconds again, then the new one: for `attempt` 2, two replayed
    // blocks and a fresh one make three.
    expect(broken.blocks).toHaveLength(attempt + 1);
    broken.drop();
    // A stream that was aborted may still call back.
    broken.show('Late');
    clock.pass(600);
  }
  expect(reportFailure).toHaveBeenCalledTimes(6);
  take.push(sound(1));
  const whole = upload('All of it');
  expect(await take.end(whole)).toEqual({
    via: 'upload',
    text: 'All of it',
    reason: 'stream: DictationStreamError: gone',
  });
  // Six seconds were pushed during the six attempts and one after the last break, 70 samples in
  // all. With no word recognised, they go up in one piece.
  expect(whole).toHaveBeenCalledWith(expect.objectContaining({ sampleCount: 70, whole: true }));
  expect(streams).toHaveLength(6);
});

test('a break after the first word keeps what is shown, and loses nothing that is said meanwhile', async () => {
  const { take, stream, clock, onInterim, onRollover } = begin();
  const first = await stream(0);
  take.push(sound(3));
  first.show('We water the garden');
  first.drop();
  expect(onRollover).toHaveBeenCalledWith(1);
  take.push(sound(2));
  clock.pass(600);
  const second = await stream(1);
  // Just the 20 samples said after the break. The first 30 belong to the segment that the break
  // closed, and are not streamed again.
  expect(second.blocks.map(({ length }) => length)).toEqual([20]);
  second.show('and rest');
  expect(onInterim).toHaveBeenLastCalledWith('We water the garden and rest');

  const missing = upload('We water the garden and the trees');
  const ended = take.end(missing);
  await vi.waitFor(() => expect(second.finish).toHaveBeenCalled());
  second.done('and rest.');
  expect(await ended).toMatchObject({ via: 'upload', text: 'We water the garden and the trees and rest.' });
  // The broken segment alone is uploaded, 30 samples; its text goes in front of what the second
  // stream recognised.
  expect(missing.mock.calls).toEqual([[expect.objectContaining({ sampleCount: 30, whole: false })]]);
});

test('a stop right after a break or while a replay is pending does not wait for the connection', async () => {
  const frozen = begin();
  const stream = await frozen.stream(0);
  frozen.take.push(sound(1));
  stream.show('Hello');
  stream.drop();
  // The clock is not moved here, so an `end` that waited for a timed reconnection would never
  // resolve.
  expect(await frozen.take.end(upload('Hello you'))).toMatchObject({ text: 'Hello you' });
  expect(frozen.take.segmentCount).toBe(1);

  const replaying = begin();
  replaying.take.push(sound(1));
  (await replaying.stream(0)).drop();
  expect(await replaying.take.end(upload('Hello'))).toMatchObject({ text: 'Hello' });
  // The time for another attempt passes after the end and must not open a second stream.
  replaying.clock.pass(600);
  expect(replaying.streams).toHaveLength(1);
});

test('a long take is cut in a pause, or at the limit, and a failed upload can be tried again', async () => {
  const { take, stream, onRollover } = begin();
  const first = await stream(0);
  take.push(sound(280));
  expect(onRollover).not.toHaveBeenCalled();
  // One quiet second, at level 100 instead of 10,000, brings the cut that 280 loud seconds did
  // not.
  take.push(sound(1, 100));
  expect(onRollover).toHaveBeenLastCalledWith(1);
  await vi.waitFor(() => expect(first.finish).toHaveBeenCalled());
  first.done('One');
  const second = await stream(1);
  take.push(sound(289));
  // Without a pause the second segment is cut at 289 + 1 = 290 seconds, the 2,900 samples seen in
  // the upload below.
  take.push(sound(1));
  expect(onRollover).toHaveBeenLastCalledWith(2);
  await vi.waitFor(() => expect(second.finish).toHaveBeenCalled());
  second.reject(new Error('gone'));
  const third = await stream(2);
  take.push(sound(1));

  const missing = upload('two');
  missing.mockRejectedValueOnce(new Error('No network'));
  const ended = take.end(missing);
  await vi.waitFor(() => expect(third.finish).toHaveBeenCalled());
  third.done('three');
  await expect(ended).rejects.toThrow('No network');
  // The second `end` uploads the missing segment again, while `One` and `three` are kept from
  // their streams.
  expect(await take.end(missing)).toMatchObject({ text: 'One two three', reason: 'finish: Error: gone' });
  expect(missing.mock.calls.map(([{ sampleCount }]) => sampleCount)).toEqual([2900, 2900]);
});

test.each([
  // An empty result doesn't remove the words on screen.
  ['Hello', 'upload', 'Hello you'],
  ['', 'stream', ''],
])('a stream that ends without a text after %j', async (lastShown, via, text) => {
  const { take, stream } = begin();
  const first = await stream(0);
  take.push(sound(1));
  first.show('Hello');
  first.show(lastShown);
  const ended = take.end(upload('Hello you'));
  await vi.waitFor(() => expect(first.finish).toHaveBeenCalled());
  // With `Hello` still shown, the empty result is not believed and the sound is uploaded. If the
  // stream had itself taken its text back, the empty text stands.
  first.done('');
  expect(await ended).toMatchObject({ via, text });
});

test('with streaming switched off the whole take is uploaded', async () => {
  const { take, streams, log } = begin({ isEnabled: () => false });
  take.push(sound(1));
  expect(await take.end(upload('Hello'))).toEqual({ via: 'upload', text: 'Hello', reason: 'disabled' });
  expect(streams).toHaveLength(0);
  // Streaming that is switched off is a normal case, so no warning may be logged.
  expect(log).not.toHaveBeenCalledWith(expect.anything(), 'warn');
});

test.each([
  ['no_token', 0, async () => null, 'connect: Error: no auth token'],
  [
    'token_timeout',
    8000,
    () => new Promise<null>(() => {}),
    'connect: StreamingStepTimeout: auth token timeout after 8000ms',
  ],
])('%s leaves the take to the upload', async (kind, afterMs, getToken, reason) => {
  // With no reconnects allowed the first failure is final, and its reason appears in the result of
  // the upload.
  const { take, clock, reportFailure } = begin({ getToken, maxReconnectAttempts: 0 });
  take.push(sound(1));
  clock.pass(afterMs);
  await vi.waitFor(() => expect(reportFailure).toHaveBeenCalledWith(expect.objectContaining({ kind })));
  expect(await take.end(upload('Hello'))).toEqual({ via: 'upload', text: 'Hello', reason });
});

test('an aborted take reports nothing more and drops its stream', async () => {
  const { take, stream, onInterim } = begin();
  const first = await stream(0);
  take.abort();
  first.show('Hello');
  first.drop();
  // The break reported after the abort must not abort the stream a second time.
  expect(first.abort).toHaveBeenCalledTimes(1);
  expect(onInterim).not.toHaveBeenCalled();
});
