/** Rows and pages of a transcript ledger. */
import type { TranscriptCatchUp, TranscriptWindowEntry } from './transcriptSyncState';

export function row(seq: number, change: Partial<TranscriptWindowEntry> = {}): TranscriptWindowEntry {
  return { id: `r${seq}`, seq, createdAt: seq, role: 'assistant', text: '', ...change };
}

/** The rows as a machine sends them: the newest first. */
export function answer(seqs: number[], change: Partial<TranscriptCatchUp> = {}): TranscriptCatchUp {
  return {
    ledgerEpoch: 1,
    epochReset: false,
    entries: seqs.map((seq) => row(seq)).reverse(),
    nextBeforeSeq: null,
    hasMoreNewer: false,
    headSeq: seqs.at(-1) ?? 0,
    ...change,
  };
}
