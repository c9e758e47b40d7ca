import { router } from 'expo-router';
import { useState } from 'react';
import {
  createQrLoginRequest,
  QR_LOGIN_POLL_INTERVAL_MS,
  type QrLoginRequest,
  sendQrLoginRequest,
} from '@/auth/account/qrLogin';
import { PhoneUseGroups } from '@/components/machines/PhoneUseSettingsScreen';
import { Button } from '@/components/ui/Button';
import { Switch } from '@/components/ui/Switch';
import { secureRandomBytes } from '@/encryption/randomBytes';
import { replaceBluetoothCentral } from '@/orlet/provisionClient';
import { requireServerUrl } from '@/sync/server/serverConfig';
import { pause } from '@/utils/pause';
import { createPracticeBluetooth, PracticeBox, type PracticeSignIn, WRONG_PASSWORD } from '../practiceBox';
import { createPracticePhoneHost } from '../practicePhoneHost';
import { ControlRow, ControlSection } from './ControlSection';

const STEP_MS = 1500;

/** Simulates Bluetooth, so that the setup of a home agent box can be tested without a phone or a box. */
export function BoxControls() {
  const [bluetooth, setBluetooth] = useState<ReturnType<typeof createBoxes> | null>(null);
  return (
    <ControlSection title="Home agent boxes">
      <ControlRow label="Practice Bluetooth, until the page is loaded anew">
        <Switch
          value={!!bluetooth}
          accessibilityLabel="Practice Bluetooth"
          testID="practice-bluetooth"
          onValueChange={(isOn) => {
            const next = isOn ? createBoxes() : null;
            setBluetooth(next);
            replaceBluetoothCentral(next?.central);
          }}
        />
      </ControlRow>
      <ControlRow label={`The networks take any password but “${WRONG_PASSWORD}”`}>
        <Button
          label="Set up a box"
          disabled={!bluetooth}
          onPress={() => router.push('/settings/orlet-setup')}
          testID="practice-box-setup"
        />
        <Button
          label="Switch Bluetooth off"
          variant="secondary"
          disabled={!bluetooth}
          onPress={() => bluetooth?.switchTo('off')}
        />
      </ControlRow>
    </ControlSection>
  );
}

/** The page for an Android phone with its own agent host. */
export function PhoneUseControls() {
  const [host] = useState(() => createPracticePhoneHost(async () => (await askToSignIn()).url));
  return (
    <ControlSection title="Background control of an Android phone">
      <PhoneUseGroups host={host} />
    </ControlSection>
  );
}

/** Creates one box that needs a Wi-Fi network, and one that is connected by cable. */
function createBoxes() {
  const makeBox = (name: string, rssi: number) =>
    new PracticeBox({ id: name, name, localName: name, rssi }, { work: () => pause(STEP_MS), askToSignIn });
  const wired = makeBox('Norvo-91c0', -71);
  void wired.plugIn();
  return createPracticeBluetooth([makeBox('Norvo-4f2a', -52), wired]);
}

/** Sends the server a real sign-in request, which the setup then approves. */
async function askToSignIn(): Promise<PracticeSignIn> {
  const request = createQrLoginRequest(secureRandomBytes);
  await sendQrLoginRequest(requireServerUrl(), request, undefined);
  return { url: request.qrData, approval: approvalOf(request) };
}

async function approvalOf(request: QrLoginRequest): Promise<void> {
  for (;;) {
    await pause(QR_LOGIN_POLL_INTERVAL_MS);
    const { state } = await sendQrLoginRequest(requireServerUrl(), request, undefined);
    if (state === 'authorized') return;
    if (state !== 'requested') throw new Error('The request was not approved in time');
  }
}
