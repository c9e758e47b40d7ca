/** Keeps loads of the newest page away from a session while the user is being led to one of its older messages. */
import type { SessionMessages } from '../../store/types';

export class AnchorJumpGuard {
  /** Loads around a message that are on their way. */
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

  /** A load of the newest page was kept away. */
  defer(sessionId: string): void {
    this.deferred.add(sessionId);
  }

  /** Whether there is a load to make up for; it is forgotten with that. */
  takeDeferred(sessionId: string): boolean {
    return !this.active(sessionId) && this.deferred.delete(sessionId);
  }
}

/**
 * How to make up for a load that was kept away: "load" where nothing was loaded, "reconcile" where the window ends at the
 * newest message, and "skip" where the user still looks at older ones.
 */
export function deferredReconcileAction(
  record: Pick<SessionMessages, 'isLoaded' | 'hasNewerMessages'> | undefined,
  deferred: boolean,
): 'load' | 'reconcile' | 'skip' {
  if (!record?.isLoaded) return 'load';
  return deferred && !record.hasNewerMessages ? 'reconcile' : 'skip';
}
