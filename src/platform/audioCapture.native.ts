/*
 * Records the phone's microphone through react-native-audio-api and delivers one channel at the
 * requested rate, resampling where the device uses another. Android's own API handles permissions
 * there, the library's `AudioManager` elsewhere. The audio session is separate from the recorder:
 * starting or stopping a recorder neither activates nor releases it. Features share the session
 * through a set of users, and it ends when a release leaves that set empty.
 */
import { PermissionsAndroid, Platform } from 'react-native';
import { createResampler } from '@/utils/resampler';
import { watchAppState } from './appState';
import type {
  RecordingAudioSession,
  RecordingPermission,
  SampleRecorder,
  SampleRecorderOptions,
} from './audioCapture';

export type { RecordingAudioSession, RecordingPermission, SampleRecorder, SampleRecorderOptions };

/** Loaded on first use, because the library starts its native part as it loads. */
const loadAudio = () => import('react-native-audio-api');

export const canRecordAudio = (): boolean => true;

export async function requestRecordingPermission(): Promise<RecordingPermission> {
  if (Platform.OS === 'android') {
    const { RECORD_AUDIO } = PermissionsAndroid.PERMISSIONS;
    const answer = await PermissionsAndroid.request(RECORD_AUDIO);
    // A plain refusal gives `granted: false, canAskAgain: true`; with 'never_ask_again' both are
    // false.
    return { granted: answer === 'granted', canAskAgain: answer !== 'never_ask_again' };
  }
  const { AudioManager } = await loadAudio();
  const status = await AudioManager.requestRecordingPermissions();
  // iOS shows its question once, so after a refusal asking again would have no effect.
  return { granted: status === 'Granted', canAskAgain: status === 'Undetermined' };
}

export async function isRecordingAllowed(): Promise<boolean> {
  if (Platform.OS === 'android') return PermissionsAndroid.check(PermissionsAndroid.PERMISSIONS.RECORD_AUDIO);
  const { AudioManager } = await loadAudio();
  return (await AudioManager.checkRecordingPermissions()) === 'Granted';
}

/**
 * Users are compared by identity: one that holds the session twice counts once, and a single
 * release removes it.
 */
const sessionUsers = new Set<object>();
/** Never rejects. A start waits for it, because an end that comes late would end the session again. */
let sessionEnd: Promise<void> = Promise.resolve();

const setSessionActive = async (isActive: boolean) =>
  (await loadAudio()).AudioManager.setAudioSessionActivity(isActive);

export const recordingAudioSession: RecordingAudioSession = {
  configure: async () => {
    const { AudioManager } = await loadAudio();
    AudioManager.setAudioSessionOptions({
      iosCategory: 'playAndRecord',
      iosMode: 'voiceChat',
      iosOptions: ['defaultToSpeaker', 'allowBluetoothHFP', 'mixWithOthers'],
    });
  },
  activate: async (user) => {
    await recordingAudioSession.hold(user);
    await setSessionActive(true);
  },
  hold: async (user) => {
    // Entered before the wait, so that another user's release in the meantime finds the set
    // occupied and leaves the session running.
    sessionUsers.add(user);
    await sessionEnd;
  },
  release: async (user) => {
    sessionUsers.delete(user);
    if (sessionUsers.size > 0) return;
    const end = setSessionActive(false);
    // Later starts wait for this copy, which swallows a failure, while the releasing caller still
    // receives it from `end`.
    sessionEnd = end.catch(() => {});
    await end;
  },
};

export async function startSampleRecorder({
  sampleRate,
  blockSamples,
  onSamples,
  onLost,
}: SampleRecorderOptions): Promise<SampleRecorder> {
  const { AudioRecorder } = await loadAudio();
  const recorder = new AudioRecorder();
  // Created at the first block that has a different rate, then reused for the rest of the
  // recording.
  let resample: ReturnType<typeof createResampler> | null = null;
  const stopWatching = await watchSilencing(onLost);
  // Watching and callbacks end before the recorder does, so that a deliberate stop isn't reported
  // as a loss.
  const stop = async () => {
    stopWatching();
    recorder.clearOnAudioReady();
    recorder.clearOnError();
    succeeded(await recorder.stop());
  };
  recorder.onError(onLost);
  const options = { sampleRate, bufferLength: blockSamples, channelCount: 1 };
  const listening = recorder.onAudioReady(options, ({ buffer, numFrames }) => {
    const samples = buffer.getChannelData(0);
    if (buffer.sampleRate === sampleRate) return onSamples(samples, numFrames);
    // The device may record at another rate than requested.
    resample ??= createResampler(buffer.sampleRate, sampleRate);
    // The channel may be longer than the block, so what lies beyond `numFrames` must not enter the
    // resampler.
    const resampled = resample(samples.subarray(0, numFrames));
    onSamples(resampled, resampled.length);
  });
  try {
    // Checked inside the `try`, so that a refused callback also removes the watcher and stops the
    // recorder.
    succeeded(listening);
    succeeded(await recorder.start());
  } catch (error) {
    // A failure of the cleanup is dropped in favour of the error that caused it.
    await stop().catch(() => {});
    throw error;
  }
  return { stop };
}

/** The recorder reports no error when the system silences it, and would go on recording nothing. */
async function watchSilencing(onSilenced: () => void): Promise<() => void> {
  // Android silences an app in the background, so leaving the app counts as the loss.
  if (Platform.OS === 'android') return watchAppState((isActive) => !isActive && onSilenced());
  const { AudioManager } = await loadAudio();
  AudioManager.observeAudioInterruptions(true);
  const interruptions = AudioManager.addSystemEventListener('interruption', ({ type }) => {
    if (type === 'began') onSilenced();
  });
  return () => {
    interruptions.remove();
    AudioManager.observeAudioInterruptions(false);
  };
}

/**
 * The library returns these failures as values. Turning them into exceptions lets the start clean
 * up in one `catch`.
 */
function succeeded(result: { status: 'success' } | { status: 'error'; message: string }): void {
  if (result.status === 'error') throw new Error(result.message);
}
