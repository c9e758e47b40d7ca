/*
 * Lists and removes the machines of the signed-in account, and reports or starts updates of their
 * hosts. Each call hands on the user's id together with the machine's id. The update routes share
 * one lookup that refuses an unknown machine, while removal relies on the result of
 * `machines.remove`.
 */
import { json, Refusal, type Route } from '../http';
import type { Services } from '../services';

export function machineRoutes({ machines }: Services): Route[] {
  const machineOf = (userId: string, machineId: string) => {
    const machine = machines.find(userId, machineId);
    if (!machine) throw new Refusal(404, { error: 'Machine not found', code: 'NotFound' });
    return machine;
  };

  return [
    {
      method: 'GET',
      path: '/v1/machines/{id}/update',
      signedIn: ({ param }, userId) => json(machineOf(userId, param('id')).hostUpdate()),
    },
    {
      method: 'POST',
      path: '/v1/machines/{id}/update',
      signedIn: ({ param }, userId) => {
        const machine = machineOf(userId, param('id'));
        // Checked before the start, so that an offline machine gets its own code and isn't asked
        // to update.
        if (!machines.isOnline(userId, machine.id)) {
          throw new Refusal(409, { error: 'The machine is offline.', code: 'MachineOffline' });
        }
        // This call both tries to start the update and tells whether there was one.
        if (!machine.startHostUpdate()) {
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
          : // Clients show this text unchanged.
            { status: 404, body: 'Machine not found' },
    },
  ];
}
