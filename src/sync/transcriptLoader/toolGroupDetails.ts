/** The full rows of opened tool groups, for the views that show them. */
import { toolGroupDetails } from '../sync';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import type { ToolGroupUnit } from './toolGroupDetailCache';

/** Rejects if the machine did not return the rows. */
export function loadToolGroupDetails(
  sessionId: string,
  units: readonly ToolGroupUnit[],
): Promise<DisplayMessage[]> {
  return toolGroupDetails.load(sessionId, units);
}

/** What is still here of the rows. */
export function loadedToolGroupDetails(sessionId: string, units: readonly ToolGroupUnit[]): DisplayMessage[] {
  return toolGroupDetails.loaded(sessionId, units);
}

/** Called when a group is folded again. */
export function releaseToolGroupDetails(): void {
  toolGroupDetails.release();
}
