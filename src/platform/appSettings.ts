/** Opens the app's page in the device's settings, where users allow what they have refused. Browsers have none. */
export const openAppSettings: (() => void) | null = null;
