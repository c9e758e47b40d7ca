/** Fetches as many of a transcript's records as one page needs. */
import { frontendLog } from '@/utils/tauri';
import { throwIfRefused } from '../ops/envelope';
import type { RpcParams } from '../socket/localHost';
import type { OlderEnd } from '../store/types';
import { applyReactionsFromPage } from '../transcript/reactions/reactionStore';
import type { OpenPageProjector } from '../transcript/records/openPageProjector';
import type { PlanSnapshot } from '../transcript/reducer/planSnapshot';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import { TIMELINE_RAW_ROW_SOFT_CEILING } from '../transcript/transcriptLimits';
import {
  DEFAULT_FIRST_PAINT_TARGET_UNITS,
  DEFAULT_TRANSCRIPT_BYTE_BUDGET,
} from '../transcript/windowSync/transcriptSyncState';
import { olderEndAt } from './olderEnd';
import type { RowMark, TranscriptAnswer, TranscriptRow } from './transcriptAnswers';

export const PAGE_MAX_ROWS = 800;
const FAILURE = 'get-session-messages failed';

type RecordsRequest = {
  sessionId: string;
  ask(params: RpcParams): Promise<TranscriptAnswer>;
  /** The load has not been superseded. */
  owns(): boolean;
  /** Counted from the newest record. */
  offset: number;
  visibleBubbleTarget?: number;
  /** The oldest row of the window that an older page has to join. */
  seam: RowMark | null;
  projector: OpenPageProjector;
};

export type PageRecordsRequest = RecordsRequest & {
  limit: number;
  aroundMessageId?: string;
  /** The messages that are on the screen already, and don't count towards the target. */
  resident: readonly DisplayMessage[];
};

export type WindowRecordsRequest = RecordsRequest & {
  /** Null asks for the newest window. */
  beforeSeq: number | null;
  expectedEpoch: number | null;
};

export type GatheredRecords = {
  /** The newest first. */
  rows: TranscriptRow[];
  /** By their ids, how many newer rows the machine had; empty for a window. */
  offsets: ReadonlyMap<string, number>;
  olderEnd: OlderEnd;
  /** Null if the machine sends none. */
  ledgerEpoch: number | null;
  hasNewer: boolean;
  /** The ledger's head when the first request was answered. */
  rev: number | null;
  plan: PlanSnapshot | null | undefined;
  /** Where the window is in the machine's ledger; null for a page by offset. */
  window: { ledgerEpoch: number; nextBeforeSeq: number | null; epochReset: boolean } | null;
};

/**
 * "no-anchors": the machine doesn't support pages around a message, and has sent another one.
 * "rewritten": rows were taken out of the transcript, and the seam is gone or no longer where it was.
 * "outrun": between two requests more rows were written than the later one reaches back over.
 */
export type Gathering = GatheredRecords | 'superseded' | 'no-anchors' | 'rewritten' | 'outrun';

/** Fetches older windows too if one has only rows that make no message here, such as a sub-agent's. */
export async function gatherTranscriptWindow(request: WindowRecordsRequest): Promise<Gathering> {
  let gathered = await askForWindow(request);
  while (typeof gathered !== 'string' && gathered.window) {
    const { rows, olderEnd, window } = gathered;
    const { nextBeforeSeq: beforeSeq, deliveredRowCount: offset } = olderEnd;
    if (beforeSeq === null || request.projector.final(rows).display.length > 0) break;
    if (isAtCeiling(request.sessionId, offset - request.offset)) break;
    const older = await askForWindow({
      ...request,
      offset,
      beforeSeq,
      expectedEpoch: window.ledgerEpoch,
      seam: null,
    });
    if (typeof older === 'string' || older.window?.epochReset) return older;
    if (older.olderEnd.deliveredRowCount === offset) break;
    gathered = {
      ...gathered,
      rows: [...rows, ...older.rows],
      olderEnd: older.olderEnd,
      window: { ...window, nextBeforeSeq: older.olderEnd.nextBeforeSeq },
    };
  }
  return gathered;
}

async function askForWindow(request: WindowRecordsRequest): Promise<Gathering> {
  const { sessionId, beforeSeq, expectedEpoch, visibleBubbleTarget, seam } = request;
  // A page around a message may have no epoch. The seam is then requested again, to prove that the ledger is the same.
  const checksSeam = seam !== null && expectedEpoch === null;
  const answer = await request.ask({
    sessionId,
    skeleton: true,
    byteBudget: DEFAULT_TRANSCRIPT_BYTE_BUDGET,
    targetUnits: visibleBubbleTarget ?? DEFAULT_FIRST_PAINT_TARGET_UNITS,
    ...(beforeSeq !== null && { beforeSeq: checksSeam ? beforeSeq + 1 : beforeSeq }),
    ...(expectedEpoch !== null && { expectedEpoch }),
  });
  if (!request.owns()) return 'superseded';
  throwIfRefused(answer, FAILURE);
  if (checksSeam && answer.marks[0]?.id !== seam.id) return 'rewritten';
  applyReactionsFromPage(sessionId, answer);
  const { epochReset, marks } = answer;
  const nextBeforeSeq = answer.nextBeforeSeq && answer.nextBeforeSeq > 0 ? answer.nextBeforeSeq : null;
  const ledgerEpoch = answer.ledgerEpoch ?? 0;
  // After a reset, the machine returns its newest window, wherever the request began.
  const offset = epochReset ? 0 : request.offset - (checksSeam ? 1 : 0);
  return {
    rows: answer.messages,
    offsets: new Map(),
    olderEnd: {
      hasOlderMessages: nextBeforeSeq !== null,
      oldestRowId: marks.at(-1)?.id ?? null,
      nextBeforeSeq,
      deliveredRowCount: offset + marks.length,
    },
    ledgerEpoch,
    hasNewer: false,
    rev: answer.rev,
    plan: beforeSeq === null || epochReset ? answer.plan : undefined,
    window: { ledgerEpoch, nextBeforeSeq, epochReset },
  };
}

/**
 * Every row that is written moves the offsets of all others. A page that continues known rows therefore begins with the
 * last of them, the seam, at the lowest offset that it can have, and leaves out what comes until the seam has been
 * seen.
 */
export async function gatherTranscriptPage(request: PageRecordsRequest): Promise<Gathering> {
  const { sessionId, aroundMessageId, visibleBubbleTarget: target = 0, projector, resident } = request;
  const rows: TranscriptRow[] = [];
  const offsets = new Map<string, number>();
  let first: TranscriptAnswer | null = null;
  let olderEnd: OlderEnd = {
    hasOlderMessages: false,
    oldestRowId: null,
    nextBeforeSeq: null,
    deliveredRowCount: 0,
  };
  let sought = request.seam;
  let offset = sought ? Math.max(0, request.offset - 1) : request.offset;
  let growingLimit = request.limit;
  let limit = growingLimit;
  for (;;) {
    const answer = await request.ask({
      sessionId,
      limit: Math.min(sought ? limit + 1 : limit, PAGE_MAX_ROWS),
      offset,
      ...(aroundMessageId && { aroundMessageId }),
    });
    if (aroundMessageId && answer.targetFound === undefined) return 'no-anchors';
    if (!request.owns()) return 'superseded';
    throwIfRefused(answer, FAILURE);
    applyReactionsFromPage(sessionId, answer);
    first ??= answer;
    if (aroundMessageId) offset = answer.offset ?? 0;

    const isAtEnd = !answer.hasMore || answer.marks.length === 0;
    const readable = new Map(answer.messages.map((row) => [row.id, row]));
    for (const [index, mark] of answer.marks.entries()) {
      if (!mark) continue;
      olderEnd = olderEndAt(mark, offset + index, true);
      if (sought) {
        if (mark.id === sought.id) sought = null;
        else if (isOlder(mark, sought)) return 'rewritten';
        continue;
      }
      offsets.set(mark.id, offset + index);
      const row = readable.get(mark.id);
      if (row) rows.push(row);
    }
    if (sought && isAtEnd) return 'rewritten';
    if (sought && offsets.size > 0) return 'outrun';

    const isEnough = isAtEnd || (!sought && (target === 0 || isAtCeiling(sessionId, offsets.size)));
    const bubbles = isEnough || rows.length < target ? 0 : projector.probe(rows, target, resident);
    if (isEnough || (!sought && bubbles >= target)) {
      return {
        rows,
        offsets,
        olderEnd: answer.hasMore ? olderEnd : { ...olderEnd, hasOlderMessages: false, nextBeforeSeq: null },
        ledgerEpoch: first.ledgerEpoch,
        hasNewer: first.hasNewer,
        rev: first.rev,
        plan: request.offset === 0 ? first.plan : undefined,
        window: null,
      };
    }
    offset += answer.marks.length;
    growingLimit = Math.min(2 * growingLimit, PAGE_MAX_ROWS);
    limit = nextPageLimit(growingLimit, { rows: rows.length, bubbles, target });
    const last = answer.marks.at(-1);
    // A machine that returns one row at a time would return the same one for ever.
    if (!sought && last && answer.marks.length > 1) {
      sought = last;
      offset -= 1;
    }
  }
}

function isOlder({ seq }: RowMark, than: RowMark): boolean {
  return seq !== undefined && than.seq !== undefined && seq < than.seq;
}

/**
 * At least half of the records that are still needed, judging by the last count of bubbles. 0 bubbles mean that they
 * were not counted.
 */
export function nextPageLimit(
  growingLimit: number,
  { rows, bubbles, target }: { rows: number; bubbles: number; target: number },
): number {
  const expectedRows = bubbles > 0 ? Math.floor(((target - bubbles) * rows) / bubbles / 2) : 0;
  return Math.min(Math.max(growingLimit, expectedRows), PAGE_MAX_ROWS);
}

function isAtCeiling(sessionId: string, count: number): boolean {
  if (count < TIMELINE_RAW_ROW_SOFT_CEILING) return false;
  frontendLog(
    `💬 openSession ${sessionId.slice(0, 8)}: stopping at ${count} raw rows (bubble target unreachable)`,
    'debug',
  );
  return true;
}
