import { Linking, PermissionsAndroid, Platform } from 'react-native';
import { createResampler } from '@/utils/resampler';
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
    return { granted: answer === 'granted', canAskAgain: answer !== 'never_ask_again' };
  }
  const { AudioManager } = await loadAudio();
  const status = await AudioManager.requestRecordingPermissions();
  return { granted: status === 'Granted', canAskAgain: status === 'Undetermined' };
}

export async function isRecordingAllowed(): Promise<boolean> {
  if (Platform.OS === 'android') return PermissionsAndroid.check(PermissionsAndroid.PERMISSIONS.RECORD_AUDIO);
  const { AudioManager } = await loadAudio();
  return (await AudioManager.checkRecordingPermissions()) === 'Granted';
}

export const openMicrophoneSettings: (() => void) | null = () => void Linking.openSettings();

export const recordingAudioSession: RecordingAudioSession = {
  configure: async () => {
    const { AudioManager } = await loadAudio();
    AudioManager.setAudioSessionOptions({
      iosCategory: 'playAndRecord',
      iosMode: 'voiceChat',
      iosOptions: ['defaultToSpeaker', 'allowBluetoothHFP', 'mixWithOthers'],
    });
  },
  activate: async () => (await loadAudio()).AudioManager.setAudioSessionActivity(true),
  deactivate: async () => (await loadAudio()).AudioManager.setAudioSessionActivity(false),
};

export async function startSampleRecorder({
  sampleRate,
  blockSamples,
  onSamples,
  onLost,
}: SampleRecorderOptions): Promise<SampleRecorder> {
  const { AudioRecorder } = await loadAudio();
  const recorder = new AudioRecorder();
  let resample: ReturnType<typeof createResampler> | null = null;
  const stop = async () => {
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
    const resampled = resample(samples.subarray(0, numFrames));
    onSamples(resampled, resampled.length);
  });
  try {
    succeeded(listening);
    succeeded(await recorder.start());
  } catch (error) {
    await stop().catch(() => {});
    throw error;
  }
  return { stop };
}

function succeeded(result: { status: 'success' } | { status: 'error'; message: string }): void {
  if (result.status === 'error') throw new Error(result.message);
}
