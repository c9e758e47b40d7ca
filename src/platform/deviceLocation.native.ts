import { Platform } from 'react-native';
import type { DeviceLocation } from './deviceLocation';
import { toDevicePermission } from './devicePermission';

export type * from './deviceLocation';

/**
 * Loads the library on demand, since it needs its native half at once. Only apps for iOS contain that, and only while
 * DEVICE_CONNECTORS_AVAILABLE is true.
 */
export async function loadDeviceLocation(): Promise<DeviceLocation | null> {
  if (Platform.OS !== 'ios') return null;
  const library = await import('expo-location');
  const accuracies = {
    low: library.Accuracy.Low,
    balanced: library.Accuracy.Balanced,
    high: library.Accuracy.High,
  };
  return {
    permission: async () => toDevicePermission((await library.getForegroundPermissionsAsync()).status),
    requestPermission: async () =>
      toDevicePermission((await library.requestForegroundPermissionsAsync()).status),
    isOn: library.hasServicesEnabledAsync,
    async position(accuracy) {
      const { coords, timestamp } = await library.getCurrentPositionAsync({ accuracy: accuracies[accuracy] });
      return { ...coords, timestamp };
    },
    addresses: library.reverseGeocodeAsync,
  };
}
