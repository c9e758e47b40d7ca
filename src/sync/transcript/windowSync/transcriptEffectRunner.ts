/**
 * Keeps the transcript windows of all sessions: does what their rules ask for, and tells them the answers. A fetch that
 * fails is told too and ends there: the rules ask again when something gives them a reason.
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

/** One session from its first event until it is forgotten. */
type HeldWindow = { readonly sessionId: string; state: TranscriptSyncState };

export class TranscriptEffectRunner {
  private readonly windows = new Map<string, HeldWindow>();

  constructor(
    private readonly port: TranscriptEffectPorts,
    private readonly catchUpGate = new CatchUpBackoffGate(),
  ) {}

  /** The mutability is that of a session without a state. */
  state(sessionId: string, mutability: TranscriptMutability = 'active_tail'): TranscriptSyncState {
    return this.windows.get(sessionId)?.state ?? createInitialTranscriptSyncState(mutability);
  }

  /**
   * Completes when all that the event set off has been handled. What needs no answer is done before this returns:
   * callers rely on it.
   */
  async dispatch(
    sessionId: string,
    event: TranscriptSyncEvent,
    mutability: TranscriptMutability = 'active_tail',
  ): Promise<void> {
    let held = this.windows.get(sessionId);
    if (!held) {
      held = { sessionId, state: createInitialTranscriptSyncState(mutability) };
      this.windows.set(sessionId, held);
    }
    await this.step(held, event);
  }

  /** Answers that are still on their way change nothing any more. */
  forget(sessionId: string): void {
    this.windows.delete(sessionId);
    this.catchUpGate.forget(sessionId);
  }

  private async step(held: HeldWindow, event: TranscriptSyncEvent): Promise<void> {
    if (this.isForgotten(held)) return;
    const { sessionId } = held;
    const { nextState, effects } = stepTranscriptSyncMachine(held.state, event);
    held.state = nextState;
    for (const effect of effects) {
      // What is done at once must not be awaited: that alone would let others run in between.
      switch (effect.kind) {
        case 'set-live-subscription':
          this.port.setLiveSubscription?.(sessionId, effect.subscribed);
          break;
        case 'publish-window':
          this.port.publishWindow(sessionId, effect);
          break;
        case 'fetch-window':
          await this.fetchWindow(held, effect);
          break;
        case 'fetch-catch-up':
          await this.fetchCatchUp(held, effect);
          break;
        case 'hydrate-entries':
          await this.hydrateEntries(held, effect);
          break;
      }
    }
  }

  private isForgotten(held: HeldWindow): boolean {
    return this.windows.get(held.sessionId) !== held;
  }

  private async fetchWindow(held: HeldWindow, effect: TranscriptSyncEffectOf<'fetch-window'>): Promise<void> {
    const { generation, beforeSeq, isOpen } = effect;
    try {
      const page = await this.port.fetchWindow(held.sessionId, effect);
      await this.step(held, { kind: 'page-response', ...page, generation, beforeSeq, isOpen });
    } catch {
      await this.step(held, { kind: 'page-failed', generation });
    }
  }

  private async fetchCatchUp(
    held: HeldWindow,
    effect: TranscriptSyncEffectOf<'fetch-catch-up'>,
  ): Promise<void> {
    const { generation } = effect;
    await this.catchUpGate.beforeAttempt(held.sessionId);
    if (this.isForgotten(held)) return;
    try {
      const answer = await this.port.fetchCatchUp(held.sessionId, effect);
      this.recordCatchUp(held, answer.entries.length > 0 || answer.epochReset || !answer.hasMoreNewer);
      await this.step(held, { kind: 'catch-up-response', ...answer, generation });
    } catch {
      this.recordCatchUp(held, false);
      await this.step(held, { kind: 'catch-up-failed', generation });
    }
  }

  private recordCatchUp(held: HeldWindow, productive: boolean): void {
    if (!this.isForgotten(held)) this.catchUpGate.record(held.sessionId, productive);
  }

  private async hydrateEntries(
    held: HeldWindow,
    effect: TranscriptSyncEffectOf<'hydrate-entries'>,
  ): Promise<void> {
    const { sessionId } = held;
    const requestedIds = effect.entryIds;
    try {
      const answer = await this.port.hydrateEntries(sessionId, effect);
      const { ledgerEpoch, hydratedRows, epochMismatch } = answer;
      const hydratedIds = hydratedRows.map(({ id }) => id);
      await this.step(held, {
        kind: 'hydrate-response',
        ledgerEpoch,
        requestedIds,
        hydratedIds,
        epochMismatch,
      });
      if (epochMismatch || this.isForgotten(held)) return;
      this.port.onHydratedRows?.(sessionId, hydratedRows, ledgerEpoch);
    } catch {
      await this.step(held, { kind: 'hydrate-failed', requestedIds });
    }
  }
}
