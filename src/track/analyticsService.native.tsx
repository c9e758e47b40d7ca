/** On phones the service's own library batches the events, and keeps them on the device while it is offline. */
import { openKeyValueStore } from '@/platform/keyValueStore';
import type { AnalyticsService } from './analyticsService';

export function openAnalyticsService(projectKey: string, host: string): AnalyticsService {
  'use no memo';
  // Required here, so that a build without a project key never evaluates the library.
  const library: typeof import('posthog-react-native') = require('posthog-react-native');
  const store = openKeyValueStore('analytics');

  class Client extends library.PostHog {
    /** No option turns this request off, and it would leave before the user's opt-out is known. */
    override async reloadRemoteConfigAsync() {
      return undefined;
    }
  }

  const client = new Client(projectKey, {
    host,
    customStorage: { getItem: (key) => store.getString(key) ?? null, setItem: store.set },
    // The library's own would report the URL that opened the app, which may hold a sign-in code.
    captureAppLifecycleEvents: false,
    disableRemoteFeatureFlags: true,
  });

  return {
    identify: (userId, properties) => client.identify(userId, properties),
    capture: (event, properties) => client.capture(event, properties),
    screen: (name) => void client.screen(name),
    reset: () => client.reset(),
    dropQueued: () => client.setPersistedProperty(library.PostHogPersistedProperty.Queue, null),
    Provider: ({ children }) => (
      <library.PostHogProvider client={client} autocapture={false}>
        {children}
      </library.PostHogProvider>
    ),
  };
}
