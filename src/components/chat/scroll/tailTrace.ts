/**
 * Records why a phone's chat list scrolled. It records nothing until a debugger installs the ring:
 * `globalThis.norvoTailTrace = []`.
 */

export const TAIL_TRACE_CAPACITY = 4000;

type TraceEvent = { kind: string } & Record<string, string | number | boolean | null>;

declare global {
  var norvoTailTrace: (TraceEvent & { t: number; seq: number })[] | undefined;
}

export function tailTrace(event: TraceEvent): void {
  const ring = globalThis.norvoTailTrace;
  if (!ring) return;
  ring.push({ ...event, t: Date.now(), seq: (ring.at(-1)?.seq ?? 0) + 1 });
  if (ring.length > TAIL_TRACE_CAPACITY) ring.shift();
}
