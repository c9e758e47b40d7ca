import * as Device from 'expo-device';
import { Platform } from 'react-native';

export function deviceName(): string {
  return Device.deviceName || Device.modelName || Platform.OS;
}
