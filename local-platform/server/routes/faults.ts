/** Faults over HTTP: GET returns the active ones, POST changes them, DELETE ends them all. */

import { FaultCommandSchema } from '../faults';
import { checked, json, type Route } from '../http';
import { refuseOtherPages } from '../origins';
import type { Services } from '../services';

export function faultRoutes({ faults }: Services): Route[] {
  return [
    { method: 'GET', path: '/faults', open: () => json(faults.standing) },
    {
      method: 'POST',
      path: '/faults',
      open: async ({ headers, body }) => {
        refuseOtherPages(headers);
        const { restart, ...command } = checked(FaultCommandSchema, body);
        await faults.cause(command);
        // The restart closes every connection, so the answer must be sent before.
        return { ...json(faults.standing), afterwards: () => restart && void faults.cause({ restart }) };
      },
    },
    {
      method: 'DELETE',
      path: '/faults',
      open: async ({ headers }) => {
        refuseOtherPages(headers);
        await faults.clear();
        return json(faults.standing);
      },
    },
  ];
}
