import { PRODUCT_NAME } from '@/config/branding';
import { showRefusedAccess } from '@/modal/refusedAccess';
import {
  type RecordingPermission,
  recordingAudioSession,
  requestRecordingPermission,
} from '@/platform/audioCapture';
import { pause } from '@/utils/pause';

const SECOND_TRY_AFTER_MS = 120;

/** The texts of this notice are the same in every language. */
const REFUSED = {
  title: 'Microphone Access Required',
  reason: `${PRODUCT_NAME} needs access to your microphone for voice chat.`,
  askAgain: 'Please grant permission when prompted.',
  inSettings: 'Please enable microphone access in your device settings.',
  buttons: { cancel: 'Cancel', openSettings: 'Open Settings' },
};

/** Never rejects. If the user allows it, the device is also set up for recording. */
export async function requestMicrophonePermission(): Promise<RecordingPermission> {
  const permission = await requestRecordingPermission().catch(() => ({ granted: false }));
  if (!permission.granted) return permission;
  await recordingAudioSession.configure().catch(async () => {
    await pause(SECOND_TRY_AFTER_MS);
    // Not fatal: opening the microphone configures the session again.
    await recordingAudioSession.configure().catch(() => {});
  });
  return permission;
}

export function showMicrophonePermissionDeniedAlert(canAskAgain = false): void {
  const { title, reason, askAgain, inSettings, buttons } = REFUSED;
  showRefusedAccess(title, `${reason} ${canAskAgain ? askAgain : inSettings}`, buttons);
}
