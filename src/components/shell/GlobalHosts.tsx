/** Everything that can appear over any screen while the app runs. Later hosts are drawn above earlier ones. */
import { useAuth } from '@/auth/AuthContext';
import { afterFirstScreen, onDemand } from '@/components/ui/onDemand';
import { ToastHost } from '@/components/ui/toast/ToastHost';
import { ForcedUpdateGate } from '@/components/updates/ForcedUpdateGate';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { quickAskModule } from '@/platform/quickAsk';
import { platformName } from '@/platform/runningApp';
import { DEVICE_CONNECTORS_AVAILABLE } from '@/sync/inbox/device/capabilities';
import { useShareInbox } from '@/sync/share/shareInbox';
import { useStorage } from '@/sync/store/storage';
import { isTauri } from '@/utils/tauri';
import { BannerColumn } from './banners/Banner';
import { StartupFailureNotice } from './banners/StartupFailureNotice';
import { FaviconPermissionIndicator } from './FaviconPermissionIndicator';

// Each host loads as soon as it could have something to show, because the network may be gone by the time it
// has. Hosts that no action of the user has requested load after the first screen.
const AppleHealthSheetHost = afterFirstScreen(
  async () => (await import('@/components/inbox/device/AppleHealthSheetHost')).AppleHealthSheetHost,
);
const ConnectionBanner = afterFirstScreen(
  async () => (await import('./banners/ConnectionBanner')).ConnectionBanner,
);
const DesktopUpdateModalContainer = afterFirstScreen(
  async () => (await import('@/components/updates/DesktopUpdateModalContainer')).DesktopUpdateModalContainer,
);
const ForeignDaemonBanner = afterFirstScreen(
  async () => (await import('./banners/ForeignDaemonBanner')).ForeignDaemonBanner,
);
const DesktopClaimBanner = afterFirstScreen(
  async () => (await import('./banners/DesktopClaimBanner')).DesktopClaimBanner,
);
const SecretPromptHost = afterFirstScreen(
  async () => (await import('@/components/decisions/secret/SecretPromptHost')).SecretPromptHost,
);
const DeviceTrustApprovalHost = afterFirstScreen(
  async () => (await import('@/components/vault/DeviceTrustApprovalHost')).DeviceTrustApprovalHost,
);
const UserQuestionHost = afterFirstScreen(
  async () => (await import('@/components/decisions/UserQuestionHost')).UserQuestionHost,
);
const DeviceConnectorHost = afterFirstScreen(
  async () => (await import('@/components/inbox/device/DeviceConnectorHost')).DeviceConnectorHost,
);
const LiveRoot = afterFirstScreen(async () => (await import('@/components/live/LiveRoot')).LiveRoot);
const WatchCompanionSync = onDemand(
  async () => (await import('@/companion/WatchCompanionSync')).WatchCompanionSync,
);
const ShareHandoffHost = onDemand(
  async () => (await import('@/components/share/ShareHandoffHost')).ShareHandoffHost,
);
const ShareReturnBar = onDemand(
  async () => (await import('@/components/share/ShareReturnBar')).ShareReturnBar,
);
const QuickAskHost = onDemand(async () => (await import('@/components/quickAsk/QuickAskHost')).QuickAskHost);

export function GlobalHosts({
  startupFailure,
  restart,
}: {
  startupFailure: string | null;
  restart: () => void;
}) {
  const { isAuthenticated, hasAppAccess } = useAuth();
  // Without a machine, no agent can ask or call.
  const hasMachines = useStorage((state) => state.machines.size > 0);
  // The machines of an expired sign-in are still known, but what their agents ask is nobody else's business.
  const canBeAsked = hasAppAccess && hasMachines;
  const canReceiveShares = useShareInbox() !== null;
  return (
    <>
      {isTauri() && <DesktopUpdateModalContainer />}
      <ForcedUpdateGate />
      {canBeAsked && <FaviconPermissionIndicator />}
      {canBeAsked && <AppleHealthSheetHost />}
      <ToastHost />
      <BannerColumn>
        {startupFailure !== null && <StartupFailureNotice detail={startupFailure} retry={restart} />}
        {isAuthenticated && <ConnectionBanner />}
        {isTauri() && <ForeignDaemonBanner />}
      </BannerColumn>
      {hasLocalDaemon() && <DesktopClaimBanner />}
      {canBeAsked && <SecretPromptHost />}
      {hasLocalDaemon() && <DeviceTrustApprovalHost />}
      {canBeAsked && <UserQuestionHost />}
      {canBeAsked && DEVICE_CONNECTORS_AVAILABLE && !hasLocalDaemon() && <DeviceConnectorHost />}
      {hasMachines && <LiveRoot />}
      {/* Only phones have notifications that can be answered. */}
      {platformName() !== 'web' && <WatchCompanionSync />}
      {canReceiveShares && <ShareHandoffHost />}
      {canReceiveShares && <ShareReturnBar />}
      {quickAskModule() && <QuickAskHost />}
    </>
  );
}
