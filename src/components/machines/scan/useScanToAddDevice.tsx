/** Lets a device into the account by the code that it shows. The scanner's texts are the same in every language. */
import { type ReactNode, useState } from 'react';
import { useConnectTerminal } from '@/components/signIn/useConnectTerminal';
import { QRScannerModal } from '@/components/ui/QRScannerModal';
import { Modal } from '@/modal';
import { t } from '@/text';
import { parseScanTarget } from './scanTarget';

/** The screen mounts `scanner`. */
export function useScanToAddDevice(): { open: () => void; scanner: ReactNode } {
  const [visible, setVisible] = useState(false);
  const { processAuthUrl } = useConnectTerminal();

  const onScanned = async (text: string) => {
    setVisible(false);
    const target = parseScanTarget(text);
    switch (target.kind) {
      case 'terminal': {
        const buttons = { confirmText: t('deviceApproval.confirm'), cancelText: t('deviceApproval.cancel') };
        if (
          !(await Modal.confirm(
            t('deviceApproval.confirmTitle'),
            t('deviceApproval.confirmMessage'),
            buttons,
          ))
        )
          return;
        if (await processAuthUrl(target.url))
          Modal.alert(t('deviceApproval.approvedTitle'), t('deviceApproval.approvedMessage'));
        return;
      }
      case 'login-handoff':
        return Modal.alert(
          t('deviceApproval.handoffTitle'),
          t('deviceApproval.handoffMessage', { entry: t('i18nAuth.handoffScanEntry') }),
        );
      case 'unknown':
        return Modal.alert(t('deviceApproval.unknownTitle'), t('deviceApproval.unknownMessage'));
    }
  };

  return {
    open: () => setVisible(true),
    scanner: (
      <QRScannerModal
        visible={visible}
        title="扫码添加设备"
        hint="对准电脑或设备上的 Norvo 二维码"
        onScanned={onScanned}
        onClose={() => setVisible(false)}
      />
    ),
  };
}
