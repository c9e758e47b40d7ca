import { z } from 'zod';
import { type OfferFile, OperationError, type RecordStore } from '../../contract';
import type { AdjustableClock } from '../clock';
import type { DeviceTrust } from '../deviceTrust';
import type { MachineFolder } from '../files/folder';
import type { HostPlugins } from '../hostPlugins';
import type { MachineIdentity } from '../identity';
import type { Subscriptions } from '../subscriptions';
import type { TurnParts, Turns } from '../turns';

/** Everything that operations work with. */
export type MachineParts = TurnParts & {
  clock: AdjustableClock;
  store: RecordStore;
  identity: MachineIdentity;
  folder: MachineFolder;
  turns: Turns;
  trust: DeviceTrust;
  plugins: HostPlugins;
  subscriptions: Subscriptions;
  relay: OfferFile;
  roomsUrl: string;
};

/**
 * Runs an operation with its parameters, the session to which it was sent, if any, and whether the caller sits at this
 * computer.
 */
export type Operation = (
  params: Record<string, unknown>,
  sessionId: string | null,
  isOwner: boolean,
) => unknown;

/** One family of operations by name. */
export type Operations = Record<string, Operation>;

function read<S extends z.ZodType>(shape: S, params: Record<string, unknown>): z.output<S> {
  const result = shape.safeParse(params);
  if (result.success) return result.data;
  const [issue] = result.error.issues;
  throw new OperationError(`invalid parameter ${issue?.path.join('.')}: ${issue?.message}`);
}

export const operation =
  <S extends z.ZodType>(shape: S, run: (params: z.output<S>, isOwner: boolean) => unknown): Operation =>
  (params, _sessionId, isOwner) =>
    run(read(shape, params), isOwner);

/** An operation on one session: sent to the session itself, or to its machine with the session's id. */
export const sessionOperation =
  <S extends z.ZodType>(shape: S, run: (sessionId: string, params: z.output<S>) => unknown): Operation =>
  (params, scope) =>
    run(scope ?? read(z.object({ sessionId: z.string() }), params).sessionId, read(shape, params));

export const NO_PARAMS = z.object({});
