/** Faults by HTTP: GET shows those in force, POST takes a command, DELETE ends them all. */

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
        // The restart cuts every connection, this one included.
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
