import { systemClock } from '@/utils/clock';

/** How long a machine may still list a session that it has agreed to end. */
const ENDING_MS = 10_000;

/** Keeps sessions that the user deleted or archived on this device from coming back with a list that is behind. */
export class SessionVisibilityGuard {
  private readonly deletedSessionIds = new Set<string>();
  /** By the session's id: when it was archived. */
  private readonly archivedSessionIds = new Map<string, number>();

  markDeleted(sessionId: string): void {
    this.deletedSessionIds.add(sessionId);
  }

  markArchived(sessionId: string): void {
    this.archivedSessionIds.set(sessionId, systemClock.now());
  }

  markUnarchived(sessionId: string): void {
    this.archivedSessionIds.delete(sessionId);
  }

  /** Call this for a session that a machine reports when asked after the removal: another device may have restored it. */
  noteReported(sessionId: string): void {
    if (this.mayBeRestored(sessionId)) this.markUnarchived(sessionId);
  }

  /** Whether a session that was archived here, and has had the time to end, can only be in use if it was restored. */
  mayBeRestored(sessionId: string): boolean {
    const archivedAt = this.archivedSessionIds.get(sessionId);
    return archivedAt !== undefined && systemClock.now() - archivedAt >= ENDING_MS;
  }

  accepts(sessionId: string): boolean {
    return !this.deletedSessionIds.has(sessionId) && !this.archivedSessionIds.has(sessionId);
  }
}

export const sessionVisibilityGuard = new SessionVisibilityGuard();
