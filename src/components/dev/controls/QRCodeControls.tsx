import { QRCode } from '@/components/ui/qr/QRCode';
import { ControlRow, ControlSection } from './ControlSection';

export function QRCodeControls() {
  return (
    <ControlSection title="QR codes">
      <ControlRow>
        <QRCode data="norvo" size={120} />
        <QRCode data="norvo://terminal?a-request-of-some-length-as-the-sign-in-screens-show-it" size={224} />
      </ControlRow>
    </ControlSection>
  );
}
