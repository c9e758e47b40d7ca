/** A home agent box is set up over the phone's Bluetooth. */
import { expect, jest, test } from '@jest/globals';
import { PermissionsAndroid, Platform } from 'react-native';
import { fill, find, press, see, signIn, startApp, visit } from './support/phone';

const ANDROID_13 = 33;

test('the scanned box joins the Wi-Fi and comes into the account', async () => {
  Object.defineProperty(Platform, 'Version', { value: ANDROID_13 });
  await startApp();
  await signIn();
  await visit('/settings/orlet-setup?d=Norvo-4f2a');
  await press('orlet-wifi-Willow House');
  await fill('orlet-wifi-password', 'leeks and beans');
  await press('orlet-wifi-join');
  await find('orlet-setup-done');
  await see('已连上「Willow House」，地址 192.168.1.42');

  const { BLUETOOTH_CONNECT, BLUETOOTH_SCAN } = PermissionsAndroid.PERMISSIONS;
  const wanted = Platform.OS === 'android' ? [[[BLUETOOTH_SCAN, BLUETOOTH_CONNECT]]] : [];
  expect(jest.mocked(PermissionsAndroid.requestMultiple).mock.calls).toEqual(wanted);
});
