/** The full rows of opened tool groups, for the views that show them. */
import { installEnginePort } from '../store/enginePort';
import { sync } from '../sync';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import { ToolGroupDetailCache, type ToolGroupUnit } from './toolGroupDetailCache';

const details = new ToolGroupDetailCache(sync.loadSessionMessageDetails);

/** Fails when a machine did not give the rows. */
export function loadToolGroupDetails(
  sessionId: string,
  units: readonly ToolGroupUnit[],
): Promise<DisplayMessage[]> {
  return details.load(sessionId, units);
}

/** A group was folded again. */
export function releaseToolGroupDetails(): void {
  details.release();
}

export function clearToolGroupDetailsForSession(sessionId: string): void {
  details.clearSession(sessionId);
}

installEnginePort({ clearToolGroupDetailsForSession });
