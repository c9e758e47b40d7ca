/** Adds a device to the account, or starts its setup, by the code or link that it shows. */
import { router } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet } from 'react-native-unistyles';
import { settingsHref } from '@/components/navigation/settingsDestinations';
import { withAccount } from '@/components/signIn/accountInWords';
import { useConnectTerminal } from '@/components/signIn/useConnectTerminal';
import { QRScannerModal } from '@/components/ui/QRScannerModal';
import { StatusText } from '@/components/ui/StatusText';
import { Modal } from '@/modal';
import { canScanCodes } from '@/platform/codeCamera';
import { storage } from '@/sync/store/storage';
import { t } from '@/text';
import { ui } from '@/theme/sizeTokens';
import { noteScannedBox } from '../orletSetup/scannedBox';
import { LinkDialog } from './LinkDialog';
import { parseScanTarget } from './scanTarget';
import { type Arrival, useComputerArrival } from './useComputerArrival';

/** This text is the same in every language. */
const SCAN_TITLE = '扫码添加设备';
const SCAN_HINT = '对准电脑或设备上的 Norvo 二维码';

type AddDevice = {
  /** Lets the user choose between scanning a code and pasting a link, where both are possible. */
  open: () => void;
  scan: () => void;
  /** The scanner and the dialogs, and then whether the computer has come. The screen must render it. */
  view: ReactNode;
};

export function useAddDevice(): AddDevice {
  const [step, setStep] = useState<'scan' | 'paste' | null>(null);
  const { processAuthUrl } = useConnectTerminal();
  const arrival = useComputerArrival();
  const close = () => setStep(null);

  const approve = async (link: string, isOfComputer = true) => {
    const approval = processAuthUrl(link);
    if (!(await (isOfComputer ? arrival.awaitAfter(approval) : approval))) return;
    close();
    Modal.alert(t('deviceApproval.approvedTitle'), t('deviceApproval.approvedMessage'));
  };

  const onScanned = async (text: string) => {
    close();
    const target = parseScanTarget(text);
    switch (target.kind) {
      case 'terminal':
        // Anyone could present a code to scan, so the user must confirm that the computer is theirs. A browser that signs
        // in has such a code, too, and no computer comes after it. Only the first one is awaited then.
        return (await confirmSignIn()) && approve(target.url, storage.getState().machines.size === 0);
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

  const scan = () => setStep('scan');
  const paste = () => setStep('paste');
  const choose = () =>
    Modal.alert(t('settings.addDeviceTitle'), t('settings.addDeviceChoose'), [
      { text: t('settings.addDeviceScanQR'), onPress: scan },
      { text: t('settings.addDevicePasteLink'), onPress: paste },
      { text: t('common.cancel'), style: 'cancel' },
    ]);

  return {
    open: () => (canScanCodes() ? choose() : paste()),
    scan,
    view: (
      <>
        <QRScannerModal
          visible={step === 'scan'}
          title={SCAN_TITLE}
          hint={SCAN_HINT}
          onScanned={onScanned}
          onClose={close}
        />
        <LinkDialog visible={step === 'paste'} approve={approve} onClose={close} />
        {arrival.state && <ArrivalLine arrival={arrival.state} />}
      </>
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

function ArrivalLine({ arrival }: { arrival: Arrival }) {
  return (
    <View role="status" style={styles.line} testID="computer-arrival">
      {arrival === 'awaited' ? (
        <StatusText hasDot isPulsing tone="busy">
          {t('i18nLive.connectingMachine')}
        </StatusText>
      ) : (
        <StatusText hasDot tone="warning" numberOfLines={2}>
          {t('i18nSession.notYetConnected')}
        </StatusText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { alignItems: 'center', paddingVertical: ui.space[2], paddingHorizontal: ui.space[4] },
});
