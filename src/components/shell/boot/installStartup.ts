/** What is set up once in the life of the process, before anything is drawn. */
import { installAuthPorts } from '@/auth/authPorts';
import {
  createNotificationChannel,
  type NotificationData,
  type NotificationPresentation,
  onNotificationReceived,
  setNotificationPresentation,
} from '@/platform/notifications';
import { reloadApp } from '@/platform/reloadApp';
import { keepSplash } from '@/platform/splash';
import { loadSync } from '@/sync/engine/lazySync';
// Installs itself in the engine, which calls it with every profile that it fetches.
import '@/sync/ota/otaTicket';
import { bootstrapThemeSpec } from '@/theme/themeBootstrap';
import { hydrateThemeStore } from '@/theme/themeStore';
import { log } from '@/utils/debugLog';
import { errorText } from '@/utils/errorText';

export function installStartup(): void {
  setNotificationPresentation(notificationPresentationFor);
  onNotificationReceived((data) => void loadSync().then(({ sync }) => sync.onForegroundPushReceived(data)));
  createNotificationChannel({
    id: 'default',
    name: 'Default',
    vibrationPatternMs: [0, 250, 250, 250],
    lightColor: '#FF231F7C',
  }).catch((error) => log.log(`Failed to create the notification channel: ${errorText(error)}`));
  keepSplash();
  installAuthPorts({ reloadApp });
  hydrateThemeStore(bootstrapThemeSpec);
}

/** A call rings on the app's own screen while that is in front. */
function notificationPresentationFor({ type }: NotificationData): NotificationPresentation {
  const isLoud = type !== 'live-incoming-call';
  return { banner: isLoud, sound: isLoud, badge: isLoud, list: true };
}
