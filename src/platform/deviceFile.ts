/** A file anywhere on this device, by its absolute path. Browsers see none; the desktop has its host for them. */
export type DeviceFile = { uri: string; size: number };

export function findDeviceFile(_path: string): DeviceFile | null {
  return null;
}
