/** Decides where a page of a transcript begins and how it is requested from the machine. */
import { fetchDaemonHello } from '../socket/daemonHello';
import { createEmptySessionMessages } from '../store/emptyRecords';
import { storage } from '../store/storage';
import type { SessionMessages } from '../store/types';
import { type PageKind, planPageRequest } from '../transcript/loadRules/pagePlanning';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import { resolveTranscriptOpenRoute } from './openRoute';
import type { RowMark } from './transcriptAnswers';

export type TranscriptPagePlan = {
  kind: PageKind;
  protocol: 'window' | 'page';
  /** Counted from the newest record. */
  offset: number;
  /** The page ends below this place in the ledger. */
  beforeSeq: number | null;
  expectedEpoch: number | null;
  /** The oldest row of the resident window, which an older page continues. */
  seam: RowMark | null;
  /** The resident transcript as it was when the page was requested. */
  residentAtRequestStart: SessionMessages;
  /** What the screen shows already, so that it adds nothing to the page. */
  resident: readonly DisplayMessage[];
};

export async function planTranscriptPage({
  sessionId,
  machineId,
  aroundMessageId,
  joinsWindow = false,
  intent,
  offset = 0,
}: {
  sessionId: string;
  machineId: string;
  aroundMessageId?: string;
  joinsWindow?: boolean;
  intent: 'latest' | 'older';
  offset?: number;
}): Promise<TranscriptPagePlan> {
  const route = await resolveTranscriptOpenRoute({
    aroundMessageId,
    readInfo: () => storage.getState().daemonInfoByMachine.get(machineId),
    hello: () => fetchDaemonHello(machineId),
  });
  const resident = residentTranscript(sessionId);
  const { oldestRowId, nextBeforeSeq, deliveredRowCount } = resident;
  const initialOffset = intent === 'older' ? deliveredRowCount : offset;
  const { kind, beforeSeq } = planPageRequest({
    intent,
    initialOffset,
    useV2Window: route === 'window-v2',
    residentNextBeforeSeq: nextBeforeSeq,
    aroundMessageId,
  });
  // Without a place in the ledger, a machine would return its newest window in place of older records.
  const isWindow = route === 'window-v2' && (kind === 'tail' || beforeSeq !== null);
  return {
    kind: joinsWindow ? 'newer' : kind,
    protocol: isWindow ? 'window' : 'page',
    offset: initialOffset,
    beforeSeq,
    expectedEpoch: beforeSeq === null ? null : resident.ledgerEpoch,
    seam: intent === 'older' && oldestRowId ? { id: oldestRowId, seq: nextBeforeSeq ?? undefined } : null,
    residentAtRequestStart: resident,
    resident: initialOffset > 0 ? resident.messages : [],
  };
}

/** Returns an empty transcript for a session of which nothing was loaded. */
export function residentTranscript(sessionId: string): SessionMessages {
  return storage.getState().sessionMessages.get(sessionId) ?? createEmptySessionMessages();
}
