import { json, Refusal, type Route } from '../http';
import type { Services } from '../services';

export function machineRoutes({ machines }: Services): Route[] {
  /** Of the account's own machine. */
  const rowOf = (userId: string, machineId: string) => {
    const row = machines.rows(userId).find(({ id }) => id === machineId);
    if (!row) throw new Refusal(404, { error: 'Machine not found', code: 'NotFound' });
    return row;
  };

  return [
    {
      method: 'GET',
      path: '/v1/machines/{id}/update',
      signedIn: ({ param }, userId) => {
        rowOf(userId, param('id'));
        return json(machines.machine.hostUpdate());
      },
    },
    {
      method: 'POST',
      path: '/v1/machines/{id}/update',
      signedIn: ({ param }, userId) => {
        if (!rowOf(userId, param('id')).active) {
          throw new Refusal(409, { error: 'The machine is offline.', code: 'MachineOffline' });
        }
        if (!machines.machine.startHostUpdate()) {
          throw new Refusal(409, { error: 'There is no update to start.', code: 'NothingToUpdate' });
        }
        return json({ success: true });
      },
    },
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
