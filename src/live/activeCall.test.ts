/*
 * Takes the app's one call through dialling, toggling, hanging up, failing and redialling, with
 * practice rooms in LiveKit's place and a mocked `rpcCall` that answers for the machine. The
 * module under test keeps its call and its room factory between tests, so the setup before each
 * test puts back the shared rooms and answers, and the `hangup` after it empties the call. Without
 * that, the next `dial` would be refused.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { createPracticeRooms } from '@/components/dev/practiceRoom';
import { Modal } from '@/modal/modalManager';
import { callAudioSession } from '@/platform/liveKit';
import { endCallMicHold, releaseDictationForCall } from '@/realtime/RealtimeSession';
import { rpcCall } from '@/rpc/client';
import { apiSocket } from '@/sync/apiSocket';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import {
  dial,
  getActiveCall,
  hangup,
  isInCall,
  replaceCallRooms,
  setMinimized,
  subscribeActiveCall,
  toggleMic,
  toggleRoute,
} from './activeCall';

vi.mock('@/rpc/client');
vi.mock('@/platform/keepAwake', () => ({
  activateKeepAwakeTag: async () => {},
  deactivateKeepAwakeTag: async () => {},
}));
vi.mock('@/realtime/RealtimeSession', () => ({ releaseDictationForCall: vi.fn(), endCallMicHold: vi.fn() }));
vi.mock('@/platform/liveKit', () => ({
  installLiveKitGlobals: () => {},
  createLiveKitRoom: () => expect.fail('The test brings its own rooms'),
  callAudioSession: {
    configure: vi.fn(async () => {}),
    start: async () => {},
    stop: async () => {},
    outputs: async () => ['earpiece', 'speaker'],
    select: vi.fn(async () => {}),
  },
}));

const ada = { id: 'ada', name: 'Ada' };
/**
 * `clearAllMocks` forgets the calls of this spy but keeps its empty implementation, so no test
 * opens a real alert.
 */
const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});
const rooms = createPracticeRooms();
let endedReason: string | undefined;
/** Settles the hang-up requests of the machine, which a slow line delays. */
let answerHangup: Promise<void>;

/**
 * The promise stays pending until the test calls `open`, which holds a step just where the test
 * wants it. The executor runs at once, so `open` is already the resolver when it is returned.
 */
const gate = () => {
  let open = () => {};
  const promise = new Promise<void>((resolve) => {
    open = resolve;
  });
  return { promise, open };
};

/**
 * The method carries the machine's id in front, as in 'm:live-call-start', so only its end is
 * compared.
 */
const starts = () => vi.mocked(rpcCall).mock.calls.filter(([method]) => method.endsWith('live-call-start'));
const ended = () => vi.waitFor(() => expect(isInCall()).toBe(false));

beforeEach(() => {
  vi.clearAllMocks();
  endedReason = undefined;
  answerHangup = Promise.resolve();
  replaceCallRooms(rooms.create);
  vi.mocked(releaseDictationForCall).mockResolvedValue(false);
  vi.spyOn(apiSocket, 'ensureTransport').mockResolvedValue();
  vi.mocked(rpcCall).mockImplementation(async (method) => {
    // Any other method is answered as a hang-up. `endedReason` is read only after `answerHangup`
    // settles, so a test may set it once the call is up.
    if (method.endsWith('live-call-start')) {
      return { success: true, data: { callId: 'c', sessionId: 's', rtc: { url: 'ws://r', token: 'k' } } };
    }
    await answerHangup;
    return { data: { endedReason } };
  });
});

afterEach(hangup);

test('a call takes the microphone from dictation and its voice from the settings', async () => {
  const { settings } = storage.getState();
  storage.setState({ settings: { ...settings, voiceTimbre: 'beth_v3.1', voiceDelegateProfileId: ' fast ' } });
  const states: unknown[] = [];
  const unsubscribe = subscribeActiveCall(() => states.push(getActiveCall()?.phase));
  // `dial` spreads `extra` last, so 'better' wins over the profile from the settings.
  await dial(ada, { machineId: 'm', extra: { wobbaId: 'ada', deepProfileId: 'better' } });
  unsubscribe();

  expect(starts()).toEqual([
    [
      'm:live-call-start',
      {
        contactId: 'ada',
        transport: 'rtc',
        dialToken: expect.any(String),
        voice: 'beth_v3.1',
        deepProfileId: 'better',
        wobbaId: 'ada',
      },
      { machineId: 'm' },
    ],
  ]);
  expect(releaseDictationForCall).toHaveBeenCalledOnce();
  expect(endCallMicHold).not.toHaveBeenCalled();
  // `dial` sets the call before anything is emitted, so even the first notification finds one.
  expect(states[0]).toBe('idle');
  expect(getActiveCall()).toEqual({
    contact: ada,
    phase: 'idle',
    level: 0,
    micOn: true,
    route: 'earpiece',
    minimized: false,
    startedAt: expect.any(Number),
    sessionId: 's',
  });
  // The storage is shared by the tests, so the earlier settings go back.
  storage.setState({ settings });

  await hangup();
  expect(endCallMicHold).toHaveBeenCalledOnce();
  expect(alert).not.toHaveBeenCalled();
});

test('there is one call at a time, also when two are dialled at once', async () => {
  // Both pass the first check, because neither sets the call before the engine has loaded. The
  // check after loading lets the first through, which sets its call without a further await, so
  // the second finds it and is refused before it reaches the machine.
  const [first, second] = await Promise.allSettled([
    dial(ada, { machineId: 'm' }),
    dial(ada, { machineId: 'm' }),
  ]);
  expect([first.status, second]).toEqual([
    'fulfilled',
    { status: 'rejected', reason: new Error(t('i18nLive.alreadyCalling')) },
  ]);
  expect([isInCall(), starts().length]).toEqual([true, 1]);
});

test('the microphone, the output and the bubble follow the user', async () => {
  await dial(ada, { machineId: 'm' });
  const listener = vi.fn();
  const unsubscribe = subscribeActiveCall(listener);
  setMinimized(true);
  // The repeat changes nothing, so it must not notify the listeners again.
  setMinimized(true);
  expect(listener).toHaveBeenCalledOnce();
  unsubscribe();
  toggleMic();
  toggleRoute();
  expect(getActiveCall()).toMatchObject({ micOn: false, route: 'speaker', minimized: true });
  expect(rooms.latest()?.isMicOn).toBe(false);
  // The state changes at once, but the device is asked for its outputs first, so the selection
  // comes later.
  await vi.waitFor(() => expect(callAudioSession.select).toHaveBeenCalledWith('speaker'));
  toggleMic();
  await vi.waitFor(() => expect(rooms.latest()?.isMicOn).toBe(true));
});

test('hung up while it connects, a call is gone at once, and its dialling fails', async () => {
  const door = gate();
  replaceCallRooms(createPracticeRooms({ connect: () => door.promise }).create);
  const dialled = dial(ada, { machineId: 'm' });
  // Attached before the hang-up, so that the rejection already has a handler when it comes.
  const failed = expect(dialled).rejects.toThrow(t('i18nLive.callCancelled'));
  await vi.waitFor(() => expect(getActiveCall()?.phase).toBe('connecting'));
  const hungUp = hangup();
  // Checked without awaiting `hungUp`: the call is cleared before the engine's own hang-up is
  // awaited.
  expect(isInCall()).toBe(false);
  door.open();
  await Promise.all([failed, hungUp]);
  // `leave` ends the hold whenever no call is active, and may run more than once for a cancelled
  // call, so the count is only required to be above zero.
  expect([alert.mock.calls, vi.mocked(endCallMicHold).mock.calls.length > 0]).toEqual([[], true]);
});

test('a call that fails leaves no call and no hold', async () => {
  replaceCallRooms(createPracticeRooms({ connect: async () => expect.fail('no entry') }).create);
  await expect(dial(ada, { machineId: 'm' })).rejects.toThrow('no entry');
  // `dial` hands its error to the caller and shows nothing itself. An alert follows only for a
  // call that had come up, with `startedAt` set.
  expect([isInCall(), alert.mock.calls]).toEqual([false, []]);
  expect(endCallMicHold).toHaveBeenCalled();
});

test('the user sees why the other side ended the call', async () => {
  await dial(ada, { machineId: 'm' });
  endedReason = 'out of credit';
  rooms.latest()?.leave();
  await ended();
  // A reason given by the other side takes precedence over a dropped network, and its alert has no
  // buttons to redial.
  expect(alert.mock.calls).toEqual([
    [t('i18nLive.callEnded'), t('i18nLive.providerReason', { reason: 'out of credit' })],
  ]);
});

test('a call that the network dropped can be dialled again', async () => {
  await dial(ada, { machineId: 'm', extra: { reportId: 'r' } });
  rooms.latest()?.drop();
  await ended();
  const [title, text, buttons] = alert.mock.calls[0] ?? [];
  expect([title, text]).toEqual([t('i18nLive.callEnded'), t('i18nLive.callDroppedNetwork')]);
  // The button at index 0 cancels, the one at index 1 redials.
  buttons?.[1]?.onPress?.();
  await vi.waitFor(() => expect(getActiveCall()?.startedAt).toBeTruthy());
  // The redial passes on only the machine's id, so the parameters in `extra` belong to the first
  // call alone.
  expect(starts()[1]?.[1]).not.toHaveProperty('reportId');
});

test('a call that ends late keeps the microphone for the next one', async () => {
  await dial(ada, { machineId: 'm' });
  const slow = gate();
  answerHangup = slow.promise;
  const hungUp = hangup();
  // The first call was cleared at once, so this dial is accepted while the machine's answer to the
  // hang-up is still held back.
  await dial(ada, { machineId: 'm' });
  slow.open();
  await hungUp;
  // When the old call finishes, the new one is active, so the hold stays for it.
  expect(endCallMicHold).not.toHaveBeenCalled();
  expect(isInCall()).toBe(true);
  await hangup();
  expect(endCallMicHold).toHaveBeenCalledOnce();
});
