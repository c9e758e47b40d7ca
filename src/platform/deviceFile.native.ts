import { File } from 'expo-file-system';
import type { DeviceFile } from './deviceFile';

export type { DeviceFile };

/** Null where there is none. */
export function findDeviceFile(path: string): DeviceFile | null {
  // A "#" or "%" of the name would otherwise be read as part of the address.
  const file = new File(`file://${path.split('/').map(encodeURIComponent).join('/')}`);
  return file.exists ? { uri: file.uri, size: file.size ?? 0 } : null;
}
