/** Keeps sessions that the user deleted or archived on this device from coming back with a list that is behind. */
export class SessionVisibilityGuard {
  private readonly deletedSessionIds = new Set<string>();
  private readonly archivedSessionIds = new Set<string>();

  markDeleted(sessionId: string): void {
    this.deletedSessionIds.add(sessionId);
  }

  markArchived(sessionId: string): void {
    this.archivedSessionIds.add(sessionId);
  }

  markUnarchived(sessionId: string): void {
    this.archivedSessionIds.delete(sessionId);
  }

  accepts(sessionId: string): boolean {
    return !this.deletedSessionIds.has(sessionId) && !this.archivedSessionIds.has(sessionId);
  }
}

export const sessionVisibilityGuard = new SessionVisibilityGuard();
