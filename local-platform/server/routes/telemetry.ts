/*
 * Checks batches of events from signed-in clients, appends them to the shared `clientEvents` list
 * in their order, and answers with the number taken.
 */
import { ClientEventBatchSchema } from '../clientEvents';
import { checked, json, type Route } from '../http';
import type { Services } from '../services';

export function telemetryRoutes({ clientEvents }: Services): Route[] {
  return [
    {
      method: 'POST',
      path: '/v1/client-events',
      signedIn: ({ body }) => {
        const { events } = checked(ClientEventBatchSchema, body);
        clientEvents.push(...events);
        return json({ accepted: events.length });
      },
    },
  ];
}
