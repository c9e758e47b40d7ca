/** A home agent box is set up over the phone's Bluetooth. */
import { expect, jest, test } from '@jest/globals';
import { act, screen } from '@testing-library/react-native/pure';
import { PermissionsAndroid, Platform } from 'react-native';
import { answerAlert, fill, find, press, see, signIn, startApp, until, visit } from './support/phone';

const ANDROID_13 = 33;

test('the scanned box joins the Wi-Fi and comes into the account', async () => {
  // From Android 12 (level 31) on, Bluetooth has runtime permissions of its own. Level 33
  // therefore leads to the pair that the last line expects.
  Object.defineProperty(Platform, 'Version', { value: ANDROID_13 });
  await startApp();
  await signIn();

  // Anybody can send a link that names a box, so such a link must not open one.
  await visit('/settings/orlet-setup?d=Norvo-4f2a');
  // The link only brings up the box as one still to be set up. The setup itself begins further
  // down, with the scan.
  await find('orlet-box-Norvo-4f2a');
  await see('待设置');

  await visit('/settings');
  await press('settings-home-scan');
  // There is no real camera, so the test looks for the rendered element by the name of its type
  // and then calls its scan handler with the text of a code.
  const camera = await until('the camera', () =>
    screen.UNSAFE_root.findAll(({ type }) => String(type) === 'CameraView').at(0),
  );
  await act(async () =>
    camera.props.onBarcodeScanned({ data: 'https://box.norvo.example/ble?d=Norvo-4f2a' }),
  );
  await press('orlet-wifi-Willow House');
  await fill('orlet-wifi-password', 'leeks and beans');
  await press('orlet-wifi-join');
  await answerAlert('Confirm sign-in');
  await find('orlet-setup-done');
  await see('已连上「Willow House」，地址 192.168.1.42');

  const { BLUETOOTH_CONNECT, BLUETOOTH_SCAN } = PermissionsAndroid.PERMISSIONS;
  // On iOS the request must not be made at all, and `lastCall` of a mock without calls is
  // undefined.
  const wanted = Platform.OS === 'android' ? [[BLUETOOTH_SCAN, BLUETOOTH_CONNECT]] : undefined;
  expect(jest.mocked(PermissionsAndroid.requestMultiple).mock.lastCall).toEqual(wanted);
});
