/**
 * The client's own record of its latest calls, in memory and bounded, so that a machine's daemon can fetch this side of a
 * problem for a diagnosis. Secrets are removed from everything that enters it.
 */
import { isJsonObject } from '@/utils/json';
import { createListeners } from '@/utils/listeners';
import { isTauri } from '@/utils/tauri';
import { mintActionId } from './actionIds';
import { estimateJsonPayloadBytes } from './payloadBytes';
import { operationName } from './rpcAnswers';
import { scrubClientMetadata, scrubClientString } from './scrub';

export const DEFAULT_CLIENT_RING_BYTES = 4 * 1024 * 1024;

const MIN_RING_BYTES = 4096;
const MIN_SPAN_BYTES = 64;
const MIN_UI_EVENT_BYTES = 48;
const MAX_ERROR_LENGTH = 160;

const REPORT_METHOD = 'diag-report-client-ring';
/** The calls that carry the record itself. */
const UNRECORDED_METHODS: ReadonlySet<string> = new Set([REPORT_METHOD, 'diag-bundle']);

/** A finished attempt of a call. */
export type TransportRpcObservation = {
  actionId: string;
  transport: 'local-ipc' | 'remote-socket';
  kind: 'machineRPC' | 'sessionRPC';
  /** The id of the machine or the session. */
  scopeId: string;
  method: string;
  durationMs: number;
  reqBytes: number;
  /** 0 for a failure. */
  respBytes: number;
  ok: boolean;
  errorCode?: string;
  /** As the caller gave them. */
  rawParams: unknown;
};

export type RpcSpan = Omit<TransportRpcObservation, 'rawParams'> & {
  /** Counts spans and interface events together. */
  seq: number;
  tsMs: number;
  argDigest: unknown;
};

export type UiEventRecord = {
  seq: number;
  tsMs: number;
  actionId?: string;
  category: string;
  name: string;
  detail?: unknown;
};

export type ClientSurface = 'desktop-tauri' | 'web-or-mobile';

export type ClientRingSnapshot = {
  schemaVersion: 'norvo.client-ring.v1';
  clientId: string;
  surface: ClientSurface;
  usedBytes: number;
  maxBytes: number;
  evictedCount: number;
  /** Oldest first, like the events. */
  rpcSpans: RpcSpan[];
  uiEvents: UiEventRecord[];
};

type Entry = { bytes: number; span?: RpcSpan; uiEvent?: UiEventRecord };

export class ClientFlightRecorder {
  private readonly maxBytes: number;
  private readonly clientId: string;
  private readonly surface: ClientSurface;
  /** Oldest first. */
  private entries: Entry[] = [];
  private usedBytes = 0;
  private evictedCount = 0;
  private seq = 0;

  constructor({
    maxBytes = DEFAULT_CLIENT_RING_BYTES,
    clientId = mintActionId('cli'),
    surface = isTauri() ? 'desktop-tauri' : 'web-or-mobile',
  }: { maxBytes?: number; clientId?: string; surface?: ClientSurface } = {}) {
    this.maxBytes = Math.max(maxBytes, MIN_RING_BYTES);
    this.clientId = clientId;
    this.surface = surface;
  }

  recordRpcSpan({ rawParams, errorCode, ...observation }: TransportRpcObservation): RpcSpan {
    const span: RpcSpan = {
      ...observation,
      seq: ++this.seq,
      tsMs: Date.now(),
      actionId: scrubClientString(observation.actionId),
      scopeId: scrubClientString(observation.scopeId),
      method: scrubClientString(observation.method),
      durationMs: wholeCount(observation.durationMs),
      reqBytes: wholeCount(observation.reqBytes),
      respBytes: wholeCount(observation.respBytes),
      ...(errorCode && { errorCode: scrubClientString(errorCode).slice(0, MAX_ERROR_LENGTH) }),
      argDigest: scrubClientMetadata(rawParams),
    };
    this.append({ span, bytes: Math.max(MIN_SPAN_BYTES, estimateJsonPayloadBytes(span)) });
    return span;
  }

  recordUiEvent(category: string, name: string, detail?: unknown, actionId?: string): UiEventRecord {
    const uiEvent: UiEventRecord = {
      seq: ++this.seq,
      tsMs: Date.now(),
      ...(actionId && { actionId: scrubClientString(actionId) }),
      category: scrubClientString(category),
      name: scrubClientString(name),
      ...(detail !== undefined && { detail: scrubClientMetadata(detail) }),
    };
    this.append({ uiEvent, bytes: Math.max(MIN_UI_EVENT_BYTES, estimateJsonPayloadBytes(uiEvent)) });
    return uiEvent;
  }

  /** Drops the oldest entries until the given number of bytes fits in, or none are left. */
  evictToFit(bytes: number): void {
    while (this.usedBytes + bytes > this.maxBytes) {
      const oldest = this.entries.shift();
      if (!oldest) return;
      this.usedBytes -= oldest.bytes;
      this.evictedCount += 1;
    }
  }

  snapshot(): ClientRingSnapshot {
    return {
      schemaVersion: 'norvo.client-ring.v1',
      clientId: this.clientId,
      surface: this.surface,
      usedBytes: this.usedBytes,
      maxBytes: this.maxBytes,
      evictedCount: this.evictedCount,
      rpcSpans: this.entries.flatMap(({ span }) => span ?? []),
      uiEvents: this.entries.flatMap(({ uiEvent }) => uiEvent ?? []),
    };
  }

  clear(): void {
    this.entries = [];
    this.usedBytes = 0;
    this.evictedCount = 0;
  }

  private append(entry: Entry): void {
    this.evictToFit(entry.bytes);
    this.entries.push(entry);
    this.usedBytes += entry.bytes;
  }
}

export const clientFlightRecorder = new ClientFlightRecorder();

const observers = createListeners<[observation: TransportRpcObservation]>('transport');

/** The observer is called for every attempt, with its original parameters. */
export function addTransportObserver(observer: (observation: TransportRpcObservation) => void): () => void {
  return observers.subscribe(observer);
}

export function notifyTransportRpcObservation(observation: TransportRpcObservation): void {
  if (!UNRECORDED_METHODS.has(operationName(observation.method))) {
    clientFlightRecorder.recordRpcSpan(observation);
  }
  observers.emit(observation);
}

/**
 * Answers a daemon's request for the record. Without `includeMobile`, only the client beside that daemon answers. Resolves
 * to whether a report was sent.
 */
export async function handleDiagPullClientRing(
  payload: unknown,
  rpc: (machineId: string, method: string, params: Record<string, unknown>) => Promise<unknown>,
  localMachineId: string | null,
): Promise<boolean> {
  const { machineId, includeMobile } = isJsonObject(payload) ? payload : {};
  const target = typeof machineId === 'string' && machineId ? machineId : localMachineId;
  if (!target || (target !== localMachineId && includeMobile !== true)) return false;
  const ring = clientFlightRecorder.snapshot();
  await rpc(target, REPORT_METHOD, { clientId: ring.clientId, surface: ring.surface, ring });
  return true;
}

function wholeCount(value: number): number {
  return Math.max(0, Math.round(value));
}
