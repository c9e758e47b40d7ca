/**
 * What this window knows of the native pane. The desktop host shows at most one, for one conversation; the browsers of
 * the others go on unseen.
 */
import { systemClock } from '@/utils/clock';
import { dismissedPaneOwners } from './paneAdmission';
import { isPaneOnOtherMachine } from './paneScopes';
import { getCefBrowserPaneState } from './paneStore';

/** How long the host may take to report the closing of a pane that the app itself has withdrawn. */
const EXPECTED_CLOSE_MS = 30_000;

export const nativePane = {
  isOpen: false,
  /** The conversation whose browser it shows. */
  owner: null as string | null,
  /** The newest opening that has not ended yet. */
  opening: null as Promise<void> | null,
  /** Incremented by everything that cancels a scheduled close. */
  closeGeneration: 0,
  /** Incremented by everything that cancels an activation under way. */
  activationGeneration: 0,
};

/** By conversation, until when the host's report that its pane was closed is ignored. */
const expectedCloses = new Map<string, number>();

export function forgetNativePane(): void {
  nativePane.isOpen = false;
  nativePane.owner = null;
}

/**
 * The host is about to report that this pane was closed, which is to be ignored. With `withdrawn` the app has only
 * removed the native view, and the mark expires; otherwise it lasts until the pane is opened again.
 */
export function expectNativeClose(sessionId: string, { withdrawn = false } = {}): void {
  expectedCloses.set(sessionId, withdrawn ? systemClock.now() + EXPECTED_CLOSE_MS : Number.POSITIVE_INFINITY);
}

/** True when the app itself had closed the pane. Each mark counts once. */
export function takeExpectedNativeClose(sessionId: string): boolean {
  const until = expectedCloses.get(sessionId);
  expectedCloses.delete(sessionId);
  return until !== undefined && systemClock.now() < until;
}

/** The pane is wanted again: an earlier close, by the user or by the app, no longer counts. */
export function forgetPaneClose(sessionId: string): void {
  dismissedPaneOwners.delete(sessionId);
  expectedCloses.delete(sessionId);
}

/** Only the pane of this computer's conversations can be drawn in this window. */
export function activeSessionIsOwnedByLocalMachine(): boolean {
  const { activeSessionId } = getCefBrowserPaneState();
  return !activeSessionId || !isPaneOnOtherMachine(activeSessionId);
}
