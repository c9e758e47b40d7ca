/** How the phone's abilities are shown: their names, looks, and what the user can do about each. */
import type { DevicePermission } from '@/platform/devicePermission';
import { t, textForKey } from '@/text';
import { ALL_CAPABILITIES, type DeviceCapability, isImplemented } from './capabilities';
import { DEVICE_TOOL_METADATA, deviceToolIds } from './toolManifest';

export const CAPABILITY_META = {
  calendar: { icon: 'calendar-outline', color: '#E5484D' },
  reminders: { icon: 'checkmark-circle-outline', color: '#F76B15' },
  contacts: { icon: 'people-outline', color: '#007AFF' },
  location: { icon: 'location-outline', color: '#30A46C' },
  alarms: { icon: 'alarm-outline', color: '#FF9500' },
  home: { icon: 'home-outline', color: '#FFB020' },
  health: { icon: 'heart-outline', color: '#FF2D55' },
} as const satisfies Record<DeviceCapability, { icon: string; color: string }>;

/** The texts are in the current language; undefined for a name that is no capability. */
export function capabilityCopy(capability: DeviceCapability): { name: string; description: string };
export function capabilityCopy(capability: string): { name: string; description: string } | undefined;
export function capabilityCopy(capability: string) {
  const known = ALL_CAPABILITIES.find((name) => name === capability);
  return known && { name: t(`connectors.${known}Name`), description: t(`connectors.${known}Desc`) };
}

/** The names of the tools that agents get with it. */
export function capabilityToolLabels(capability: DeviceCapability): string[] {
  return deviceToolIds(capability).map((id) => {
    const spec = DEVICE_TOOL_METADATA.find((tool) => tool.id === id);
    return spec ? textForKey(`connectors.${spec.labelKey}`) : id;
  });
}

/** "open-settings": only the system's settings can change it. */
export type CapabilityRowKind = 'allowed' | 'allow' | 'open-settings' | 'unavailable';

/** The state is null while the capability has no grant yet. */
export function capabilityRowModel(
  capability: DeviceCapability,
  state: DevicePermission | null,
): CapabilityRowKind {
  if (!isImplemented(capability)) return 'unavailable';
  switch (state) {
    case 'granted':
      return 'allowed';
    case 'denied':
      return 'open-settings';
    case 'unsupported':
      return 'unavailable';
    case 'undetermined':
    case null:
      return 'allow';
  }
}

export type HealthEntryKind = 'manage' | 'authorize' | 'unavailable';

/** Apple Health never reveals what was refused, so both answers of the user lead to its settings. */
export function healthEntryModel(state: DevicePermission | null): HealthEntryKind {
  switch (state) {
    case 'granted':
    case 'denied':
      return 'manage';
    case 'unsupported':
      return 'unavailable';
    case 'undetermined':
    case null:
      return 'authorize';
  }
}
