/*
 * Names the phone and its system from what the device reports.
 */
import * as Device from 'expo-device';
import { Platform } from 'react-native';

/**
 * An empty name counts as missing, too.
 */
export function givenDeviceName(): string | null {
  return Device.deviceName || Device.modelName || null;
}

export function deviceName(): string {
  return givenDeviceName() ?? Platform.OS;
}

export function systemName(): string {
  return `${Platform.OS === 'ios' ? 'iOS' : 'Android'} ${Device.osVersion ?? ''}`;
}
