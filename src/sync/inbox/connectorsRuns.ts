/**
 * Keeps the refreshes of the connectors store in order. They are numbered as they begin: what an older one learned never
 * replaces what a newer one has written, and after a sign-out none that is under way writes anything.
 */
import { registerConnectorsMemoryPurge } from '../cache/connectorsCache';

let newestRun = 0;
/** This run and those before it belong to an account that is gone. */
let lastEndedRun = 0;
/** The run that wrote each piece of data. */
const writers = new Map<string, number>();

export function beginRun(): number {
  newestRun += 1;
  return newestRun;
}

export function isEnded(run: number): boolean {
  return run <= lastEndedRun;
}

export function mayWrite(run: number, data: string): boolean {
  return !isEnded(run) && run >= (writers.get(data) ?? 0);
}

/** True when the run may write this piece of data; it then counts as written by it. */
export function claimWrite(run: number, data: string): boolean {
  if (!mayWrite(run, data)) return false;
  writers.set(data, run);
  return true;
}

export function onConnectorsPurged(forget: () => void): void {
  registerConnectorsMemoryPurge(() => {
    lastEndedRun = newestRun;
    writers.clear();
    forget();
  });
}
