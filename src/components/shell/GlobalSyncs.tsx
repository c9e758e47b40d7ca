/** What works for the whole run of the app and draws nothing. It stands outside the providers and uses none. */
import { afterFirstScreen, onDemand } from '@/components/ui/onDemand';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { platformName } from '@/platform/runningApp';
import { DEVICE_CONNECTORS_AVAILABLE } from '@/sync/inbox/device/capabilities';
import { useStorage } from '@/sync/store/storage';
import { isTauri } from '@/utils/tauri';
import { FaviconPermissionIndicator } from './FaviconPermissionIndicator';

const DesktopAttentionSync = afterFirstScreen(
  async () => (await import('./syncs/DesktopAttentionSync')).DesktopAttentionSync,
);
const DesktopDeepLinkSync = onDemand(
  async () => (await import('./syncs/DesktopDeepLinkSync')).DesktopDeepLinkSync,
);
const HostPluginAutoUpgradeSync = afterFirstScreen(
  async () => (await import('./syncs/HostPluginAutoUpgradeSync')).HostPluginAutoUpgradeSync,
);
const MobileNotificationSync = afterFirstScreen(
  async () => (await import('./syncs/MobileNotificationSync')).MobileNotificationSync,
);
const DecisionCardFleetSync = afterFirstScreen(
  async () => (await import('@/components/decisions/DecisionCardFleetSync')).DecisionCardFleetSync,
);
const SecretPromptHost = afterFirstScreen(
  async () => (await import('@/components/decisions/secret/SecretPromptHost')).SecretPromptHost,
);
const UserQuestionHost = afterFirstScreen(
  async () => (await import('@/components/decisions/UserQuestionHost')).UserQuestionHost,
);

const DeviceConnectorHost = afterFirstScreen(
  async () => (await import('@/components/inbox/device/DeviceConnectorHost')).DeviceConnectorHost,
);

export function GlobalSyncs({ isPane }: { isPane: boolean }) {
  // Who has no machine has no cards or requests, and need not load what handles them.
  const hasMachines = useStorage((state) => state.machines.size > 0);
  return (
    <>
      {!isPane && <FaviconPermissionIndicator />}
      {isTauri() && <DesktopAttentionSync />}
      {isTauri() && !isPane && <DesktopDeepLinkSync />}
      {isTauri() && !isPane && <HostPluginAutoUpgradeSync />}
      {/* A browser has no notifications to hear, but this also opens the requests of `openRequest`. */}
      {(platformName() !== 'web' || hasMachines) && <MobileNotificationSync />}
      {!isPane && hasMachines && <DecisionCardFleetSync />}
      {!isPane && hasMachines && <SecretPromptHost />}
      {!isPane && hasMachines && <UserQuestionHost />}
      {!isPane && hasMachines && DEVICE_CONNECTORS_AVAILABLE && !hasLocalDaemon() && <DeviceConnectorHost />}
    </>
  );
}
