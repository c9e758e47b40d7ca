/** The phone's location, while the app is in use. Browsers are never asked for theirs. */
import type { DevicePermission } from './devicePermission';

export type LocationAccuracy = 'low' | 'balanced' | 'high';

export type DevicePosition = {
  latitude: number;
  longitude: number;
  /** Both in metres. */
  accuracy: number | null;
  altitude: number | null;
  /** In milliseconds since 1970. */
  timestamp: number;
};

export type DeviceAddress = {
  country: string | null;
  region: string | null;
  city: string | null;
  district: string | null;
  street: string | null;
  name: string | null;
};

export type DeviceLocation = {
  permission(): Promise<DevicePermission>;
  requestPermission(): Promise<DevicePermission>;
  /** Whether the phone's location services are switched on at all. */
  isOn(): Promise<boolean>;
  position(accuracy: LocationAccuracy): Promise<DevicePosition>;
  addresses(position: Pick<DevicePosition, 'latitude' | 'longitude'>): Promise<DeviceAddress[]>;
};

export async function loadDeviceLocation(): Promise<DeviceLocation | null> {
  return null;
}
