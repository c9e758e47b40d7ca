import { json, type Route } from '../http';
import type { Services } from '../services';

export function machineRoutes({ machines }: Services): Route[] {
  return [
    { method: 'GET', path: '/v1/machines', signedIn: (_, userId) => json(machines.rows(userId)) },
    {
      method: 'DELETE',
      path: '/v1/machines/{id}',
      signedIn: ({ param }, userId) =>
        machines.remove(userId, param('id'))
          ? json({ success: true })
          : // A client shows this text as it is.
            { status: 404, body: 'Machine not found' },
    },
  ];
}
