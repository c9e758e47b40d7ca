import { PRODUCT_NAME } from '@/config/branding';
import { showRefusedAccess } from '@/modal/refusedAccess';
import {
  type RecordingPermission,
  recordingAudioSession,
  requestRecordingPermission,
} from '@/platform/audioCapture';
import { t } from '@/text';
import { pause } from '@/utils/pause';

const SECOND_TRY_AFTER_MS = 120;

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
  const explanation = canAskAgain ? 'i18nOther.microphoneAskAgain' : 'i18nOther.microphoneInSettings';
  showRefusedAccess(t('i18nOther.microphoneRefused'), t(explanation, { product: PRODUCT_NAME }));
}
