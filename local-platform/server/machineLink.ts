/** The server's line to the account's machine: what it lists of it, the calls it relays and the news it passes on. */
import { z } from 'zod';
import {
  type ClientPush,
  type LocalMachine,
  type MachineRow,
  type OfferBytes,
  OperationError,
  type RecordStore,
  type StartMachine,
  UNKNOWN_OPERATION,
} from '../contract';
import type { Faults } from './faults';
import type { Pushes } from './pushes';
import { trimResult } from './trimResult';

export type LocalListener = (channel: string, payload: unknown) => void;

export type MachineLink = Awaited<ReturnType<typeof connectMachine>>;

type CallAnswer =
  | { ok: true; result: unknown }
  | { ok: false; error: string; code?: 'machine-offline'; lastActiveAt?: number };

const CallSchema = z.object({
  /** The scope, a colon and the operation's name. */
  method: z.string(),
  params: z.record(z.string(), z.unknown()).nullish(),
  targetMachineId: z.string().nullish(),
  omit: z.array(z.string()).optional(),
  where: z.object({ path: z.string(), key: z.string(), values: z.array(z.unknown()) }).optional(),
});

const MetadataChangeSchema = z.object({
  machineId: z.string(),
  metadata: z.string(),
  expectedVersion: z.number(),
});

const NOT_AVAILABLE: CallAnswer = { ok: false, error: UNKNOWN_OPERATION };

export async function connectMachine(options: {
  startMachine: StartMachine;
  store: RecordStore;
  folder: string;
  withLongConversations: boolean;
  ownerId: string;
  pushes: Pushes;
  relay: OfferBytes;
  faults: Faults;
  onLocalEvent: LocalListener;
  log: (line: string) => void;
}) {
  const { startMachine, store, folder, withLongConversations, ownerId, pushes, faults, onLocalEvent, log } =
    options;
  /** Taken off the account; its daemon signs on again when it starts. */
  let removed = false;
  const connected = () => !removed && faults.standing.machineOfflineSince === null;

  const push: ClientPush = {
    update: (body) => connected() && pushes.update(ownerId, body),
    ephemeral: (payload) => connected() && pushes.send(ownerId, 'ephemeral', payload),
    session: (event, payload) => connected() && pushes.send(ownerId, event, payload),
    local: onLocalEvent,
  };
  const machine: LocalMachine = await startMachine({
    store,
    folder,
    push,
    relay: options.relay,
    withLongConversations,
    log,
  });

  const rows = (userId: string): MachineRow[] => {
    if (userId !== ownerId || removed) return [];
    const offlineSince = faults.standing.machineOfflineSince;
    // The server knows a machine's last sign of life from the line itself.
    return [{ ...machine.row(), active: offlineSince === null, activeAt: offlineSince ?? Date.now() }];
  };

  return {
    machine,
    rows,

    /** Never fails: a failure is an answer. */
    async call(userId: string, request: unknown): Promise<CallAnswer> {
      const parsed = CallSchema.safeParse(request);
      if (!parsed.success) return { ok: false, error: `Invalid call: ${parsed.error.issues[0]?.message}` };
      const { method: scoped, params, targetMachineId, ...trim } = parsed.data;
      const [scope = '', method = ''] = scoped.split(/:(.*)/s);

      const [row] = rows(userId);
      const reached = scope === machine.id || machine.ownsSession(scope);
      if (!row || !reached || (targetMachineId && targetMachineId !== machine.id)) {
        log(`No machine answers for ${scoped}`);
        return NOT_AVAILABLE;
      }
      if (!row.active) {
        return {
          ok: false,
          error: 'Machine is offline',
          code: 'machine-offline',
          lastActiveAt: row.activeAt,
        };
      }

      const planned = await faults.takeAnswer(method);
      if (planned?.error !== undefined) return { ok: false, error: planned.error };
      if (planned?.body !== undefined) return { ok: true, result: planned.body };
      try {
        const result = await machine.call({ scope, method, params: params ?? {} });
        return { ok: true, result: trimResult(result ?? null, trim) };
      } catch (error) {
        if (!(error instanceof OperationError))
          log(`${method} failed: ${error instanceof Error ? error.stack : error}`);
        else if (error.message === UNKNOWN_OPERATION)
          log(`The machine does not know the operation ${method}`);
        return { ok: false, error: error instanceof Error ? error.message : String(error) };
      }
    },

    changeMetadata(userId: string, request: unknown) {
      const parsed = MetadataChangeSchema.safeParse(request);
      const [row] = rows(userId);
      if (!parsed.success || row?.id !== parsed.data.machineId)
        return { result: 'error', message: 'Machine not found' };
      const mismatch = row.metadataVersion !== parsed.data.expectedVersion;
      const { metadata, metadataVersion: version } = mismatch
        ? row
        : machine.setMetadata(parsed.data.metadata);
      if (!mismatch) {
        pushes.update(userId, {
          t: 'update-machine',
          machineId: machine.id,
          metadata: { version, value: metadata },
        });
      }
      return { result: mismatch ? 'version-mismatch' : 'success', version, metadata };
    },

    remove(userId: string, machineId: string): boolean {
      if (rows(userId)[0]?.id !== machineId) return false;
      removed = true;
      return true;
    },

    /** Tells the owner's clients whether the machine is there. */
    announce(): void {
      const [row] = rows(ownerId);
      if (!row) return;
      const { id, active, activeAt } = row;
      pushes.send(ownerId, 'ephemeral', { type: 'machine-activity', id, active, activeAt });
    },
  };
}
