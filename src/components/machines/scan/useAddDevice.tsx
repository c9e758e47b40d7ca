/** Connects another computer to the account by the link or code that it shows. */
import type { ReactNode } from 'react';
import { withAccount } from '@/components/signIn/accountInWords';
import { useConnectTerminal } from '@/components/signIn/useConnectTerminal';
import { PRODUCT_NAME } from '@/config/branding';
import { Modal } from '@/modal';
import { canScanCodes } from '@/platform/codeCamera';
import { t } from '@/text';
import { useScanToAddDevice } from './useScanToAddDevice';

/** This example is the same in every language. */
const LINK_EXAMPLE = 'pellu://terminal?…';

/** The screen must render `scanner`. */
export function useAddDevice(): { open: () => void; scanner: ReactNode } {
  const scan = useScanToAddDevice();
  const { processAuthUrl } = useConnectTerminal();

  const paste = async () => {
    const link = await Modal.prompt(
      t('i18nSession.connectComputer'),
      withAccount(t('i18nSession.connectComputerSteps', { product: PRODUCT_NAME })),
      { placeholder: LINK_EXAMPLE, confirmText: t('settings.addDevice') },
    );
    if (link?.trim() && (await processAuthUrl(link.trim()))) {
      Modal.alert(t('deviceApproval.approvedTitle'), t('deviceApproval.approvedMessage'));
    }
  };

  const choose = () =>
    Modal.alert(t('settings.addDeviceTitle'), t('settings.addDeviceChoose'), [
      { text: t('settings.addDeviceScanQR'), onPress: scan.open },
      { text: t('settings.addDevicePasteLink'), onPress: () => void paste() },
      { text: t('common.cancel'), style: 'cancel' },
    ]);

  const open = () => {
    if (canScanCodes()) choose();
    else void paste();
  };

  return { open, scanner: scan.scanner };
}
