import { openAppSettings } from '@/platform/appSettings';
import { t } from '@/text';
import { Modal } from './modalManager';

/** Says which permission is missing, and leads to the settings: phones don't ask again for what was refused for good. */
export function showRefusedAccess(
  title: string,
  explanation: string,
  buttons = { cancel: t('common.cancel'), openSettings: t('i18nOther.openDeviceSettings') },
): void {
  Modal.alert(
    title,
    explanation,
    openAppSettings
      ? [
          { text: buttons.cancel, style: 'cancel' },
          { text: buttons.openSettings, onPress: openAppSettings },
        ]
      : undefined,
  );
}
