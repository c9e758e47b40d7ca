/**
 * Decides whether a transcript request still owns its session when its answer arrives. A newer request of the session
 * takes it over, and so does everything that makes it another transcript: another account, machine or parent thread.
 */
import type { Session, StorageState } from '../../store/types';

/** The part of the store that says whose transcript a session shows. */
export type ScopeSource = {
  profile: Pick<StorageState['profile'], 'id'>;
  sessions: ReadonlyMap<string, Pick<Session, 'metadata' | 'ownerSessionId' | 'projection'>>;
};

/** An anchored load, the one around a message, keeps loads of the newest page away until it is released. */
export type TranscriptRequestKind = 'page' | 'explicit' | 'anchor';

/** Identifies the transcript that a session showed when some work on it began. */
export type TranscriptScope = { epoch: number; sessionEpoch: number; scope: string };

export type TranscriptScopeToken = TranscriptScope & { generation: number };

/** Identifies the transcript that a session shows. Null while its machine is unknown. */
export function canonicalReloadScope({ profile, sessions }: ScopeSource, sessionId: string): string | null {
  const session = sessions.get(sessionId);
  if (!session?.metadata?.machineId) return null;
  return JSON.stringify([
    profile.id,
    sessionId,
    session.metadata.machineId,
    session.ownerSessionId ?? null,
    session.projection?.lineage?.parentThreadId ?? null,
  ]);
}

export class TranscriptRequestScopes {
  private epoch = 0;
  private generation = 0;
  /** The generation of each session's newest request. */
  private readonly current = new Map<string, number>();
  private readonly sessionEpochs = new Map<string, number>();
  private readonly anchorHolds = new Set<string>();

  /** Invalidates the requests of one session, or of all. Nothing is requested again by itself. */
  invalidate(sessionId?: string): void {
    if (sessionId === undefined) {
      this.epoch++;
      this.current.clear();
      this.sessionEpochs.clear();
      this.anchorHolds.clear();
    } else {
      this.sessionEpochs.set(sessionId, this.sessionEpoch(sessionId) + 1);
      this.current.delete(sessionId);
      this.anchorHolds.delete(sessionId);
    }
  }

  /** For background work that concerns the account, whatever its sessions do. */
  captureEpoch(): number {
    return this.epoch;
  }

  ownsEpoch(epoch: number): boolean {
    return epoch === this.epoch;
  }

  /** For work that outlives its single requests: a load with its retries, a delayed reload. */
  captureScope(source: ScopeSource, sessionId: string): TranscriptScope | null {
    const scope = canonicalReloadScope(source, sessionId);
    return scope === null ? null : { epoch: this.epoch, sessionEpoch: this.sessionEpoch(sessionId), scope };
  }

  ownsScope(source: ScopeSource, sessionId: string, captured: TranscriptScope | null): boolean {
    return (
      captured !== null &&
      this.ownsEpoch(captured.epoch) &&
      captured.sessionEpoch === this.sessionEpoch(sessionId) &&
      captured.scope === canonicalReloadScope(source, sessionId)
    );
  }

  issue(
    source: ScopeSource,
    sessionId: string,
    kind: TranscriptRequestKind = 'page',
  ): TranscriptScopeToken | null {
    const captured = this.captureScope(source, sessionId);
    if (!captured || (kind === 'page' && this.holdsAnchor(sessionId))) return null;
    this.generation++;
    this.current.set(sessionId, this.generation);
    if (kind === 'anchor') this.anchorHolds.add(sessionId);
    return { ...captured, generation: this.generation };
  }

  owns(source: ScopeSource, sessionId: string, token: TranscriptScopeToken | null): boolean {
    return (
      token !== null &&
      token.generation === this.current.get(sessionId) &&
      this.ownsScope(source, sessionId, token)
    );
  }

  holdsAnchor(sessionId: string): boolean {
    return this.anchorHolds.has(sessionId);
  }

  releaseAnchor(sessionId: string): void {
    this.anchorHolds.delete(sessionId);
  }

  private sessionEpoch(sessionId: string): number {
    return this.sessionEpochs.get(sessionId) ?? 0;
  }
}
