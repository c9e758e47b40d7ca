/**
 * The server's connection to one of the account's machines: its entry in the list, and the calls and events that the
 * server relays.
 */
import {
  type ClientPush,
  type LocalMachine,
  type MachineRow,
  OperationError,
  UNKNOWN_OPERATION,
} from '../contract';
import type { Faults } from './faults';
import type { LocalListener } from './machines';
import type { Pushes } from './pushes';
import { trimResult } from './trimResult';

export type MachineLink = Awaited<ReturnType<typeof connectMachine>>;

export type CallAnswer =
  | { ok: true; result: unknown }
  | { ok: false; error: string; code?: 'machine-offline'; lastActiveAt?: number };

export type MachineCall = {
  scope: string;
  method: string;
  params: Record<string, unknown>;
  trim: Parameters<typeof trimResult>[1];
};

/** Stores the time at which a machine was switched off. */
export type PowerRecord = { get(): number | null; set(offSince: number | null): void };

export async function connectMachine(options: {
  start: (push: ClientPush) => Promise<LocalMachine>;
  ownerId: string;
  pushes: Pushes;
  faults: Faults;
  /** The time at which the connection broke, for a machine that goes on working without it. */
  lineDownSince?: () => number | null;
  power?: PowerRecord;
  onLocalEvent?: LocalListener;
  log: (line: string) => void;
}) {
  const { start, ownerId, pushes, faults, lineDownSince, power, onLocalEvent = () => {}, log } = options;
  /** True once the machine was removed from the account. Its daemon registers again when it starts. */
  let removed = false;
  const offlineSince = () => power?.get() ?? lineDownSince?.() ?? null;
  const connected = () => !removed && offlineSince() === null;

  const push: ClientPush = {
    update: (body) => connected() && pushes.update(ownerId, body),
    ephemeral: (payload) => connected() && pushes.send(ownerId, 'ephemeral', payload),
    session: (event, payload) => connected() && pushes.send(ownerId, event, payload),
    local: onLocalEvent,
  };
  let machine = await start(push);
  // Start a machine once even if it is off, since the server lists the last state that it reported.
  if (power?.get()) await machine.close();

  const row = (): MachineRow | null => {
    if (removed) return null;
    const since = offlineSince();
    // The connection itself shows the server when the machine was last active.
    return { ...machine.row(), active: since === null, activeAt: since ?? Date.now() };
  };

  /** Tells the owner's clients whether the machine is online. */
  const announce = () => {
    const listed = row();
    if (!listed) return;
    const { id, active, activeAt } = listed;
    pushes.send(ownerId, 'ephemeral', { type: 'machine-activity', id, active, activeAt });
  };

  return {
    ownerId,
    get machine() {
      return machine;
    },
    row,
    announce,

    /** Never rejects: the answer contains any failure. */
    async call({ scope, method, params, trim }: MachineCall): Promise<CallAnswer> {
      const lastActiveAt = offlineSince();
      if (lastActiveAt !== null) {
        return { ok: false, error: 'Machine is offline', code: 'machine-offline', lastActiveAt };
      }
      const run = async (): Promise<CallAnswer> => {
        try {
          const result = await machine.call({ scope, method, params });
          return { ok: true, result: trimResult(result ?? null, trim) };
        } catch (error) {
          if (!(error instanceof OperationError))
            log(`${method} failed: ${error instanceof Error ? error.stack : error}`);
          else if (error.message === UNKNOWN_OPERATION)
            log(`The machine does not know the operation ${method}`);
          return { ok: false, error: error instanceof Error ? error.message : String(error) };
        }
      };
      return faults.answer(method, run, ({ error, body }) => {
        if (error !== undefined) return { ok: false, error };
        return body === undefined ? undefined : { ok: true, result: body };
      });
    },

    remove(): void {
      removed = true;
    },

    async switch(on: boolean): Promise<void> {
      if (!power || on === (power.get() === null)) return;
      if (on) {
        machine = await start(push);
        power.set(null);
        const { id, hostState, hostStateVersion } = machine.row();
        if (removed) {
          removed = false;
          push.update({ t: 'new-machine', machineId: id });
        }
        push.update({
          t: 'update-machine',
          machineId: id,
          hostState: { version: hostStateVersion, value: hostState },
          active: true,
          activeAt: Date.now(),
        });
      } else {
        power.set(Date.now());
        await machine.close();
      }
      announce();
    },

    async close(): Promise<void> {
      if (!power?.get()) await machine.close();
    },
  };
}
