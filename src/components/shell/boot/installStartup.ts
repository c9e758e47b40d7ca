/** Sets up what each process needs once, before anything renders. */
import { followOtherWindows } from '@/auth/otherWindows';
import { WINDOW_TITLE } from '@/config/branding';
import { loadNotifyKit } from '@/platform/callNotificationKit';
import {
  createNotificationChannel,
  type NotificationData,
  type NotificationPresentation,
  onNotificationReceived,
  setNotificationPresentation,
} from '@/platform/notifications';
import { platformName } from '@/platform/runningApp';
import { keepSplash } from '@/platform/splash';
import { engine } from '@/sync/engine/lazySync';
import { bootstrapThemeSpec } from '@/theme/themeBootstrap';
import { hydrateThemeStore } from '@/theme/themeStore';
import { errorText } from '@/utils/errorText';
import { lazyModule } from '@/utils/lazyModule';
import { frontendLog } from '@/utils/tauri';
import { installPorts } from './installPorts';

const callNotices = lazyModule('the notices of calls', () => import('@/live/incomingCallNotices'));
const replySender = lazyModule('the replies to notifications', () => import('@/companion/wobbaReplySender'));

export function installStartup(): void {
  installPorts();
  // The page was built with one name, but its server may give it the settings of another edition.
  if (typeof document !== 'undefined') document.title = WINDOW_TITLE;
  followOtherWindows();
  setNotificationPresentation(notificationPresentationFor);
  onNotificationReceived((data) => engine.whenLoaded(({ sync }) => sync.onForegroundPushReceived(data)));
  createNotificationChannel({
    id: 'default',
    name: 'Default',
    vibrationPatternMs: [0, 250, 250, 250],
    lightColor: '#FF231F7C',
  }).catch((error) => frontendLog(`Failed to create the notification channel: ${errorText(error)}`, 'warn'));
  // Tapping a call's notification can start the app without a screen, so its listener must be registered
  // here.
  if (loadNotifyKit()) callNotices.whenLoaded(() => {});
  // A reply can start the app in the background, where it may have only seconds.
  if (platformName() !== 'web') replySender.whenLoaded(({ listenForReplies }) => listenForReplies());
  keepSplash();
  hydrateThemeStore(bootstrapThemeSpec);
}

/** While the app is in front, its own screen rings for a call. */
function notificationPresentationFor({ type }: NotificationData): NotificationPresentation {
  const isLoud = type !== 'live-incoming-call';
  return { banner: isLoud, sound: isLoud, badge: isLoud, list: true };
}
