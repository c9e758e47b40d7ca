import { useState } from 'react';
import { Button } from '@/components/ui/Button';
import { QRScannerModal } from '@/components/ui/QRScannerModal';
import { QRCode } from '@/components/ui/qr/QRCode';
import { ControlRow, ControlSection } from './ControlSection';

export function QRCodeControls() {
  const [scanning, setScanning] = useState(false);
  const stop = () => setScanning(false);
  return (
    <ControlSection title="QR codes">
      <ControlRow>
        <QRCode data="norvo" size={120} />
        <QRCode data="norvo://terminal?a-request-of-some-length-as-the-sign-in-screens-show-it" size={224} />
        <Button variant="secondary" label="Scan a code" onPress={() => setScanning(true)} />
      </ControlRow>
      <QRScannerModal visible={scanning} onScanned={stop} onClose={stop} />
    </ControlSection>
  );
}
