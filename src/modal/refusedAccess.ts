import { openAppSettings } from '@/platform/appSettings';
import { t } from '@/text';
import { Modal } from './modalManager';

/** Says which permission is missing, and leads to the settings: phones don't ask again for what was refused for good. */
export function showRefusedAccess(title: string, explanation: string): void {
  Modal.alert(
    title,
    explanation,
    openAppSettings
      ? [
          { text: t('common.cancel'), style: 'cancel' },
          { text: t('i18nOther.openDeviceSettings'), onPress: openAppSettings },
        ]
      : undefined,
  );
}
