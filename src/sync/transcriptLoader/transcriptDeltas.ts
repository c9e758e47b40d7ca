/** Fetches what a transcript's cursor lacks: the rows after its position, or a page when it has none. */
import type { SyncMembers } from '../engine/syncMembers';
import { requireMachineId, throwIfRefused } from '../ops/envelope';
import { storage } from '../store/storage';
import { applyReactionsFromPage } from '../transcript/reactions/reactionStore';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import { TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE } from '../transcript/transcriptLimits';
import { DEFAULT_TRANSCRIPT_BYTE_BUDGET } from '../transcript/windowSync/transcriptSyncState';
import { type AppendPorts, appendTranscriptRows } from './appendedRows';
import { supportsTranscriptViewSyncV2 } from './openRoute';
import { residentTranscript } from './pagePlan';
import { askForTranscript, type TranscriptAnswer } from './transcriptAnswers';

type DeltaPorts = AppendPorts &
  Pick<SyncMembers, 'transcriptScopes' | 'transcriptCursor' | 'loadVisibleSessionMessages'>;

export class TranscriptDeltas {
  constructor(private readonly sync: DeltaPorts) {}

  async pullTranscriptDelta(
    sessionId: string,
    afterSeq: number,
  ): Promise<{ rev: number | null; reset: boolean }> {
    const { transcriptScopes, transcriptCursor } = this.sync;
    const machineId = requireMachineId(sessionId);
    const scope = transcriptScopes.captureScope(storage.getState(), sessionId);
    const { ledgerEpoch, messages: loaded } = residentTranscript(sessionId);
    const hasEpochs = supportsTranscriptViewSyncV2(sessionId);
    const answer = await askForTranscript(machineId, {
      sessionId,
      afterSeq,
      limit: TIMELINE_VISIBLE_BUBBLE_PAGE_SIZE,
      ...(hasEpochs && {
        skeleton: true,
        byteBudget: DEFAULT_TRANSCRIPT_BYTE_BUDGET,
        ...(ledgerEpoch !== null && { expectedEpoch: ledgerEpoch }),
      }),
    });
    throwIfRefused(answer, 'get-session-messages afterSeq failed');
    const store = storage.getState();
    // An evicted transcript must not come back with nothing but these rows.
    if (!transcriptScopes.ownsScope(store, sessionId, scope)) return { rev: null, reset: false };
    // A page has set the cursor back meanwhile: between it and these rows, others would be missing.
    if ((transcriptCursor.state(sessionId).cursor ?? afterSeq) < afterSeq) return { rev: null, reset: false };
    const { messages, rev, hasMoreNewer } = answer;
    if (answer.reset || answer.epochReset || (!hasEpochs && lacksPushedRows(answer, afterSeq, loaded))) {
      store.updateMessagesPagination(sessionId, { isRewritten: true });
      return { rev, reset: true };
    }

    applyReactionsFromPage(sessionId, answer);
    store.setSessionMessagesStatus(sessionId, { relayError: null });
    appendTranscriptRows(this.sync, sessionId, messages.toReversed());
    if (answer.ledgerEpoch !== null) {
      store.updateMessagesPagination(sessionId, { ledgerEpoch: answer.ledgerEpoch });
    }
    if (!hasMoreNewer) return { rev, reset: false };
    // The cursor stays behind the head, and pulls again.
    if (rev !== null) transcriptCursor.hint(sessionId, rev);
    return { rev: messages[0]?.seq ?? null, reset: false };
  }

  async pullPage(sessionId: string): Promise<{ rev: number | null }> {
    await this.sync.loadVisibleSessionMessages(sessionId, {
      force: true,
      silent: true,
      preserveViewport: true,
      page: true,
      reason: 'cursor-page',
    });
    return { rev: this.sync.transcriptCursor.state(sessionId).cursor };
  }
}

/**
 * Whether the machine has lost rows that it had pushed beyond the cursor. It knows only the cursor's position, and so
 * reports no reset for them.
 */
function lacksPushedRows(
  { messages, hasMoreNewer }: TranscriptAnswer,
  afterSeq: number,
  loaded: readonly DisplayMessage[],
): boolean {
  const reachedSeq = hasMoreNewer ? (messages[0]?.seq ?? afterSeq) : Number.POSITIVE_INFINITY;
  const ids = new Set(messages.map(({ id }) => id));
  return loaded.some(({ realID = '', seq = 0 }) => seq > afterSeq && seq <= reachedSeq && !ids.has(realID));
}
