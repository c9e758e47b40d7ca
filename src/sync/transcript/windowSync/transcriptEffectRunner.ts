/**
 * Runs the state machines of all transcript windows: executes their effects, and dispatches the answers as events. A
 * failed fetch is dispatched too, and not retried here: the state machine fetches again when another event gives it a
 * reason.
 */
import type { PersistedRow } from '../records/persistedRows';
import { CatchUpBackoffGate } from './catchUpBackoffGate';
import { stepTranscriptSyncMachine } from './transcriptSyncMachine';
import {
  createInitialTranscriptSyncState,
  type TranscriptCatchUp,
  type TranscriptMutability,
  type TranscriptSyncEffectOf,
  type TranscriptSyncEvent,
  type TranscriptSyncState,
  type TranscriptWindowPage,
} from './transcriptSyncState';

export type HydratedRows = {
  ledgerEpoch: number;
  hydratedRows: readonly PersistedRow[];
  /** The rows belong to another epoch than the one that was expected. */
  epochMismatch: boolean;
};

export type TranscriptEffectPorts = {
  fetchWindow(
    sessionId: string,
    effect: TranscriptSyncEffectOf<'fetch-window'>,
  ): Promise<TranscriptWindowPage>;
  fetchCatchUp(
    sessionId: string,
    effect: TranscriptSyncEffectOf<'fetch-catch-up'>,
  ): Promise<TranscriptCatchUp>;
  hydrateEntries(sessionId: string, effect: TranscriptSyncEffectOf<'hydrate-entries'>): Promise<HydratedRows>;
  publishWindow(sessionId: string, effect: TranscriptSyncEffectOf<'publish-window'>): void;
  onHydratedRows?(sessionId: string, rows: readonly PersistedRow[], ledgerEpoch: number): void;
  setLiveSubscription?(sessionId: string, subscribed: boolean): void;
};

/** The window of one session, from its first event until it is forgotten. */
type SessionWindow = { readonly sessionId: string; state: TranscriptSyncState };

export class TranscriptEffectRunner {
  private readonly windows = new Map<string, SessionWindow>();

  constructor(
    private readonly port: TranscriptEffectPorts,
    private readonly catchUpGate = new CatchUpBackoffGate(),
  ) {}

  /** `mutability` applies to a session that has no state yet. */
  state(sessionId: string, mutability: TranscriptMutability = 'active_tail'): TranscriptSyncState {
    return this.windows.get(sessionId)?.state ?? createInitialTranscriptSyncState(mutability);
  }

  /**
   * Resolves once everything that the event has caused is handled. Effects without an answer are executed before this
   * returns, on which callers rely.
   */
  async dispatch(
    sessionId: string,
    event: TranscriptSyncEvent,
    mutability: TranscriptMutability = 'active_tail',
  ): Promise<void> {
    let session = this.windows.get(sessionId);
    if (!session) {
      session = { sessionId, state: createInitialTranscriptSyncState(mutability) };
      this.windows.set(sessionId, session);
    }
    await this.step(session, event);
  }

  /** Answers that are still on their way will be ignored. */
  forget(sessionId: string): void {
    this.windows.delete(sessionId);
    this.catchUpGate.forget(sessionId);
  }

  private async step(session: SessionWindow, event: TranscriptSyncEvent): Promise<void> {
    if (this.isForgotten(session)) return;
    const { sessionId } = session;
    const { nextState, effects } = stepTranscriptSyncMachine(session.state, event);
    session.state = nextState;
    for (const effect of effects) {
      // Synchronous effects must not be awaited, since that would let other code run in between.
      switch (effect.kind) {
        case 'set-live-subscription':
          this.port.setLiveSubscription?.(sessionId, effect.subscribed);
          break;
        case 'publish-window':
          this.port.publishWindow(sessionId, effect);
          break;
        case 'fetch-window':
          await this.fetchWindow(session, effect);
          break;
        case 'fetch-catch-up':
          await this.fetchCatchUp(session, effect);
          break;
        case 'hydrate-entries':
          await this.hydrateEntries(session, effect);
          break;
      }
    }
  }

  private isForgotten(session: SessionWindow): boolean {
    return this.windows.get(session.sessionId) !== session;
  }

  private async fetchWindow(
    session: SessionWindow,
    effect: TranscriptSyncEffectOf<'fetch-window'>,
  ): Promise<void> {
    const { generation, beforeSeq, isOpen } = effect;
    try {
      const page = await this.port.fetchWindow(session.sessionId, effect);
      await this.step(session, { kind: 'page-response', ...page, generation, beforeSeq, isOpen });
    } catch {
      await this.step(session, { kind: 'page-failed', generation });
    }
  }

  private async fetchCatchUp(
    session: SessionWindow,
    effect: TranscriptSyncEffectOf<'fetch-catch-up'>,
  ): Promise<void> {
    const { generation } = effect;
    await this.catchUpGate.beforeAttempt(session.sessionId);
    if (this.isForgotten(session)) return;
    try {
      const answer = await this.port.fetchCatchUp(session.sessionId, effect);
      this.recordCatchUp(session, answer.entries.length > 0 || answer.epochReset || !answer.hasMoreNewer);
      await this.step(session, { kind: 'catch-up-response', ...answer, generation });
    } catch {
      this.recordCatchUp(session, false);
      await this.step(session, { kind: 'catch-up-failed', generation });
    }
  }

  private recordCatchUp(session: SessionWindow, productive: boolean): void {
    if (!this.isForgotten(session)) this.catchUpGate.record(session.sessionId, productive);
  }

  private async hydrateEntries(
    session: SessionWindow,
    effect: TranscriptSyncEffectOf<'hydrate-entries'>,
  ): Promise<void> {
    const { sessionId } = session;
    const requestedIds = effect.entryIds;
    try {
      const answer = await this.port.hydrateEntries(sessionId, effect);
      const { ledgerEpoch, hydratedRows, epochMismatch } = answer;
      const hydratedIds = hydratedRows.map(({ id }) => id);
      await this.step(session, {
        kind: 'hydrate-response',
        ledgerEpoch,
        requestedIds,
        hydratedIds,
        epochMismatch,
      });
      if (epochMismatch || this.isForgotten(session)) return;
      this.port.onHydratedRows?.(sessionId, hydratedRows, ledgerEpoch);
    } catch {
      await this.step(session, { kind: 'hydrate-failed', requestedIds });
    }
  }
}
