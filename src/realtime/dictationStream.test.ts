/*
 * Drives a `DictationStream` through a fake socket and a hand-moved clock, so timeouts pass at
 * once and no network is used. `open` starts the stream and fires the socket's open event, which
 * puts the start message first in `sent`; the tests therefore look at `sent.slice(1)`. From there
 * each test plays the server with `receive` or the socket's own events, then checks the frames,
 * callbacks and promises. Until a test sends `ready`, the stream holds its blocks back.
 */
import { expect, test, vi } from 'vitest';
import { manualClock } from '@/utils/manualClock.fixture';
import type { DictationSocketEvents } from './dictationSocket';
import { DictationStream, dictationStreamUrl } from './dictationStream';

function open() {
  const clock = manualClock();
  const sent: (string | number[])[] = [];
  let events: DictationSocketEvents | undefined;
  let isOpen = true;
  const closed = vi.fn();
  const handlers = { onText: vi.fn(), onError: vi.fn(), onSummary: vi.fn(), log: vi.fn() };
  const stream = new DictationStream({
    url: 'wss://norvo.example',
    token: 'secret',
    clock,
    createSocket: (_url, callbacks) => {
      events = callbacks;
      return {
        isOpen: () => isOpen,
        // Text frames are kept as parsed objects and binary ones as plain byte lists, so a single
        // `toEqual` can check both kinds and their order.
        send: (data) => sent.push(typeof data === 'string' ? JSON.parse(data) : [...data]),
        close: closed,
        unsent: () => 0,
      };
    },
    ...handlers,
  });
  // A rejection becomes the resolved value, so tests can compare the error itself, and those that
  // ignore `started` cause no unhandled rejection.
  const started = stream.start().catch((error: unknown) => error);
  // `start` creates the socket synchronously, so the callbacks are already there without an await.
  if (!events) throw new Error('No socket was opened');
  const { onOpen, onMessage, onError, onClose } = events;
  onOpen();
  // The socket's `onError` comes after the spread and replaces the handler of the same name, which
  // is why the handler is returned as `failed`.
  return {
    stream,
    started,
    clock,
    sent,
    closed,
    ...handlers,
    onError,
    onClose,
    receive: (message: object) => onMessage(JSON.stringify(message)),
    setOpen: (open: boolean) => {
      isOpen = open;
    },
    failed: handlers.onError,
  };
}

const block = (...samples: number[]) => Int16Array.from(samples);

test('blocks wait for the server, go out numbered and in order, and the stop comes last', async () => {
  const { stream, sent, receive, clock, onSummary, log } = open();
  const reused = block(1, -2);
  stream.pushPcm(reused);
  // Overwriting the buffer after the push shows that the stream took a copy: 1 and -2 must still
  // go out.
  reused.fill(0);
  stream.pushPcm(block(3));
  const finished = stream.finish();
  stream.pushPcm(block(4));
  expect(sent).toEqual([{ type: 'start', token: 'secret', sampleRate: 16_000, polish: true, seq: true }]);

  receive({ type: 'ready', seq: true });
  // Four bytes of number come first, then the samples, low byte first: -2 is 254, 255. The stop
  // counts two blocks, because the third was pushed after `finish`.
  expect(sent.slice(1)).toEqual([
    [0, 0, 0, 0, 1, 0, 254, 255],
    [1, 0, 0, 0, 3, 0],
    { type: 'stop', blocks: 2 },
  ]);
  clock.pass(300);
  receive({ type: 'final', text: 'One ' });
  // The blank text falls back to the finals, trimmed to "One". Only one of two sent blocks is
  // reported as received, hence the mismatch.
  receive({ type: 'done', text: ' ', blocks: { received: 1, gaps: 0, dropped: { late: 1 } } });
  expect(await finished).toEqual({ text: 'One', firstTextMs: 300, finishMs: 300 });
  expect(onSummary).toHaveBeenCalledWith(
    expect.objectContaining({ sent: 2, droppedAfterFinish: 1, mismatch: true }),
  );
  expect(log).toHaveBeenCalledWith(
    '[voice-asr] blocks pushed=3 sent=2 queuedNotOpen=0 resent=0 unsent=0 socketUnsent=0 droppedAfterFinish=1 droppedAfterFail=0 server=recv:1/gaps:0/dropped:1 mismatch=true',
    'warn',
  );
});

test('a server that does not count blocks gets the bare samples', () => {
  const { stream, sent, receive } = open();
  // Only a literal `true` turns numbering on, so 1 leaves it off.
  receive({ type: 'ready', seq: 1 });
  // The view begins at the second sample, and the first, though in the same buffer, must not be
  // sent.
  stream.pushPcm(block(1, 2).subarray(1));
  void stream.finish();
  expect(sent.slice(1)).toEqual([[2, 0], { type: 'stop' }]);
});

test('blocks that a closed socket did not take go out before later ones', () => {
  const { stream, sent, receive, setOpen } = open();
  receive({ type: 'ready' });
  setOpen(false);
  stream.pushPcm(block(1));
  // Reopening sends nothing by itself; the next push flushes the queue, oldest block first.
  setOpen(true);
  stream.pushPcm(block(2));
  expect(sent.slice(1)).toEqual([
    [1, 0],
    [2, 0],
  ]);
  expect(stream.stats()).toMatchObject({ queuedNotOpen: 1, resent: 1, sent: 2 });
});

test('the text grows, and may be taken back', () => {
  const { receive, onText } = open();
  receive({ type: 'partial', text: 'Hel' });
  // A partial without text clears the interim words. Further down, the repeated " you" leaves the
  // text unchanged and so makes no fifth call.
  receive({ type: 'partial' });
  receive({ type: 'final', text: 'Hello' });
  receive({ type: 'partial', text: ' you' });
  receive({ type: 'partial', text: ' you' });
  expect(onText.mock.calls).toEqual([['Hel'], [''], ['Hello'], ['Hello you']]);
});

type Opened = ReturnType<typeof open>;

test.each<[string, string, number | null, (opened: Opened) => void]>([
  ['connect_timeout', 'connect timeout', null, ({ clock }) => clock.pass(6000)],
  ['server_error', 'Busy', null, ({ receive }) => receive({ type: 'error', error: 'Busy' })],
  [
    'socket_error',
    'socket error',
    null,
    ({ onError, clock }) => {
      onError();
      // The error alone is reported only after 50 ms. In the next case the close arrives within
      // that time, so its code is reported instead.
      clock.pass(50);
    },
  ],
  [
    'socket_close',
    'closed unexpectedly (code 1006)',
    1006,
    ({ onError, onClose }) => {
      onError();
      onClose(1006);
    },
  ],
])('%s is reported once and ends every wait', async (kind, message, closeCode, fail) => {
  const opened = open();
  const finished = opened.stream.finish().catch((error: unknown) => error);
  fail(opened);
  // This outlasts all the default timeouts, and a late close follows: neither may report a second
  // failure.
  opened.clock.pass(20_000);
  opened.onClose(1000);
  expect(opened.failed).toHaveBeenCalledTimes(1);
  expect(await opened.started).toMatchObject({ kind, closeCode, message: expect.stringContaining(message) });
  expect(await finished).toBe(await opened.started);
  await expect(opened.stream.finish()).rejects.toBe(await finished);
});

test('a stream that the server never ends fails after eight seconds', async () => {
  const { stream, receive, clock } = open();
  receive({ type: 'ready' });
  const finished = stream.finish();
  // The connect timer also fires on the way, at 6000 ms, but does nothing once the server is
  // ready.
  clock.pass(8000);
  await expect(finished).rejects.toMatchObject({ kind: 'finish_timeout' });
});

test('a stream that the server ends early keeps its text, and fails once there is more sound', async () => {
  const { stream, receive, failed, onClose } = open();
  receive({ type: 'ready' });
  receive({ type: 'done', text: 'All' });
  onClose(1000);
  expect(await stream.finish()).toMatchObject({ text: 'All' });
  expect(failed).not.toHaveBeenCalled();

  // `finish` was answered from the stored result and left no waiter, so this push still counts as
  // sound that the ended stream can't take.
  stream.pushPcm(block(1));
  expect(failed).toHaveBeenCalledWith(expect.objectContaining({ kind: 'socket_close' }));
});

test.each([
  ['https://norvo.example//', 'wss://norvo.example/v1/voice/dictation/stream'],
  ['HTTP://127.0.0.1:41', 'ws://127.0.0.1:41/v1/voice/dictation/stream'],
])('the stream of %s', (server, url) => expect(dictationStreamUrl(server)).toBe(url));
