/** Whether the app may use one of the phone's abilities; "undetermined" while the user has never been asked. */
export type DevicePermission = 'granted' | 'denied' | 'undetermined' | 'unsupported';

/** Reads what a library or a native module says. A word that the app doesn't know never means "granted". */
export function toDevicePermission(status: unknown): DevicePermission {
  return status === 'granted' || status === 'denied' || status === 'undetermined' ? status : 'unsupported';
}
