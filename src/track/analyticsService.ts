/** Carries events to the analytics service. Browsers post each one as it comes, which needs no library. */
import type { ReactNode } from 'react';
import { publicFetch } from '@/net/publicFetch';

type AnalyticsProperties = Readonly<Record<string, string | number | boolean>>;

export type AnalyticsClient = {
  identify(userId: string, properties?: AnalyticsProperties): void;
  capture(event: string, properties?: AnalyticsProperties): void;
  screen(name: string): void;
  reset(): void;
  optOut(): void;
  optIn(): void;
};

/** Sends nothing by itself: only what it is handed. */
export type AnalyticsService = Omit<AnalyticsClient, 'optOut' | 'optIn'> & {
  /** Forgets the events that have not left yet. */
  dropQueued(): void;
  Provider(props: { children: ReactNode }): ReactNode;
};

export function openAnalyticsService(projectKey: string, host: string): AnalyticsService {
  let userId: string | null = null;
  const post = (event: string, properties: object = {}) => {
    const timestamp = new Date().toISOString();
    publicFetch(`${host}/i/v0/e/`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ api_key: projectKey, distinct_id: userId, event, properties, timestamp }),
    }).catch(() => {
      // A lost event is not worth a retry.
    });
  };
  return {
    identify(id, properties) {
      userId = id;
      post('$identify', { $set: properties });
    },
    capture: post,
    screen: (name) => post('$screen', { $screen_name: name }),
    reset() {
      userId = null;
    },
    dropQueued() {},
    Provider: ({ children }) => children,
  };
}
