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
  /** This device had no connection, so the call was never sent. */
  | 'unsent'
  /** This device's own connection dropped during the call. */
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

/** Begins the message of every `UnansweredChange`, so that it is recognised after an operation has turned it into a text. */
const NO_ANSWER = 'No answer came, so it may have been done: ';

/** A change that may have been made, or may still be made. Nobody may call it a failure, nor send it again unasked. */
export class UnansweredChange extends RpcError {
  constructor(cause: unknown) {
    const text = errorText(cause);
    super(
      rpcErrorKind(cause) ?? 'disconnected',
      text.includes(NO_ANSWER) ? text : NO_ANSWER + text,
      cause instanceof Error ? { cause } : undefined,
    );
  }
}

/** Whether the failure, or the text that an operation has made of it, leaves open if a change was made. */
export function isUnansweredChange(failure: unknown): boolean {
  return failure instanceof UnansweredChange || errorText(failure).includes(NO_ANSWER);
}

type Signs = readonly (readonly [RpcErrorKind, RegExp])[];

/** What a machine refuses may quote the transport's messages, so that these must be the whole text. */
const SIGNS_IN_REFUSALS: Signs = [
  ['machine-offline', /^(?:Error: )?Target machine is offline: /],
  ['machine-not-connected', /^(?:Error: |Local RPC failed: )*RPC method not available\.?$/i],
  ['machine-disconnected', /^(?:Error: |Local RPC failed: )*Target socket disconnected\.?$/i],
  ['unknown-method', /unknown\s+method/i],
  ['no-handler', /No handler registered|handler not registered/i],
  [
    'unsent',
    /^(?:Error: )?(?:Socket not connected|Server unavailable|Session RPC identity retired before dispatch)$/i,
  ],
  [
    'disconnected',
    /^(?:Error: )?(?:socket has been disconnected|RPC source retired\b.*|Session RPC identity retired\b.*|transport close)$/i,
  ],
  [
    'timeout',
    /^(?:Error: )?(?:operation has timed out|RPC request timed out after\b.*|RPC call timed out: \S+|(?:Request |ping )?timeout|(?:(?:The |Network )?request )?timed out\.?|[^\n]{1,60} timed out after \d+ms)$/i,
  ],
];

/** The relay, daemons and deadlines put words of their own around these. */
const SIGNS_IN_FAILURES: Signs = [
  ['machine-offline', /Target machine is offline: /],
  ['machine-not-connected', /RPC method not available/i],
  ['machine-disconnected', /Target socket disconnected/i],
  ['unknown-method', /unknown\s+method/i],
  ['no-handler', /No handler registered|handler not registered/i],
  ['unsent', /socket not connected|server unavailable|identity retired before dispatch/i],
  ['disconnected', /socket has been disconnected|source retired|identity retired|transport close/i],
  ['timeout', /timeout|timed out/i],
];

/** How the host of the daemon beside the app says that the daemon went away during a call. */
const DAEMON_LOST =
  /^(?:[^\n]{0,30}\b(?:daemon|pipe|socket)\b[^\n]{0,10}\b)?(?:broken pipe|connection (?:aborted|closed|reset)|unexpected (?:eof|end of file))\b[^\n]{0,60}$/i;

/** The error for what a machine has refused with this text. */
export function refusalError(text: string): RpcError {
  if (isUnansweredChange(text)) return new UnansweredChange(text);
  return new RpcError(kindOfText(text, SIGNS_IN_REFUSALS) ?? 'refused', text);
}

/** The error for a call that failed with this text, at the machine or on the way to it. */
export function failedCallError(text: string): RpcError {
  return new RpcError(kindOfText(text, SIGNS_IN_FAILURES) ?? 'refused', text);
}

/** The error for a failed call to the daemon beside the app, whose host rejects with plain text or a plain error. */
export function asRpcError(failure: unknown): RpcError {
  if (failure instanceof RpcError) return failure;
  const text = errorText(failure);
  return DAEMON_LOST.test(text) ? new RpcError('disconnected', text) : refusalError(text);
}

/** Null for an error that doesn't come from a call. */
export function rpcErrorKind(error: unknown): RpcErrorKind | null {
  return error instanceof RpcError ? error.kind : kindOfText(errorText(error), SIGNS_IN_FAILURES);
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

/** The call was sent, and its answer was lost: the machine may have run the operation. */
export const mayHaveRun = ofKind('machine-disconnected', 'disconnected', 'timeout');

/** What a failed change that must not be sent again is to its caller. */
export function asChangeFailure(error: unknown): unknown {
  return mayHaveRun(error) ? new UnansweredChange(error) : error;
}

/** The connection failed, before or after the call was sent. */
export const isTransientSocketFailure = ofKind('unsent', 'machine-disconnected', 'disconnected', 'timeout');

/** Nobody who could run the operation has received it. */
export const isUndelivered = ofKind(
  'machine-offline',
  'machine-not-connected',
  'unsent',
  'unknown-method',
  'no-handler',
);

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
