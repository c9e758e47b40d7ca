/** Shown beneath the start-up screen until the start has finished. */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { TokenStorage } from '@/auth/tokenStorage';
import { LocalDaemonConnecting } from '@/components/machines/readiness/LocalDaemonConnecting';
import { isDesktopLocalModeEnabled } from '@/config/localMode';
import { isCloudSyncEnabled } from '@/config/runtimeCapabilities';
import { dragRegionProps } from '@/platform/desktopWindow';
import { hideSplash } from '@/platform/splash';
import { isTauri } from '@/utils/tauri';
import { AnonymousAuthBoot } from './AnonymousAuthBoot';

/** A usual start has finished by then, and so shows one waiting screen instead of two. */
const SLOW_START_MS = 1_000;

export function BootWaitingView() {
  const [hadCredentials] = useState(() => TokenStorage.peekCredentials() !== null);
  if (isTauri()) return <DesktopWaiting />;
  const startsWithAccount = hadCredentials && isCloudSyncEnabled();
  return isDesktopLocalModeEnabled() && !startsWithAccount ? <AnonymousAuthBoot /> : null;
}

/** A desktop waits for its daemon without a limit, so the start-up screen must not hide the daemon's status. */
function DesktopWaiting() {
  useEffect(() => {
    const timer = setTimeout(hideSplash, SLOW_START_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <View style={{ flex: 1 }}>
      <LocalDaemonConnecting />
      <View {...dragRegionProps()} style={DRAG_STRIP} />
    </View>
  );
}

const DRAG_STRIP = { position: 'absolute', top: 0, left: 0, right: 0, height: 32 } as const;
