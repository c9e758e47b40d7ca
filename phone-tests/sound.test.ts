/** The phone's one audio session, its microphone and its outputs, which dictation, the ringtone and calls share. */
import { afterEach, expect, jest, test } from '@jest/globals';
import { AppRegistry, AppState, Platform } from 'react-native';

const mockIsIos = Platform.OS === 'ios';
/** What the system reports to the app. */
const mockSystemEvents = new Map<string, (event: object) => void>();
const mockPhone = {
  isSessionActive: false,
  /** iOS counts the starts of a call's session; Android knows only whether there is one. */
  callSessions: 0,
  output: '',
  notification: null as object | null,
};

jest.mock('react-native-audio-api', () => ({
  AudioManager: {
    setAudioSessionOptions: () => {},
    setAudioSessionActivity: async (isActive: boolean) => {
      mockPhone.isSessionActive = isActive;
    },
    observeAudioInterruptions: () => {},
    addSystemEventListener: (name: string, listener: (event: object) => void) => {
      mockSystemEvents.set(name, listener);
      return { remove: () => mockSystemEvents.delete(name) };
    },
  },
  AudioContext: class {
    decodeAudioData = async () => ({});
    createBufferSource = () => ({ connect: () => {}, start: () => {} });
    close = async () => {};
  },
  AudioRecorder: class {
    onAudioReady = () => ({ status: 'success' });
    clearOnAudioReady = () => {};
    onError = () => {};
    clearOnError = () => {};
    start = async () => ({ status: 'success' });
    stop = async () => ({ status: 'success' });
  },
  RecordingNotificationManager: {
    show: async (notification: object) => {
      mockPhone.notification = notification;
    },
    hide: async () => {
      mockPhone.notification = null;
    },
    addEventListener: (name: string, listener: () => void) => mockSystemEvents.set(name, listener),
  },
}));
jest.mock('@livekit/react-native', () => ({
  registerGlobals: () => {},
  setupIOSAudioManagement: () => {},
  AudioSession: {
    startAudioSession: async () => {
      mockPhone.callSessions = mockIsIos ? mockPhone.callSessions + 1 : 1;
    },
    stopAudioSession: async () => void mockPhone.callSessions--,
    getAudioOutputs: async () => ['headset', 'speaker'],
    selectAudioOutput: async (output: string) => {
      mockPhone.output = output;
    },
  },
}));
jest.spyOn(AppState, 'addEventListener').mockImplementation((name, listener) => {
  mockSystemEvents.set(name, listener as never);
  return { remove: () => mockSystemEvents.delete(name) } as never;
});

const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

afterEach(() => mockSystemEvents.clear());

test('dictation ends when the system silences the microphone', async () => {
  const { startSampleRecorder } = require('@/platform/audioCapture');
  const onLost = jest.fn();
  const recorder = await startSampleRecorder({
    sampleRate: 16_000,
    blockSamples: 2048,
    onSamples: () => {},
    onLost,
  });
  // A phone call, or Siri. Android silences every app that the user leaves.
  if (mockIsIos) mockSystemEvents.get('interruption')?.({ type: 'began', shouldResume: false });
  else mockSystemEvents.get('change')?.('background' as never);
  expect(onLost).toHaveBeenCalledTimes(1);
  await recorder.stop();
  expect(mockSystemEvents.size).toBe(0);
});

test('the audio session ends with its last user', async () => {
  const { recordingAudioSession } = require('@/platform/audioCapture');
  const { callAudioSession } = require('@/platform/liveKit');
  const { playRingtone } = require('@/platform/ringtone');
  const dictation = {};
  await recordingAudioSession.activate(dictation);
  const stopRinging = playRingtone();
  await settle();
  await recordingAudioSession.release(dictation);
  expect(mockPhone.isSessionActive).toBe(true);
  await callAudioSession.start();
  stopRinging();
  await settle();
  expect(mockPhone.isSessionActive).toBe(true);
  await callAudioSession.stop();
  expect(mockPhone.isSessionActive).toBe(false);
});

test('a call that had to open the microphone twice gives the audio session back', async () => {
  const { prepareRtc, releaseRtc } = require('@/live/callAudio');
  const call = {};
  await prepareRtc(call);
  await prepareRtc(call);
  expect(mockPhone.callSessions).toBe(1);
  await releaseRtc(call);
  expect(mockPhone.callSessions).toBe(0);
});

test('with a wired headset, the speaker can be switched off again', async () => {
  const { applyRoute } = require('@/live/callAudio');
  await applyRoute('speaker');
  expect(mockPhone.output).toBe(mockIsIos ? 'force_speaker' : 'speaker');
  await applyRoute('earpiece');
  expect(mockPhone.output).toBe(mockIsIos ? 'default' : 'headset');
});

test('on Android, a service keeps a call going, and its notification can only hang up', async () => {
  const { loadNotifyKit } = require('@/platform/callNotificationKit');
  const kit = loadNotifyKit();
  if (mockIsIos) return expect(kit).toBeNull();
  const registerTask = jest.spyOn(AppRegistry, 'registerHeadlessTask');
  kit.registerForegroundService(() => new Promise(() => {}));
  const onPress = jest.fn();
  kit.onPress(onPress);
  const ongoing = { title: 'Ada', body: '', buttons: [{ title: 'Hang up', pressId: 'hangup' }] };
  // Android ends an app that starts the service without the permission for the microphone.
  await kit.display({ ...ongoing, keepsMicrophone: false });
  expect(mockPhone.notification).toBeNull();
  await kit.display({ ...ongoing, keepsMicrophone: true, countsFrom: 1 });
  expect(mockPhone.notification).toMatchObject({
    title: 'Ada',
    stopActionTitle: 'Hang up',
    usesChronometer: true,
  });
  const running = registerTask.mock.calls[0]?.[1]()({});
  mockSystemEvents.get('recordingNotificationStop')?.({});
  expect(onPress).toHaveBeenCalledWith({ id: 'hangup', data: {} });
  await kit.stopForegroundService();
  expect(mockPhone.notification).toBeNull();
  // A task that went on would drain the battery.
  await running;
});
