/** The rules of calls to machines and sessions: how they are addressed, what answers and failures mean. */
import { z } from 'zod';
import { isJsonObject } from '@/utils/json';
import { numberOrNull, optionalFlag, optionalText } from '@/utils/lenient';
import { failedCallError, RpcError } from '@/utils/rpcError';

/** What "rpc-call" carries to the relay. */
export type RpcCallRecord = {
  /** The machine or session, a colon and the operation. */
  method: string;
  params: unknown;
  /** The machine that must answer. */
  targetMachineId?: string;
  /** Paths of the answer that the relay leaves out. */
  omit?: readonly string[];
  where?: RpcListFilter;
  /** Names the answer that the app has cached. */
  cond?: { etag: string | null };
};

/** Of the list at `path` the relay keeps the elements whose field `key` has one of the values. */
export type RpcListFilter = { path: string; key: string; values: readonly unknown[] };

const RpcAcknowledgementSchema = z
  .object({
    ok: z.boolean().catch(false),
    result: z.unknown().optional(),
    error: optionalText,
    message: optionalText,
    /** "machine-offline" when the server knows that the machine is offline. */
    code: optionalText,
    lastActiveAt: numberOrNull,
    /** Identifies the answer. With `notModified`, it is the one that the call named. */
    etag: optionalText,
    notModified: optionalFlag,
  })
  .catch({ ok: false, result: undefined, lastActiveAt: null });

export type RpcAcknowledgement = z.infer<typeof RpcAcknowledgementSchema>;

const MACHINE_ID_PREFIX = 'norvo-';

export function hasScopePrefix(scopeId: string, method: string): boolean {
  return method.startsWith(`${scopeId}:`);
}

/** The name under which a call travels: the machine or session, a colon and the operation. */
export function scopeMethod(scopeId: string, method: string): string {
  return hasScopePrefix(scopeId, method) ? method : `${scopeId}:${method}`;
}

export function operationName(method: string): string {
  return method.slice(method.lastIndexOf(':') + 1);
}

/** A session's id may begin with that of its machine. */
export function normalizeSessionRpcId(id: string): { sessionId: string; embeddedMachineId: string | null } {
  const colon = id.indexOf(':');
  const carriesMachine = id.startsWith(MACHINE_ID_PREFIX) && colon > 0 && colon < id.length - 1;
  return carriesMachine
    ? { sessionId: id.slice(colon + 1), embeddedMachineId: id.slice(0, colon) }
    : { sessionId: id, embeddedMachineId: null };
}

export function readRpcAcknowledgement(acknowledgement: unknown): RpcAcknowledgement {
  return RpcAcknowledgementSchema.parse(acknowledgement);
}

/** The failure of a call that the relay or the machine refused. */
export function refusalOfCall({ code, error, message }: RpcAcknowledgement, method: string): RpcError {
  const text = error || message || `RPC call failed: ${method}`;
  return code === 'machine-offline' ? new RpcError(code, text) : failedCallError(text);
}

/** Machines answer with plain values, with the text of a JSON value, or with one in an envelope. */
export function readPlainAnswer(answer: unknown): unknown {
  if (typeof answer === 'string') return /^\s*[{[]/.test(answer) ? parsedOrText(answer) : answer;
  if (!isJsonObject(answer) || answer.t !== 'plaintext') return answer;
  return typeof answer.c === 'string' ? parsedOrText(answer.c) : answer.c;
}

export function normalizeRelayedAnswer(answer: unknown): unknown {
  if (!isJsonObject(answer) || answer.t !== 'encrypted') return readPlainAnswer(answer);
  return typeof answer.c === 'string' ? answer.c : null;
}

/** The default answer while neither a daemon nor the server can be reached; undefined for most operations. */
export function offlineMachineAnswer(method: string): unknown {
  switch (method) {
    case 'list-agents':
      return { agents: [] };
    case 'list_available_vendors': {
      const all = {
        setModel: true,
        setPermissionMode: true,
        setSandboxPolicy: true,
        abort: true,
        compact: true,
      };
      return [
        { name: 'norvo', available: true, capabilities: { ...all, setPermissionMode: false } },
        { name: 'claude', available: true, capabilities: all },
        { name: 'codex', available: false, capabilities: { ...all, setModel: false, compact: false } },
      ];
    }
    default:
      return undefined;
  }
}

function parsedOrText(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
