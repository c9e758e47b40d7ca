// This library must be imported first: it adds the polyfills for the client, which './liveKitRoom' loads.
import {
  AndroidAudioTypePresets,
  type AppleAudioConfiguration,
  AudioSession,
  registerGlobals,
  setupIOSAudioManagement,
} from '@livekit/react-native';
import { Platform } from 'react-native';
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

export const callAudioSession: CallAudioSession = {
  configure: (preferredOutputs) =>
    AudioSession.configureAudio({
      android: {
        preferredOutputList: [...preferredOutputs],
        audioTypeOptions: AndroidAudioTypePresets.communication,
      },
      ios: { defaultOutput: 'earpiece' },
    }),
  start: () => AudioSession.startAudioSession(),
  stop: () => AudioSession.stopAudioSession(),
  // iOS lists no outputs by name: it can only be made to use the speaker.
  outputs: async () => (Platform.OS === 'ios' ? ['earpiece', 'speaker'] : AudioSession.getAudioOutputs()),
  select: (output) => AudioSession.selectAudioOutput(Platform.OS === 'ios' ? iosOutputFor(output) : output),
};

const iosOutputFor = (output: CallAudioOutput) => (output === 'speaker' ? 'force_speaker' : 'default');
