/** Permissions that the user gives only after the app has looked for them. */
import { expect, jest, test } from '@jest/globals';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';

/** What the phone's Bluetooth and camera say, and how Bluetooth reports a change. */
const phone = { bluetooth: 'Unknown', isCameraAllowed: false, report: (_state: string) => {} };

jest.mock('react-native-ble-plx', () => ({
  State: { PoweredOn: 'PoweredOn', Unknown: 'Unknown' },
  BleManager: class {
    state = async () => phone.bluetooth;
    onStateChange(listener: typeof phone.report) {
      phone.report = listener;
      return { remove: () => {} };
    }
  },
}));

jest.mock('expo-camera', () => {
  const getMethod = async () => ({ granted: phone.isCameraAllowed, canAskAgain: false });
  const { createPermissionHook } =
    jest.requireActual<typeof import('expo-modules-core')>('expo-modules-core');
  const useCameraPermissions = createPermissionHook({ getMethod, requestMethod: getMethod } as never);
  return { CameraView: 'CameraView', useCameraPermissions };
});

test('who reads the question about Bluetooth is not told to switch it on', async () => {
  const { waitPoweredOn }: typeof import('@/orlet/provisionClient') = require('@/orlet/provisionClient');
  const answered = new Promise((resolve) => setTimeout(resolve, 100));
  const isOn = waitPoweredOn(1);
  await Promise.race([isOn, answered]);
  phone.report('PoweredOn');
  await expect(isOn).resolves.toBeUndefined();
});

test('the scanner works once the camera was allowed in the settings', async () => {
  const listen = jest.spyOn(AppState, 'addEventListener');
  const { useCodeCamera }: typeof import('@/platform/codeCamera') = require('@/platform/codeCamera');
  const { result } = renderHook(() => useCodeCamera(() => {}));
  await waitFor(() => expect(result.current.access).toBe('refused'));
  phone.isCameraAllowed = true;
  await act(async () => {
    for (const [, listener] of listen.mock.calls) {
      listener('background');
      listener('active');
    }
  });
  await waitFor(() => expect(result.current.access).toBe('granted'));
});
