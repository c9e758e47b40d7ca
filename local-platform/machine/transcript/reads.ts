/**
 * Answers the requests of clients that read a transcript: pages by offset, and windows and newer rows by sequence
 * number.
 */
import { lightRow, rowShape, type TranscriptRow } from './rows';
import type { Transcript } from './transcript';

const PAGE_DEFAULT_ROWS = 50;
const PAGE_MAX_ROWS = 1000;
const WINDOW_DEFAULT_BYTES = 131_072;
const WINDOW_DEFAULT_UNITS = 20;
/** The estimated size of a row without its text. */
const ROW_FRAME_BYTES = 160;

/** The rows of an index range, newest first. */
function newestFirst(transcript: Transcript, from: number, to: number): TranscriptRow[] {
  const rows: TranscriptRow[] = [];
  for (let index = to - 1; index >= from; index -= 1) {
    const row = transcript.at(index);
    if (row) rows.push(row);
  }
  return rows;
}

const rowBytes = (row: TranscriptRow) =>
  Buffer.byteLength(row.text) +
  (row.attachments ? JSON.stringify(row.attachments).length : 0) +
  ROW_FRAME_BYTES;

export type PageRequest = { limit?: number; offset?: number; aroundMessageId?: string };

/** A page by offset from the newest row, or around one message. */
export function readPage(transcript: Transcript, request: PageRequest) {
  const limit = Math.min(Math.max(1, request.limit ?? PAGE_DEFAULT_ROWS), PAGE_MAX_ROWS);
  let offset = Math.max(0, request.offset ?? 0);
  let targetFound: boolean | undefined;
  if (request.aroundMessageId !== undefined) {
    const target = transcript.indexOf(request.aroundMessageId);
    targetFound = target >= 0;
    if (targetFound && offset === 0) {
      offset = Math.max(0, transcript.count - 1 - target - Math.floor(limit / 2));
    }
  }
  const to = Math.max(0, transcript.count - offset);
  const from = Math.max(0, to - limit);
  const page = { messages: newestFirst(transcript, from, to), hasMore: from > 0, rev: transcript.headSeq };
  if (targetFound === undefined) return page;
  return { ...page, targetFound, offset, nextOffset: offset + to - from, hasNewer: offset > 0 };
}

export type WindowRequest = {
  byteBudget?: number;
  targetUnits?: number;
  beforeSeq?: number;
  expectedEpoch?: number;
};

/** Returns rows from the newest one, or from below a sequence number, back to a number of bubbles or of bytes. */
export function readWindow(transcript: Transcript, request: WindowRequest) {
  const epochReset = request.expectedEpoch !== undefined && request.expectedEpoch !== transcript.epoch;
  const before = epochReset ? undefined : request.beforeSeq;
  const end = before === undefined ? transcript.count : transcript.indexAfter(before - 1);
  const targetUnits = request.targetUnits ?? WINDOW_DEFAULT_UNITS;
  let budget = request.byteBudget ?? WINDOW_DEFAULT_BYTES;
  let units = 0;
  let insideWork = false;
  const messages: TranscriptRow[] = [];
  let start = end;
  while (start > 0 && units < targetUnits) {
    const stored = transcript.at(start - 1);
    if (!stored) break;
    const row = lightRow(stored);
    budget -= rowBytes(row);
    if (budget < 0 && messages.length > 0) break;
    const shape = rowShape(row);
    if (shape === 'bubble' || (shape === 'step' && !insideWork)) units += 1;
    if (shape !== 'hidden') insideWork = shape === 'step';
    messages.push(row);
    start -= 1;
  }
  return {
    messages,
    hasMore: start > 0,
    nextBeforeSeq: start > 0 ? (messages.at(-1)?.seq ?? null) : null,
    ledgerEpoch: transcript.epoch,
    epochReset,
    headSeq: transcript.headSeq,
    rev: transcript.headSeq,
  };
}

export type NewerRequest = {
  afterSeq: number;
  limit?: number;
  byteBudget?: number;
  expectedEpoch?: number;
  skeleton?: boolean;
};

/**
 * Returns the rows after a sequence number, or a new window of the newest rows when the client's epoch or that row no
 * longer exists.
 */
export function readNewer(transcript: Transcript, request: NewerRequest) {
  const otherEpoch = request.expectedEpoch !== undefined && request.expectedEpoch !== transcript.epoch;
  const first = transcript.indexAfter(request.afterSeq);
  const isRowGone = (transcript.at(first - 1)?.seq ?? 0) !== request.afterSeq;
  if (otherEpoch || isRowGone) {
    const fresh = readWindow(transcript, { byteBudget: request.byteBudget });
    return { ...fresh, epochReset: true, reset: true, hasMoreNewer: false };
  }
  const limit = Math.min(request.limit ?? PAGE_MAX_ROWS, PAGE_MAX_ROWS);
  let budget = request.byteBudget ?? Number.POSITIVE_INFINITY;
  const messages: TranscriptRow[] = [];
  for (let index = first; index < transcript.count && messages.length < limit; index += 1) {
    const stored = transcript.at(index);
    if (!stored) break;
    const row = request.skeleton ? lightRow(stored) : stored;
    budget -= rowBytes(row);
    if (budget < 0 && messages.length > 0) break;
    messages.push(row);
  }
  return {
    messages: messages.reverse(),
    hasMoreNewer: first + messages.length < transcript.count,
    reset: false,
    epochReset: false,
    nextBeforeSeq: null,
    ledgerEpoch: transcript.epoch,
    headSeq: transcript.headSeq,
    rev: transcript.headSeq,
  };
}

export const DETAIL_MAX_ROWS = 500;

/** The full rows with these ids, oldest first. */
export function readRows(transcript: Transcript, ids: string[]): TranscriptRow[] {
  const indexes = new Set(ids.slice(0, DETAIL_MAX_ROWS).map((id) => transcript.indexOf(id)));
  return [...indexes].sort((a, b) => a - b).flatMap((index) => transcript.at(index) ?? []);
}
