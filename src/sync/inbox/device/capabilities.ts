/** What a phone can offer to the agents on the user's machine. */

/** Whether this build offers any of it. One that does also links the libraries for it: see `ios` in package.json. */
export const DEVICE_CONNECTORS_AVAILABLE: boolean = false;

/** What a machine announces that can pass a phone's tools on to its agents. */
export const DEVICE_CONNECTORS_CAPABILITY = 'device-connectors.v1';

/** The capabilities in the order in which they are listed. */
export const ALL_CAPABILITIES = [
  'calendar',
  'reminders',
  'contacts',
  'location',
  'alarms',
  'home',
  'health',
] as const;

export type DeviceCapability = (typeof ALL_CAPABILITIES)[number];

/** The capabilities that this build can serve. */
export const IMPLEMENTED_CAPABILITIES: readonly DeviceCapability[] = ALL_CAPABILITIES;

/** The app explains these itself before the system asks for permission. */
export const EXPLAIN_BEFORE_PROMPT: readonly DeviceCapability[] = ['health'];

export function isImplemented(capability: DeviceCapability): boolean {
  return IMPLEMENTED_CAPABILITIES.includes(capability);
}
