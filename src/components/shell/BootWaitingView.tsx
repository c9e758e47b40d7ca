/** What lies beneath the start-up screen until the start has come to its end. */
import { useState } from 'react';
import { TokenStorage } from '@/auth/tokenStorage';
import { isDesktopLocalModeEnabled } from '@/config/localMode';
import { isCloudSyncEnabled } from '@/config/runtimeCapabilities';
import { isTauri } from '@/utils/tauri';
import { AnonymousAuthBoot } from './AnonymousAuthBoot';

export function BootWaitingView() {
  const [hadCredentials] = useState(() => isTauri() || TokenStorage.peekCredentials() !== null);
  const startsWithAccount = hadCredentials && isCloudSyncEnabled();
  return isDesktopLocalModeEnabled() && !startsWithAccount ? <AnonymousAuthBoot /> : null;
}
