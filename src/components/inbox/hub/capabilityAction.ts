/** Allows agents to use an ability of this phone, or shows what they can do with it. */
import { Linking } from 'react-native';
import { Modal } from '@/modal/modalManager';
import { openAppleHealthSheet } from '@/sync/inbox/device/appleHealthSheet';
import type { DeviceCapability } from '@/sync/inbox/device/capabilities';
import { capabilityCopy, capabilityRowModel, capabilityToolLabels } from '@/sync/inbox/device/capabilityRows';
import { deviceConnectorName } from '@/sync/inbox/device/connectorIdentity';
import { allowCapability } from '@/sync/inbox/device/grants';
import { t } from '@/text';
import type { Hub } from './useConnectorsHub';

export function pressCapability(hub: Hub, capability: DeviceCapability) {
  const { name } = capabilityCopy(capability);
  const state = hub.grants.find((grant) => grant.capability === capability)?.state ?? null;
  const kind = capabilityRowModel(capability, state);
  if (kind === 'unavailable') return;
  if (capability === 'health') {
    void openAppleHealthSheet('entry', state).then((result) => {
      if (result === 'manage') void Linking.openSettings();
      if (result === 'authorize') allow(hub, capability, { explained: true });
    });
    return;
  }
  switch (kind) {
    case 'allowed':
      return Modal.alert(name, usableText(capability));
    case 'open-settings':
      return void Linking.openSettings();
    case 'allow':
      return allow(hub, capability);
  }
}

function allow(
  { machineId, permissions }: Hub,
  capability: DeviceCapability,
  options?: { explained: boolean },
): void {
  if (!machineId) return;
  const ask = () => allowCapability(machineId, deviceConnectorName(), capability, undefined, options);
  void permissions.run(ask, { row: capability });
}

function usableText(capability: DeviceCapability): string {
  const tools = capabilityToolLabels(capability).map((label) => `· ${label}`);
  return [t('connectors.usableTitle'), ...tools, '', t('connectors.usableFooter')].join('\n');
}
