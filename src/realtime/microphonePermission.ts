import { PRODUCT_NAME } from '@/config/branding';
import { Modal } from '@/modal/modalManager';
import {
  openMicrophoneSettings,
  type RecordingPermission,
  recordingAudioSession,
  requestRecordingPermission,
} from '@/platform/audioCapture';
import { pause } from '@/utils/pause';

const SECOND_TRY_AFTER_MS = 120;

/** Never fails. Once the user has allowed it, the device is also set up for recording. */
export async function requestMicrophonePermission(): Promise<RecordingPermission> {
  const permission = await requestRecordingPermission().catch(() => ({ granted: false }));
  if (!permission.granted) return permission;
  await recordingAudioSession.configure().catch(async () => {
    await pause(SECOND_TRY_AFTER_MS);
    // Opening the microphone sets the same once more.
    await recordingAudioSession.configure().catch(() => {});
  });
  return permission;
}

/** In English whatever the app's language, like the system's own question. */
export function showMicrophonePermissionDeniedAlert(canAskAgain = false): void {
  const way = canAskAgain
    ? 'Please grant permission when prompted.'
    : 'Please enable microphone access in your device settings.';
  Modal.alert(
    'Microphone Access Required',
    `${PRODUCT_NAME} needs access to your microphone for voice chat. ${way}`,
    openMicrophoneSettings
      ? [
          { text: 'Cancel', style: 'cancel' },
          { text: 'Open Settings', onPress: openMicrophoneSettings },
        ]
      : undefined,
  );
}
