/** Lets a device into the account by the code that it shows. The scanner's texts are the same in every language. */
import { type ReactNode, useState } from 'react';
import { useConnectTerminal } from '@/components/signIn/useConnectTerminal';
import { QRScannerModal } from '@/components/ui/QRScannerModal';
import { Modal } from '@/modal';
import { deviceApprovalTexts } from '@/text/deviceApproval';
import { parseScanTarget } from './scanTarget';

/** The screen mounts `scanner`. */
export function useScanToAddDevice(): { open: () => void; scanner: ReactNode } {
  const [visible, setVisible] = useState(false);
  const { processAuthUrl } = useConnectTerminal();

  const onScanned = async (text: string) => {
    setVisible(false);
    const texts = deviceApprovalTexts();
    const target = parseScanTarget(text);
    switch (target.kind) {
      case 'terminal': {
        const buttons = { confirmText: texts.confirm, cancelText: texts.cancel };
        if (!(await Modal.confirm(texts.confirmTitle, texts.confirmMessage, buttons))) return;
        if (await processAuthUrl(target.url)) Modal.alert(texts.approvedTitle, texts.approvedMessage);
        return;
      }
      case 'login-handoff':
        return Modal.alert(texts.handoffTitle, texts.handoffMessage);
      case 'unknown':
        return Modal.alert(texts.unknownTitle, texts.unknownMessage);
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
