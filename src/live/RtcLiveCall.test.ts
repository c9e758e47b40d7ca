import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPracticeRooms } from '@/components/dev/practiceRoom';
import { activateKeepAwakeTag, deactivateKeepAwakeTag } from '@/platform/keepAwake';
import { callAudioSession } from '@/platform/liveKit';
import { rpcCall } from '@/rpc/client';
import { apiSocket } from '@/sync/apiSocket';
import { t } from '@/text';
import { type CallReport, RtcLiveCall } from './RtcLiveCall';

vi.mock('@/rpc/client');
vi.mock('@/platform/keepAwake');
vi.mock('@/platform/liveKit', () => ({
  installLiveKitGlobals: () => {},
  createLiveKitRoom: () => expect.fail('The test brings its own rooms'),
  callAudioSession: { start: vi.fn(async () => {}), stop: vi.fn(async () => {}) },
}));

const STARTED = { success: true, data: { callId: 'c', sessionId: 's', rtc: { url: 'ws://r', token: 'k' } } };
const LOST = new Error('RPC call timed out: live-call-start');

/** What the machine answers; an error fails the call. A later answer can be given by hand. */
let starts: unknown[];
let endedReason: string | undefined;
const requests = (method: string) =>
  vi
    .mocked(rpcCall)
    .mock.calls.filter(([name]) => name === `m:${method}`)
    .map(([, params]) => params);

const deferred = () => {
  let resolve = () => {};
  let reject = (_error: Error) => {};
  const promise = new Promise<void>((...settle) => {
    [resolve, reject] = settle;
  });
  return { promise, resolve, reject };
};

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  starts = [STARTED];
  endedReason = undefined;
  vi.spyOn(apiSocket, 'ensureTransport').mockResolvedValue();
  vi.mocked(activateKeepAwakeTag).mockResolvedValue();
  vi.mocked(deactivateKeepAwakeTag).mockResolvedValue();
  vi.mocked(rpcCall).mockImplementation(async (method) => {
    if (method === 'm:live-call-hangup') return { data: { endedReason } };
    const answer = await starts.shift();
    if (answer instanceof Error) throw answer;
    return answer;
  });
});

afterEach(() => {
  vi.useRealTimers();
});

function newCall(doors: Parameters<typeof createPracticeRooms>[0] = {}) {
  const rooms = createPracticeRooms(doors);
  const call = new RtcLiveCall('m', rooms.create);
  const reports: CallReport[] = [];
  const onEnded = vi.fn();
  call.subscribe((report) => reports.push(report));
  call.onEnded = onEnded;
  const room = () => rooms.latest() ?? expect.fail('No room yet');
  return { call, room, rooms, reports, onEnded };
}

const settle = () => vi.advanceTimersByTimeAsync(0);

/** Nothing of the call may stay behind on the device. */
function expectReleased(room: ReturnType<ReturnType<typeof createPracticeRooms>['latest']>) {
  expect([room?.isOpen, room?.isMicOn]).not.toContain(true);
  expect(deactivateKeepAwakeTag).toHaveBeenCalledTimes(vi.mocked(activateKeepAwakeTag).mock.calls.length);
}

test('a call connects, reports who speaks and how loud, and ends when the contact leaves', async () => {
  const { call, room, reports, onEnded } = newCall();
  await call.dial('ada', { voice: 'beth' });
  expect(requests('live-call-start')).toEqual([
    { contactId: 'ada', transport: 'rtc', dialToken: expect.stringMatching(/^dial-\w+-\w+$/), voice: 'beth' },
  ]);
  expect([call.sessionId, room().isOpen, room().isMicOn]).toEqual(['s', true, true]);

  room().levels = { contact: 0.5, user: 0.1 };
  await vi.advanceTimersByTimeAsync(120);
  room().levels.contact = 0.02;
  await vi.advanceTimersByTimeAsync(120);
  room().levels.user = 0;
  await vi.advanceTimersByTimeAsync(1200);
  expect(reports).toEqual([
    { phase: 'idle', level: 0 },
    { phase: 'connecting', level: 0 },
    { phase: 'idle', level: 0 },
    { phase: 'speaking', level: 1 },
    { phase: 'listening', level: expect.closeTo(0.3) },
    { phase: 'idle', level: 0 },
  ]);

  endedReason = 'goodbye';
  room().events.participantDisconnected?.('somebody else');
  await settle();
  expect(onEnded).not.toHaveBeenCalled();
  room().leave();
  await Promise.all([call.hangup(), call.hangup()]);
  expect(onEnded.mock.calls).toEqual([['goodbye']]);
  expect(requests('live-call-hangup')).toEqual([{ callId: 'c' }]);
  expect(call.droppedByNetwork).toBe(false);
  expectReleased(room());
});

test('while the room reconnects, the call is connecting, whatever its last level was', async () => {
  const { call, room, reports } = newCall();
  await call.dial('ada', {});
  room().levels.contact = 0.5;
  room().events.reconnecting?.();
  await vi.advanceTimersByTimeAsync(1000);
  expect(reports.at(-1)?.phase).toBe('connecting');
  room().events.reconnected?.();
  await vi.advanceTimersByTimeAsync(120);
  expect(reports.at(-1)?.phase).toBe('speaking');
  await call.hangup();
});

test.each([
  [undefined, true],
  [9, true],
  [1, false],
  [5, false],
])('a room closed for reason %s was dropped by the network: %s', async (reason, isDropped) => {
  const { call, room, onEnded } = newCall();
  await call.dial('ada', {});
  room().drop(reason);
  await call.hangup();
  expect([call.droppedByNetwork, onEnded.mock.calls]).toEqual([isDropped, [[null]]]);
});

test('a call ends even if the machine no longer answers', async () => {
  const { call, room, onEnded } = newCall();
  await call.dial('ada', {});
  vi.mocked(rpcCall).mockReturnValue(new Promise(() => {}));
  room().drop();
  await vi.advanceTimersByTimeAsync(3000);
  expect(onEnded.mock.calls).toEqual([[null]]);
});

test('after a lost answer the same call is requested again, with growing pauses', async () => {
  starts = [LOST, new Error('Socket not connected'), STARTED];
  const { call } = newCall();
  const dialled = call.dial('ada', {});
  const attempts = () => requests('live-call-start').length;
  await vi.advanceTimersByTimeAsync(399);
  expect(attempts()).toBe(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(attempts()).toBe(2);
  await vi.advanceTimersByTimeAsync(799);
  expect(attempts()).toBe(2);
  await vi.advanceTimersByTimeAsync(1);
  await dialled;
  expect(new Set(requests('live-call-start').map((params) => params.dialToken)).size).toBe(1);
  expect(vi.mocked(apiSocket.ensureTransport).mock.calls).toEqual([
    ['live-dial', 8000],
    ['live-dial', 3000],
    ['live-dial', 3000],
  ]);
  await call.hangup();
});

test.each([
  ['every answer is lost', [LOST, LOST, LOST], t('i18nLive.daemonUnreachable'), 3, 0],
  ['the machine is offline', [new Error('Machine offline')], 'Machine offline', 1, 0],
  ['the machine refuses', [{ success: false, error: 'No such contact' }], 'No such contact', 1, 0],
  ['there is no call in the answer', [{ success: true }], t('i18nLive.callEstablishFailed'), 1, 0],
  ['there is no room', [{ success: true, data: { callId: 'c' } }], t('i18nLive.rtcMissing'), 1, 1],
])('when %s, dialling fails', async (_case, answers, text, attempts, hangups) => {
  starts = answers;
  const { call, rooms } = newCall();
  const failed = expect(call.dial('ada', {})).rejects.toThrow(text);
  await vi.runAllTimersAsync();
  await failed;
  expect([requests('live-call-start').length, requests('live-call-hangup').length]).toEqual([
    attempts,
    hangups,
  ]);
  expect(rooms.latest()).toBeNull();
});

test.each([
  [
    'the room refuses',
    { connect: async () => expect.fail('no entry') },
    t('i18nLive.rtcJoinFailed', { error: 'no entry' }),
  ],
  [
    'the room never answers',
    { connect: () => new Promise<void>(() => {}) },
    'LiveKit room.connect timed out after 15000ms',
  ],
  [
    'the microphone is taken',
    { openMic: async () => expect.fail('busy') },
    t('i18nLive.micFailed', { error: 'busy' }),
  ],
  [
    'the microphone never opens',
    { openMic: () => new Promise<void>(() => {}) },
    'LiveKit publishMic timed out after 10000ms',
  ],
])('when %s, the call is given back everywhere', async (_case, doors, text) => {
  const { call, room } = newCall(doors);
  const failed = expect(call.dial('ada', {})).rejects.toThrow(text);
  await vi.advanceTimersByTimeAsync(60_000);
  await failed;
  expect(requests('live-call-hangup')).toEqual([{ callId: 'c' }]);
  expectReleased(room());
});

test("a failed join is explained by the machine's reason, if it gives one", async () => {
  endedReason = 'HTTP 403';
  const { call } = newCall({ connect: async () => expect.fail('no entry') });
  await expect(call.dial('ada', {})).rejects.toThrow(t('i18nLive.providerRejected', { reason: 'HTTP 403' }));
});

test('a microphone that opens at the second try is used', async () => {
  const openMic = vi.fn(async () => {}).mockRejectedValueOnce(new Error('busy'));
  const { call, room } = newCall({ openMic });
  await call.dial('ada', {});
  expect([room().isMicOn, vi.mocked(callAudioSession.start).mock.calls.length]).toEqual([true, 2]);
  await call.hangup();
});

test('a call that was muted while it connected comes up muted', async () => {
  const mic = deferred();
  const { call, room } = newCall({ openMic: () => mic.promise });
  const dialled = call.dial('ada', {});
  await settle();
  call.setMicEnabled(false);
  mic.resolve();
  await dialled;
  expect(room().isMicOn).toBe(false);
  call.setMicEnabled(true);
  await settle();
  expect(room().isMicOn).toBe(true);
  await call.hangup();
});

test.each(['the machine', 'the room', 'the microphone', 'the screen lock'])(
  'hung up while waiting for %s, a call leaves nothing behind',
  async (place) => {
    const gate = deferred();
    const waitAt = (name: string) => () => (place === name ? gate.promise : Promise.resolve());
    starts = [waitAt('the machine')().then(() => STARTED)];
    vi.mocked(activateKeepAwakeTag).mockImplementation(waitAt('the screen lock'));
    const { call, rooms, onEnded } = newCall({
      connect: waitAt('the room'),
      openMic: waitAt('the microphone'),
    });
    const failed = expect(call.dial('ada', {})).rejects.toThrow(t('i18nLive.callCancelled'));
    await settle();
    const hungUp = call.hangup();
    await settle();
    gate.resolve();
    await Promise.all([failed, hungUp]);
    expect(requests('live-call-hangup')).toEqual([{ callId: 'c' }]);
    expect(onEnded).toHaveBeenCalledOnce();
    expectReleased(rooms.latest());
  },
);

test('a call that ends late leaves the audio session to the next one', async () => {
  const mic = deferred();
  const first = newCall({ openMic: () => mic.promise });
  const cancelled = expect(first.call.dial('ada', {})).rejects.toThrow(t('i18nLive.callCancelled'));
  await settle();
  const hungUp = first.call.hangup();
  starts = [STARTED];
  const second = newCall();
  await second.call.dial('ada', {});
  mic.resolve();
  await Promise.all([cancelled, hungUp]);
  expect(callAudioSession.stop).not.toHaveBeenCalled();
  await second.call.hangup();
  expect(callAudioSession.stop).toHaveBeenCalledOnce();
});
