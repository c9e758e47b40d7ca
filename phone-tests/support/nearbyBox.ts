/** A box for the Bluetooth mock, which requires this module late, so that it shares the running app's modules. */
import { createQrLoginRequest, sendQrLoginRequest } from '@/auth/account/qrLogin';
import { PracticeBox } from '@/components/dev/practiceBox';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { outside } from './outside';

export function nearbyBox(): PracticeBox {
  const device = { id: 'nearby', name: 'Norvo-4f2a', localName: null, rssi: -50 };
  return new PracticeBox(device, {
    work: async () => {},
    async askToSignIn() {
      const request = createQrLoginRequest(secureRandomBytes);
      await sendQrLoginRequest(outside.platform.url, request, undefined);
      return { url: request.qrData, approval: new Promise(() => {}) };
    },
  });
}
