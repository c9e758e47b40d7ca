/** Defers loads of a session's newest page while the user is being taken to one of its older messages. */
import type { SessionMessages } from '../../store/types';

export class AnchorJumpGuard {
  /** How many loads around a message are running for each session. */
  private readonly loads = new Map<string, number>();
  private readonly deferred = new Set<string>();

  constructor(private readonly jumpHoldsTail: (sessionId: string) => boolean) {}

  active(sessionId: string): boolean {
    return this.anchorInFlight(sessionId) || this.jumpHoldsTail(sessionId);
  }

  anchorInFlight(sessionId: string): boolean {
    return this.loads.has(sessionId);
  }

  begin(sessionId: string): void {
    this.loads.set(sessionId, (this.loads.get(sessionId) ?? 0) + 1);
  }

  end(sessionId: string): void {
    const left = (this.loads.get(sessionId) ?? 0) - 1;
    if (left > 0) this.loads.set(sessionId, left);
    else this.loads.delete(sessionId);
  }

  /** Notes that a load of the newest page was deferred. */
  defer(sessionId: string): void {
    this.deferred.add(sessionId);
  }

  /** Whether a deferred load has to be made up for now. If so, the note is cleared. */
  takeDeferred(sessionId: string): boolean {
    return !this.active(sessionId) && this.deferred.delete(sessionId);
  }
}

/**
 * How to make up for a deferred load: "load" if nothing was loaded, "reconcile" if the window ends at the newest
 * message, and "skip" if the user is still looking at older ones.
 */
export function deferredReconcileAction(
  record: Pick<SessionMessages, 'isLoaded' | 'hasNewerMessages'> | undefined,
  deferred: boolean,
): 'load' | 'reconcile' | 'skip' {
  if (!record?.isLoaded) return 'load';
  return deferred && !record.hasNewerMessages ? 'reconcile' : 'skip';
}
