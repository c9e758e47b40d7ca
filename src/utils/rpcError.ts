/**
 * Why a call to a machine failed. The transport gives each failure its kind, so that nobody has to guess the cause from
 * the words: a refusal may quote any of them.
 */
import { errorText } from './errorText';

export type RpcErrorKind =
  /** The server knows that the machine is offline, so another try is useless. */
  | 'machine-offline'
  /** The server has no connection to the machine, which may be starting. */
  | 'machine-not-connected'
  /** The machine's connection dropped during the call. It may have run the operation, as after the next two kinds. */
  | 'machine-disconnected'
  /** This device's own connection dropped. */
  | 'disconnected'
  | 'timeout'
  /** The daemon is older than the operation. */
  | 'unknown-method'
  /** The daemon is older than the operation, or the session for which it was meant is asleep. */
  | 'no-handler'
  /** The machine has refused, with the reason as its message. */
  | 'refused';

/** Keeps the name `Error`: `String(error)` is shown, stored and compared in places. */
export class RpcError extends Error {
  constructor(
    readonly kind: RpcErrorKind,
    message: string,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

type Signs = readonly (readonly [RpcErrorKind, RegExp])[];

/**
 * Messages of the relay, of daemons and of the transport. Where a refusal could contain the same words, the pattern
 * must match the whole text.
 */
const OWN_WORDS: Signs = [
  ['machine-offline', /^(?:Error: )?Target machine is offline: /],
  ['machine-not-connected', /RPC method not available/i],
  ['machine-disconnected', /Target socket disconnected/i],
  ['unknown-method', /unknown\s+method/i],
  ['no-handler', /No handler registered|handler not registered/i],
  [
    'disconnected',
    /^(?:Error: )?(?:Socket not connected|socket has been disconnected|RPC source retired\b.*|Session RPC identity retired\b.*|Server unavailable|transport close)$/i,
  ],
  [
    'timeout',
    /^(?:Error: )?(?:operation has timed out|RPC request timed out after\b.*|RPC call timed out: \S+|(?:Request |ping )?timeout|(?:(?:The |Network )?request )?timed out\.?|[^\n]{1,60} timed out after \d+ms)$/i,
  ],
];

/** Messages of failures other than a call's own, such as a deadline's. */
const OTHER_WORDS: Signs = [
  ['disconnected', /socket not connected|socket has been disconnected|source retired|transport close/i],
  ['timeout', /timeout|timed out/i],
];

/** The error for a call that was refused with this text, by the machine or on the way. */
export function refusalError(text: string): RpcError {
  return new RpcError(kindOfText(text, OWN_WORDS) ?? 'refused', text);
}

/** The error for a failed call to the daemon beside the app, whose host rejects with plain text or a plain error. */
export function asRpcError(failure: unknown): RpcError {
  return failure instanceof RpcError ? failure : refusalError(errorText(failure));
}

/** Null for an error that doesn't come from a call. */
export function rpcErrorKind(error: unknown): RpcErrorKind | null {
  if (error instanceof RpcError) return error.kind;
  const text = errorText(error);
  return kindOfText(text, OWN_WORDS) ?? kindOfText(text, OTHER_WORDS);
}

/** Also true for a refusal into which an operation has turned the failure. */
export const isMachineOfflineError = ofKind('machine-offline');

/**
 * The relay's answer for a machine whose daemon is not connected. A poll neither counts it as a failure nor goes on.
 */
export function isMachineNotConnectedError(error: unknown): boolean {
  return /^(?:Error: )?RPC method not available$/.test(errorText(error).trim());
}

/** The machine can't be reached now, and another try at once won't help. */
export function isMachineAwayError(error: unknown): boolean {
  return isMachineOfflineError(error) || isMachineNotConnectedError(error);
}

/** The machine may come back while the call is repeated. */
export const isRetryableRelayError = ofKind('machine-not-connected', 'machine-disconnected');

/** The answer was lost on the way: the machine may have run the operation. */
export const isTransientSocketFailure = ofKind('machine-disconnected', 'disconnected', 'timeout');

/** The relay's "not available" says nothing of the kind: the machine may just not be connected. */
export const isUnknownMethodError = ofKind('unknown-method');

/** The daemon runs, but nobody there knows the operation: the session may be asleep. */
export const isMissingHandlerError = ofKind('unknown-method', 'no-handler');

/** The machine can't run the operation, for whatever reason. */
export const isMissingMethodError = ofKind('machine-not-connected', 'unknown-method', 'no-handler');

function ofKind(...kinds: RpcErrorKind[]): (error: unknown) => boolean {
  return (error) => {
    const kind = rpcErrorKind(error);
    return kind !== null && kinds.includes(kind);
  };
}

function kindOfText(text: string, signs: Signs): RpcErrorKind | null {
  return signs.find(([, sign]) => sign.test(text))?.[0] ?? null;
}
