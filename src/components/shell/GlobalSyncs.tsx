/**
 * Background work that runs as long as the app and draws nothing. It is mounted outside the providers and
 * uses none.
 */
import { afterFirstScreen, onDemand } from '@/components/ui/onDemand';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { platformName } from '@/platform/runningApp';
import { useStorage } from '@/sync/store/storage';
import { isTauri } from '@/utils/tauri';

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
const CopiedSecretSync = afterFirstScreen(
  async () => (await import('./syncs/CopiedSecretSync')).CopiedSecretSync,
);
const PageHeadingSync = afterFirstScreen(
  async () => (await import('./syncs/PageHeadingSync')).PageHeadingSync,
);
const DecisionCardFleetSync = afterFirstScreen(
  async () => (await import('@/components/decisions/DecisionCardFleetSync')).DecisionCardFleetSync,
);
const ClosedConversationWords = afterFirstScreen(
  async () =>
    (await import('@/components/conversation/composer/ClosedConversationWords')).ClosedConversationWords,
);
const UnsentMessagesSync = afterFirstScreen(
  async () => (await import('./syncs/UnsentMessagesSync')).UnsentMessagesSync,
);
const AgentAnnouncer = afterFirstScreen(
  async () => (await import('@/components/chat/announcer/AgentAnnouncer')).AgentAnnouncer,
);

export function GlobalSyncs({ isPane }: { isPane: boolean }) {
  // A user without a machine has no cards, so the code that handles them need not load.
  const hasMachines = useStorage((state) => state.machines.size > 0);
  return (
    <>
      {platformName() === 'web' && !isPane && <PageHeadingSync />}
      {isTauri() && <DesktopAttentionSync />}
      {isTauri() && !isPane && <DesktopDeepLinkSync />}
      {/* Browsers deliver no notifications, but this component also handles `openRequest`. */}
      {(platformName() !== 'web' || hasMachines) && <MobileNotificationSync />}
      {!isPane && hasMachines && <DecisionCardFleetSync />}
      {!isPane && hasMachines && <ClosedConversationWords />}
      {!isPane && hasMachines && <UnsentMessagesSync />}
      {!isPane && hasMachines && <AgentAnnouncer />}
      {isTauri() && !isPane && <HostPluginAutoUpgradeSync />}
      {/* Only this computer's own app can show secrets of its vault. */}
      {hasLocalDaemon() && !isPane && <CopiedSecretSync />}
    </>
  );
}
