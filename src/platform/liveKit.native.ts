// This library must be imported first: it adds the polyfills for the client, which './liveKitRoom' loads.
import {
  AndroidAudioTypePresets,
  type AppleAudioConfiguration,
  AudioSession,
  registerGlobals,
  setupIOSAudioManagement,
} from '@livekit/react-native';
import { PermissionsAndroid, Platform } from 'react-native';
import { recordingAudioSession, requestRecordingPermission } from './audioCapture';
import type { CallAudioOutput, CallAudioSession } from './liveKit';
import { type CreateLiveKitRoom, createRoom } from './liveKitRoom';

export type * from './liveKitRoom';
export type { CallAudioOutput, CallAudioSession };

/** Like a phone call: through the earpiece, with echo cancellation. */
const IOS_CALL_AUDIO: AppleAudioConfiguration = {
  audioCategory: 'playAndRecord',
  audioCategoryOptions: ['allowBluetooth', 'allowBluetoothA2DP', 'allowAirPlay'],
  audioMode: 'voiceChat',
};

let isInstalled = false;

export function installLiveKitGlobals(): void {
  if (isInstalled) return;
  registerGlobals({ autoConfigureAudioSession: false });
  setupIOSAudioManagement(false, { recording: IOS_CALL_AUDIO, playout: IOS_CALL_AUDIO });
  isInstalled = true;
}

export const createLiveKitRoom: CreateLiveKitRoom = (events) => createRoom(events, () => () => {});

const CALL = {};
let isStarted = false;

export const callAudioSession: CallAudioSession = {
  configure: async (preferredOutputs) => {
    await AudioSession.configureAudio({
      android: {
        preferredOutputList: [...preferredOutputs],
        audioTypeOptions: AndroidAudioTypePresets.communication,
      },
      ios: { defaultOutput: 'earpiece' },
    });
    // LiveKit asks for the microphone only in the room, where the contact would be waiting.
    await requestRecordingPermission();
    if (await hasBluetoothOutput()) {
      await PermissionsAndroid.request(PermissionsAndroid.PERMISSIONS.BLUETOOTH_CONNECT);
    }
  },
  start: async () => {
    await recordingAudioSession.hold(CALL);
    // iOS counts the starts and waits for as many stops. On Android, another start changes nothing, and a stop just
    // before it would take effect after it.
    if (isStarted && Platform.OS === 'ios') await AudioSession.stopAudioSession().catch(() => {});
    isStarted = false;
    await AudioSession.startAudioSession();
    isStarted = true;
  },
  stop: async () => {
    if (isStarted) await AudioSession.stopAudioSession().catch(() => {});
    isStarted = false;
    await recordingAudioSession.release(CALL);
  },
  // iOS lists no outputs by name: it can only be made to use the speaker.
  outputs: async () => (Platform.OS === 'ios' ? ['earpiece', 'speaker'] : AudioSession.getAudioOutputs()),
  select: (output) => AudioSession.selectAudioOutput(Platform.OS === 'ios' ? iosOutputFor(output) : output),
};

/** From Android 12 on, a call may only use such a device with the user's permission. Nobody without one is asked. */
async function hasBluetoothOutput(): Promise<boolean> {
  if (Platform.OS !== 'android' || Platform.Version < 31) return false;
  const { AudioManager } = await import('react-native-audio-api');
  const { availableOutputs } = await AudioManager.getDevicesInfo();
  return availableOutputs.some(({ category }) => category.startsWith('Bluetooth'));
}

const iosOutputFor = (output: CallAudioOutput) => (output === 'speaker' ? 'force_speaker' : 'default');
