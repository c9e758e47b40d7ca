/** Adds a device to the account, or starts its setup, by the code that it shows. */
import { router } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { withAccount } from '@/components/signIn/accountInWords';
import { useConnectTerminal } from '@/components/signIn/useConnectTerminal';
import { QRScannerModal } from '@/components/ui/QRScannerModal';
import { Modal } from '@/modal';
import { t } from '@/text';
import { noteScannedBox } from '../orletSetup/scannedBox';
import { parseScanTarget } from './scanTarget';

/** This text is the same in every language. */
const TITLE = '扫码添加设备';
const HINT = '对准电脑或设备上的 Norvo 二维码';

/** The screen must render `scanner`. */
export function useScanToAddDevice(): { open: () => void; scanner: ReactNode } {
  const [visible, setVisible] = useState(false);
  const { processAuthUrl } = useConnectTerminal();

  const onScanned = async (text: string) => {
    setVisible(false);
    const target = parseScanTarget(text);
    switch (target.kind) {
      case 'terminal':
        // Anyone could present a code to scan, so the user must confirm that the computer is theirs.
        if ((await confirmSignIn()) && (await processAuthUrl(target.url)))
          Modal.alert(t('deviceApproval.approvedTitle'), t('deviceApproval.approvedMessage'));
        return;
      case 'orlet-provision':
        return setUpBox(target.name);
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
        title={TITLE}
        hint={HINT}
        onScanned={onScanned}
        onClose={() => setVisible(false)}
      />
    ),
  };
}

function confirmSignIn(): Promise<boolean> {
  return Modal.confirm(t('deviceApproval.confirmTitle'), withAccount(t('deviceApproval.confirmMessage')), {
    confirmText: t('deviceApproval.confirm'),
    cancelText: t('deviceApproval.cancel'),
  });
}

function setUpBox(name: string | null): void {
  noteScannedBox(name);
  const setup = settingsHref('orlet-setup');
  router.push(name ? `${setup}?d=${encodeURIComponent(name)}` : setup);
}
