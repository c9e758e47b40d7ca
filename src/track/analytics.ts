/** The product-analytics client: who uses the app, which screens they see, and a few named events. */
import { Fragment } from 'react';
import { config } from '@/config/appConfig';
import { buildSetting } from '@/config/buildSettings';
import { currentEditionNetwork } from '@/config/editions';
import { watchAppState } from '@/platform/appState';
import { type AnalyticsClient, type AnalyticsService, openAnalyticsService } from './analyticsService';

const DEFAULT_HOST = 'https://us.i.posthog.com';

/** Sends nothing before a user is identified: until then the app does not know whether they have opted out. */
function createAnalyticsClient(service: AnalyticsService): AnalyticsClient {
  let user: Parameters<AnalyticsClient['identify']> | null = null;
  let optedOut = false;
  let hasReportedOpening = false;
  /** The first screen is shown before the user is known. */
  let currentScreen: string | null = null;

  const allowed = () => (user && !optedOut ? service : null);
  const introduceUser = () => {
    if (!user || optedOut) return;
    service.identify(...user);
    if (hasReportedOpening) return;
    hasReportedOpening = true;
    service.capture('Application Opened');
    if (currentScreen !== null) service.screen(currentScreen);
  };
  watchAppState((active) =>
    allowed()?.capture(active ? 'Application Became Active' : 'Application Backgrounded'),
  );

  return {
    identify(...identity) {
      user = identity;
      introduceUser();
    },
    capture: (event, properties) => allowed()?.capture(event, properties),
    screen(name) {
      currentScreen = name;
      allowed()?.screen(name);
    },
    reset() {
      user = null;
      service.reset();
    },
    optOut() {
      optedOut = true;
      service.dropQueued();
    },
    optIn() {
      if (!optedOut) return;
      optedOut = false;
      introduceUser();
    },
  };
}

function openConfiguredService(): AnalyticsService | null {
  const { postHogKey } = config;
  if (!currentEditionNetwork.telemetryEnabled || typeof postHogKey !== 'string' || !postHogKey) return null;
  return openAnalyticsService(postHogKey, buildSetting('NORVO_ANALYTICS_URL') || DEFAULT_HOST);
}

const service = openConfiguredService();

/** Null in editions without telemetry and in builds without an analytics project. */
export const tracking = service && createAnalyticsClient(service);

export const AnalyticsProvider = service?.Provider ?? Fragment;
