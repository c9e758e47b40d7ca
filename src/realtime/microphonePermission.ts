import { PRODUCT_NAME } from '@/config/branding';
import { Modal } from '@/modal/modalManager';
import {
  openMicrophoneSettings,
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
  Modal.alert(
    t('i18nOther.microphoneRefused'),
    t(canAskAgain ? 'i18nOther.microphoneAskAgain' : 'i18nOther.microphoneInSettings', {
      product: PRODUCT_NAME,
    }),
    openMicrophoneSettings
      ? [
          { text: t('common.cancel'), style: 'cancel' },
          { text: t('i18nOther.openDeviceSettings'), onPress: openMicrophoneSettings },
        ]
      : undefined,
  );
}
