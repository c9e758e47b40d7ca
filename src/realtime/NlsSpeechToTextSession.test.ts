/** The recorder session under its controller, with a microphone that the test speaks into. */
import { beforeEach, expect, test, vi } from 'vitest';
import { credentialsOf } from '@/auth/credentials.fixture';
import { TokenStorage } from '@/auth/tokenStorage';
import { Modal } from '@/modal/modalManager';
import * as audio from '@/platform/audioCapture';
import { activateKeepAwakeTag, deactivateKeepAwakeTag } from '@/platform/keepAwake';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { transcribeDictationAudio } from './dictationAsr';
import { NlsSpeechToTextSession } from './NlsSpeechToTextSession';
import {
  endCallMicHold,
  hasPendingDictationRetry,
  registerSpeechToTextSession,
  releaseDictationForCall,
  retrySpeechToText,
  startSpeechToText,
  stopSpeechToText,
} from './RealtimeSession';

// Vitest lifts these calls above the imports, so the session already loads with the mocked
// modules. `beforeEach` then gives the mocks their behaviour.
vi.mock('@/platform/audioCapture');
vi.mock('@/platform/keepAwake');
vi.mock('@/sync/api/apiVoice', () => ({ fetchNlsToken: async () => ({ allowed: false }) }));
vi.mock('./dictationAsr', () => ({ transcribeDictationAudio: vi.fn() }));

const BLOCK = 2048;
const events: string[] = [];
const onText = vi.fn();
let speak: (loudness: number) => void;
let unplug: () => void;

const microphone: typeof audio.startSampleRecorder = async ({ onSamples, onLost }) => {
  events.push('record');
  unplug = onLost;
  // The buffer is ten samples longer than the count, as a recorder may reuse a larger one. Totals
  // in exact multiples of `BLOCK` prove that the tail is ignored.
  speak = (loudness) => onSamples(new Float32Array(BLOCK + 10).fill(loudness), BLOCK);
  // One silent block arrives while the recorder is still opening. It ends the warm-up wait at
  // once, and gives each take that uses this microphone unchanged at least 2048 samples to
  // transcribe.
  speak(0);
  return { stop: async () => void events.push('stop') };
};

beforeEach(() => {
  vi.clearAllMocks();
  events.length = 0;
  // Without a stream all of a take is uploaded.
  storage.getState().applyLocalSettings({ dictationStreaming: false });
  vi.spyOn(TokenStorage, 'getCredentials').mockResolvedValue(credentialsOf('ada'));
  vi.mocked(audio.requestRecordingPermission).mockResolvedValue({ granted: true });
  vi.mocked(audio.startSampleRecorder).mockImplementation(microphone);
  vi.mocked(audio.recordingAudioSession.configure).mockResolvedValue();
  vi.mocked(audio.recordingAudioSession.activate).mockImplementation(
    async () => void events.push('activate'),
  );
  vi.mocked(audio.recordingAudioSession.release).mockImplementation(async () => void events.push('release'));
  vi.mocked(activateKeepAwakeTag).mockResolvedValue();
  vi.mocked(deactivateKeepAwakeTag).mockResolvedValue();
  // The text names the number of samples, so a test can read from the result how much sound was
  // uploaded.
  vi.mocked(transcribeDictationAudio).mockImplementation(async ({ sampleCount }) => `${sampleCount} samples`);
  // A new session has neither a running capture nor a failed take from the test before.
  registerSpeechToTextSession(new NlsSpeechToTextSession());
});

test('everything recorded before the stop is transcribed, and the device is released', async () => {
  await startSpeechToText('a', onText);
  expect(storage.getState()).toMatchObject({ realtimeStatus: 'connected', realtimeMode: 'speaking' });
  speak(0.05);
  const stopping = stopSpeechToText();
  // Spoken after the stop has begun, so it must not count. The expected 4096 samples are the
  // silent block from the opening and the one spoken before the stop.
  speak(0.05);
  await stopping;
  expect(onText.mock.calls).toEqual([[`${2 * BLOCK} samples`, true]]);
  expect(events).toEqual(['activate', 'record', 'stop', 'release']);
  expect(deactivateKeepAwakeTag).toHaveBeenCalledTimes(1);
  expect(storage.getState()).toMatchObject({ realtimeStatus: 'disconnected', realtimeVoiceLevel: 0 });

  // With no capture left, another stop must not upload the same sound again.
  await stopSpeechToText();
  expect(transcribeDictationAudio).toHaveBeenCalledTimes(1);
});

test.each([
  [0.05, 0.78],
  [0.2, 1],
])('a voice of %d moves the meter to %d', async (loudness, level) => {
  // The silent opening block is swallowed here. Otherwise it would set the meter first, and the
  // loud block, coming less than 50 ms later, would be skipped.
  vi.mocked(audio.startSampleRecorder).mockImplementation(async (options) => {
    const recorder = await microphone({ ...options, onSamples: () => {} });
    options.onSamples(new Float32Array(BLOCK).fill(loudness), BLOCK);
    return recorder;
  });
  await startSpeechToText('a', onText);
  expect(storage.getState().realtimeVoiceLevel).toBeCloseTo(level);
  await stopSpeechToText();
});

test('sound that could not be transcribed is kept for another try', async () => {
  vi.mocked(transcribeDictationAudio).mockRejectedValueOnce(new Error('offline'));
  await startSpeechToText('a', onText);
  await stopSpeechToText();
  expect([storage.getState().realtimeStatus, hasPendingDictationRetry('a')]).toEqual(['error', true]);
  await retrySpeechToText();
  expect(onText.mock.calls).toEqual([[`${BLOCK} samples`, true]]);
  expect([storage.getState().realtimeStatus, hasPendingDictationRetry('a')]).toEqual(['disconnected', false]);
  // The second try doesn't upload the slices again that the first one had transcribed.
  const [first, second] = vi.mocked(transcribeDictationAudio).mock.calls.map(([clip]) => clip.sliceTexts);
  // Without this check, two missing arrays would also count as the same one.
  expect(first).toBeDefined();
  expect(second).toBe(first);
});

test('a microphone that is unplugged ends the take, whose words arrive', async () => {
  const alert = vi.spyOn(Modal, 'alert').mockImplementation(() => {});
  await startSpeechToText('a', onText);
  unplug();
  await stopSpeechToText();
  // By now the capture has ended, so a second report of the loss must show no further alert.
  unplug();
  expect(onText.mock.calls).toEqual([[`${BLOCK} samples`, true]]);
  expect(alert.mock.calls).toEqual([[t('common.error'), t('i18nLive.microphoneLost')]]);
  expect(storage.getState().realtimeStatus).toBe('disconnected');
});

test('a microphone that is busy at first is tried again', async () => {
  vi.mocked(audio.startSampleRecorder).mockRejectedValueOnce(new Error('busy'));
  await startSpeechToText('a', onText);
  // The session is activated again before the second try. The failed try leaves no `record`,
  // because it never reaches the fake microphone.
  expect(events).toEqual(['activate', 'activate', 'record']);
  await stopSpeechToText();
});

test('a microphone that opens only after the stop is closed at once', async () => {
  let open = () => {};
  // Resolves when the session asks for the recorder, so that the stop falls between the request
  // and the opening.
  const recorderRequested = new Promise<void>((resolve) => {
    vi.mocked(audio.startSampleRecorder).mockImplementation(async (options) => {
      resolve();
      await new Promise<void>((release) => {
        open = release;
      });
      return microphone(options);
    });
  });
  const starting = startSpeechToText('a', onText);
  await recorderRequested;
  await stopSpeechToText();
  // Awaited only after `open()`, because the session's release of the audio waits for the recorder
  // that is still opening.
  const released = releaseDictationForCall();
  open();
  await Promise.all([starting, released]);
  endCallMicHold();
  // The late recorder does start, but is stopped before the audio session is released. Its opening
  // block belongs to a capture that has ended, so nothing is transcribed.
  expect(events).toEqual(['activate', 'record', 'stop', 'release']);
  expect(storage.getState()).toMatchObject({ realtimeStatus: 'disconnected', realtimeSessionId: null });
  expect(transcribeDictationAudio).not.toHaveBeenCalled();
});
