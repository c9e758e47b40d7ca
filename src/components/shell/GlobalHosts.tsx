/** What lies over the screens for the whole run of the app; the later above the earlier. */
import { useAuth } from '@/auth/AuthContext';
import { afterFirstScreen, onDemand } from '@/components/ui/onDemand';
import { ToastHost } from '@/components/ui/toast/ToastHost';
import { hasLocalDaemon } from '@/platform/localDaemon';
import { quickAskModule } from '@/platform/quickAsk';
import { platformName } from '@/platform/runningApp';
import { useShareInbox } from '@/sync/share/shareInbox';
import { useStorage } from '@/sync/store/storage';
import { isTauri } from '@/utils/tauri';
import { BannerColumn } from './banners/Banner';
import { StartupFailureNotice } from './banners/StartupFailureNotice';
import { DesktopUpdateModalContainer } from './updates/DesktopUpdateModalContainer';
import { ForcedUpdateGate } from './updates/ForcedUpdateGate';

// Each loads as soon as it could have something to say, not when it has: by then the network may be gone. What the user
// has not just asked for leaves the network to the first screen.
const ConnectionBanner = afterFirstScreen(
  async () => (await import('./banners/ConnectionBanner')).ConnectionBanner,
);
const ForeignDaemonBanner = afterFirstScreen(
  async () => (await import('./banners/ForeignDaemonBanner')).ForeignDaemonBanner,
);
const DesktopClaimBanner = afterFirstScreen(
  async () => (await import('./banners/DesktopClaimBanner')).DesktopClaimBanner,
);
const DeviceTrustApprovalHost = afterFirstScreen(
  async () => (await import('@/components/vault/DeviceTrustApprovalHost')).DeviceTrustApprovalHost,
);
const LiveRoot = afterFirstScreen(async () => (await import('@/components/live/LiveRoot')).LiveRoot);
const ShareHandoffHost = onDemand(
  async () => (await import('@/components/share/ShareHandoffHost')).ShareHandoffHost,
);
const ShareReturnBar = onDemand(
  async () => (await import('@/components/share/ShareReturnBar')).ShareReturnBar,
);
const AppleHealthSheetHost = afterFirstScreen(
  async () => (await import('@/components/inbox/device/AppleHealthSheetHost')).AppleHealthSheetHost,
);
const QuickAskHost = onDemand(async () => (await import('@/components/quickAsk/QuickAskHost')).QuickAskHost);
const WatchCompanionSync = onDemand(
  async () => (await import('@/companion/WatchCompanionSync')).WatchCompanionSync,
);

export function GlobalHosts({
  startupFailure,
  restart,
}: {
  startupFailure: string | null;
  restart: () => void;
}) {
  const { isAuthenticated } = useAuth();
  // Nobody else could call or be called.
  const hasMachines = useStorage((state) => state.machines.size > 0);
  const canReceiveShares = useShareInbox() !== null;
  return (
    <>
      <DesktopUpdateModalContainer />
      <ForcedUpdateGate />
      <ToastHost />
      <BannerColumn>
        {startupFailure !== null && <StartupFailureNotice detail={startupFailure} retry={restart} />}
        {isAuthenticated && <ConnectionBanner />}
        {isTauri() && <ForeignDaemonBanner />}
      </BannerColumn>
      {hasLocalDaemon() && <DesktopClaimBanner />}
      {hasLocalDaemon() && <DeviceTrustApprovalHost />}
      {hasMachines && <LiveRoot />}
      {canReceiveShares && <ShareHandoffHost />}
      {canReceiveShares && <ShareReturnBar />}
      {quickAskModule() && <QuickAskHost />}
      {hasMachines && <AppleHealthSheetHost />}
      {/* Only phones have notifications that can be answered. */}
      {platformName() !== 'web' && <WatchCompanionSync />}
    </>
  );
}
