/** The product-analytics client: who uses the app, which screens they see, and a few named events. */
import { config } from '@/config/appConfig';
import { currentEditionNetwork } from '@/config/editions';
import { publicFetch } from '@/net/publicFetch';
import { watchAppState } from '@/platform/appState';

const ANALYTICS_URL = 'https://us.i.posthog.com/i/v0/e/';

type AnalyticsProperties = Readonly<Record<string, unknown>>;

export type AnalyticsClient = {
  identify(userId: string, properties?: AnalyticsProperties): void;
  capture(event: string, properties?: AnalyticsProperties): void;
  screen(name: string): void;
  reset(): void;
  optOut(): void;
  optIn(): void;
};

/** Sends nothing before a user is identified: until then the app does not know whether they have opted out. */
export function createAnalyticsClient(
  projectKey: string,
  post: (event: AnalyticsProperties) => Promise<unknown>,
): AnalyticsClient {
  let userId: string | null = null;
  let optedOut = false;
  let hasReportedOpening = false;

  const capture = (event: string, properties: AnalyticsProperties = {}) => {
    if (userId === null || optedOut) return;
    const timestamp = new Date().toISOString();
    // A lost event is not worth a retry.
    post({ api_key: projectKey, distinct_id: userId, event, properties, timestamp }).catch(() => {});
  };

  return {
    identify(id, properties) {
      userId = id;
      capture('$identify', { $set: properties });
      if (!hasReportedOpening) capture('Application Opened');
      hasReportedOpening = true;
    },
    capture,
    screen: (name) => capture('$screen', { $screen_name: name }),
    reset() {
      userId = null;
    },
    optOut() {
      optedOut = true;
    },
    optIn() {
      optedOut = false;
    },
  };
}

function startAnalytics(): AnalyticsClient | null {
  const { postHogKey } = config;
  if (!currentEditionNetwork.telemetryEnabled || typeof postHogKey !== 'string' || !postHogKey) return null;
  const client = createAnalyticsClient(postHogKey, (event) =>
    publicFetch(ANALYTICS_URL, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(event),
    }),
  );
  watchAppState((active) =>
    client.capture(active ? 'Application Became Active' : 'Application Backgrounded'),
  );
  return client;
}

/** Null in editions without telemetry and in builds without an analytics project. */
export const tracking = startAnalytics();
