/** Executes the effects of the transcript windows' state machines: reads from the machines, and writes to the store. */
import type { SyncMembers } from '../engine/syncMembers';
import { requireMachineId, unwrapOrThrow } from '../ops/envelope';
import { storage } from '../store/storage';
import { applyReactionsFromPage } from '../transcript/reactions/reactionStore';
import { normalizePersistedSessionMessages } from '../transcript/records/replayPersistedRows';
import type { TranscriptEffectPorts } from '../transcript/windowSync/transcriptEffectRunner';
import type { TranscriptSyncEffectOf } from '../transcript/windowSync/transcriptSyncState';
import { type AppendPorts, appendTranscriptRows } from './appendedRows';
import { hydrateEntries, type MessageDetails } from './messageDetails';
import { askForTranscript, withPlaces } from './transcriptAnswers';

type PortMembers = AppendPorts &
  Pick<SyncMembers, 'optimisticDelivery' | 'transcriptCursor'> & {
    keepHydrated: MessageDetails['keepHydrated'];
    /** Sessions whose page was written to the store before it was dispatched to their window's state machine. */
    directPagePublished: ReadonlySet<string>;
  };

export function createTranscriptPorts(sync: PortMembers): TranscriptEffectPorts {
  return {
    async fetchWindow(sessionId, { byteBudget, targetUnits, beforeSeq, expectedEpoch }) {
      const answer = await askForTranscript(requireMachineId(sessionId), {
        sessionId,
        skeleton: true,
        byteBudget,
        targetUnits,
        ...(beforeSeq !== null && { beforeSeq }),
        ...(expectedEpoch !== null && { expectedEpoch }),
      });
      unwrapOrThrow(answer, 'get-session-messages v2 failed');
      applyReactionsFromPage(sessionId, answer);
      return {
        ledgerEpoch: answer.ledgerEpoch ?? 0,
        epochReset: answer.epochReset,
        entries: withPlaces(answer.messages.toReversed()),
        nextBeforeSeq: answer.nextBeforeSeq,
        headSeq: answer.headSeq ?? answer.rev ?? 0,
      };
    },

    async fetchCatchUp(sessionId, { afterSeq, expectedEpoch, byteBudget }) {
      const answer = await askForTranscript(requireMachineId(sessionId), {
        sessionId,
        afterSeq,
        expectedEpoch,
        byteBudget,
        skeleton: true,
      });
      unwrapOrThrow(answer, 'get-session-messages afterSeq v2 failed');
      const epochReset = answer.epochReset || answer.reset;
      if (!epochReset) applyReactionsFromPage(sessionId, answer);
      return {
        ledgerEpoch: answer.ledgerEpoch ?? expectedEpoch,
        epochReset,
        entries: withPlaces(answer.messages.toReversed(), afterSeq),
        nextBeforeSeq: answer.nextBeforeSeq,
        hasMoreNewer: answer.hasMoreNewer,
        headSeq: answer.headSeq ?? answer.rev ?? afterSeq,
      };
    },

    hydrateEntries: (sessionId, { entryIds, expectedEpoch }) =>
      hydrateEntries(sessionId, entryIds, expectedEpoch, 'hydrate-transcript-entries failed'),

    publishWindow(sessionId, effect) {
      if (sync.directPagePublished.has(sessionId)) return;
      if (effect.mode === 'append') appendToWindow(sync, sessionId, effect);
      else writeWindow(sync, sessionId, effect);
      storage.getState().setSessionMessagesStatus(sessionId, { relayError: null });
    },

    onHydratedRows: (sessionId, rows) => sync.keepHydrated(sessionId, rows),

    setLiveSubscription(sessionId, subscribed) {
      const isKnownInactive = storage.getState().sessions.get(sessionId)?.active === false;
      if (!subscribed && isKnownInactive) sync.transcriptCursor.forget(sessionId);
    },
  };
}

function appendToWindow(
  sync: PortMembers,
  sessionId: string,
  { entries, ledgerEpoch }: TranscriptSyncEffectOf<'publish-window'>,
): void {
  appendTranscriptRows(sync, sessionId, entries);
  // The state machine's older end may be outdated, and the user may be loading more there.
  storage.getState().updateMessagesPagination(sessionId, { ledgerEpoch });
  // The ledger's head can lie beyond these rows.
  sync.transcriptCursor.pageLoaded(sessionId, entries.at(-1)?.seq ?? null);
}

function writeWindow(
  { optimisticDelivery, transcriptCursor }: PortMembers,
  sessionId: string,
  window: TranscriptSyncEffectOf<'publish-window'>,
): void {
  const { entries, ledgerEpoch, nextBeforeSeq, hasOlder, headSeq } = window;
  const isNewest = window.mode === 'replace';
  const messages = normalizePersistedSessionMessages(sessionId, entries, {
    inputOrder: 'oldest-first',
    fromHistory: !isNewest,
  });
  optimisticDelivery.onUpsert(sessionId, messages);
  const store = storage.getState();
  store.upsertSessionMessages(sessionId, messages, {
    source: 'network',
    isFirstPage: isNewest,
    pageBoundary: true,
    olderEnd: {
      hasOlderMessages: hasOlder,
      oldestRowId: entries[0]?.id ?? null,
      nextBeforeSeq,
      deliveredRowCount: entries.length,
    },
  });
  store.updateMessagesPagination(sessionId, { ledgerEpoch, isLoadingOlder: false });
  if (!isNewest) return;
  const submissions = storage.getState().sessionSubmissions.get(sessionId);
  if (submissions) optimisticDelivery.projectSubmissions(sessionId, submissions);
  if (headSeq > 0) transcriptCursor.windowReplaced(sessionId, headSeq);
}
