/** Signs a phone in by the code on a signed-in computer. */
import { useState } from 'react';
import { ActivityIndicator } from '@/components/ui/ActivityIndicator';
import { Button } from '@/components/ui/Button';
import { QRScannerModal } from '@/components/ui/QRScannerModal';
import { t } from '@/text';
import { useHandoffScan } from './useHandoffScan';

export function HandoffScanLogin({ disabled = false }: { disabled?: boolean }) {
  const { waiting, onScanned } = useHandoffScan();
  const [scanning, setScanning] = useState(false);
  return (
    <>
      <Button
        label={t(waiting ? 'i18nAuth.handoffWaitingPc' : 'i18nAuth.handoffScanEntry')}
        leading={waiting && <ActivityIndicator size="small" />}
        variant="secondary"
        size="large"
        disabled={disabled || waiting}
        onPress={() => setScanning(true)}
        focusVisibleRing
        testID="login-handoff-scan"
      />
      <QRScannerModal
        visible={scanning}
        title={t('i18nAuth.handoffScanEntry')}
        hint={t('i18nAuth.handoffScanHint')}
        onScanned={(text) => {
          setScanning(false);
          onScanned(text);
        }}
        onClose={() => setScanning(false)}
      />
    </>
  );
}
