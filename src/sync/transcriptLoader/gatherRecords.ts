/** Fetches as many of a transcript's records as a page of it takes. */
import { log } from '@/utils/debugLog';
import { throwIfRefused } from '../ops/envelope';
import type { RpcParams } from '../socket/localHost';
import { applyReactionsFromPage } from '../transcript/reactions/reactionStore';
import type { OpenPageProjector } from '../transcript/records/openPageProjector';
import type { PlanSnapshot } from '../transcript/reducer/planSnapshot';
import type { DisplayMessage } from '../transcript/reducer/reducerTypes';
import { TIMELINE_RAW_ROW_SOFT_CEILING } from '../transcript/transcriptLimits';
import {
  DEFAULT_FIRST_PAINT_TARGET_UNITS,
  DEFAULT_TRANSCRIPT_BYTE_BUDGET,
} from '../transcript/windowSync/transcriptSyncState';
import type { TranscriptAnswer, TranscriptRow } from './transcriptAnswers';

const PAGE_MAX_ROWS = 800;
const FAILURE = 'get-session-messages failed';

type Asking = {
  sessionId: string;
  ask(params: RpcParams): Promise<TranscriptAnswer>;
  /** The load still counts. */
  owns(): boolean;
};

export type PageRecordsRequest = Asking & {
  limit: number;
  /** Counted from the newest record. */
  offset: number;
  visibleBubbleTarget?: number;
  aroundMessageId?: string;
  projector: OpenPageProjector;
  /** On the screen already, so that it doesn't count towards the target. */
  resident: readonly DisplayMessage[];
};

export type WindowRecordsRequest = Asking & {
  offset: number;
  visibleBubbleTarget?: number;
  /** Null asks for the newest window. */
  beforeSeq: number | null;
  expectedEpoch: number | null;
};

export type GatheredRecords = {
  /** The newest first. */
  rows: TranscriptRow[];
  /** Where the rows begin, counted from the transcript's newest record. */
  offset: number;
  /** There are older ones. */
  hasMore: boolean;
  hasNewer: boolean;
  /** The ledger's head when the first request was answered. */
  rev: number | null;
  plan: PlanSnapshot | null | undefined;
  /** Where the window stands in the machine's ledger; null for a page by offset. */
  window: { ledgerEpoch: number; nextBeforeSeq: number | null; epochReset: boolean } | null;
};

/** "no-anchors": the machine knows nothing of pages around a message, and has sent some other one. */
export type Gathering = GatheredRecords | 'superseded' | 'no-anchors';

export async function gatherTranscriptWindow(request: WindowRecordsRequest): Promise<Gathering> {
  const { sessionId, beforeSeq, expectedEpoch, visibleBubbleTarget } = request;
  const answer = await request.ask({
    sessionId,
    skeleton: true,
    byteBudget: DEFAULT_TRANSCRIPT_BYTE_BUDGET,
    targetUnits: visibleBubbleTarget ?? DEFAULT_FIRST_PAINT_TARGET_UNITS,
    ...(beforeSeq !== null && { beforeSeq }),
    ...(expectedEpoch !== null && { expectedEpoch }),
  });
  if (!request.owns()) return 'superseded';
  throwIfRefused(answer, FAILURE);
  applyReactionsFromPage(sessionId, answer);
  const { epochReset } = answer;
  const nextBeforeSeq = answer.nextBeforeSeq && answer.nextBeforeSeq > 0 ? answer.nextBeforeSeq : null;
  return {
    rows: answer.messages,
    // After a reset the machine gives its newest window, wherever the request began.
    offset: epochReset ? 0 : request.offset,
    hasMore: nextBeforeSeq !== null,
    hasNewer: false,
    rev: answer.rev,
    plan: beforeSeq === null || epochReset ? answer.plan : undefined,
    window: { ledgerEpoch: answer.ledgerEpoch ?? 0, nextBeforeSeq, epochReset },
  };
}

export async function gatherTranscriptPage(request: PageRecordsRequest): Promise<Gathering> {
  const { sessionId, aroundMessageId, visibleBubbleTarget: target = 0, projector, resident } = request;
  const rows: TranscriptRow[] = [];
  const seen = new Set<string>();
  let first: TranscriptAnswer | null = null;
  let { offset, limit } = request;
  let growingLimit = limit;
  for (;;) {
    const answer = await request.ask({
      sessionId,
      limit,
      offset,
      ...(aroundMessageId && { aroundMessageId }),
    });
    if (aroundMessageId && answer.targetFound === undefined) return 'no-anchors';
    if (!request.owns()) return 'superseded';
    throwIfRefused(answer, FAILURE);
    applyReactionsFromPage(sessionId, answer);
    first ??= answer;
    // Records that were written meanwhile have moved the others on: some come twice.
    for (const row of answer.messages) {
      if (!seen.has(row.id)) rows.push(row);
      seen.add(row.id);
    }

    const isAtEnd = !answer.hasMore || answer.messages.length === 0;
    const isEnough = isAtEnd || target === 0 || isAtCeiling(sessionId, rows.length);
    const bubbles = isEnough || rows.length < target ? 0 : projector.probe(rows, target, resident);
    if (isEnough || bubbles >= target) {
      return {
        rows,
        offset: aroundMessageId ? (first.offset ?? 0) : request.offset,
        hasMore: answer.hasMore,
        hasNewer: first.hasNewer,
        rev: first.rev,
        plan: request.offset === 0 ? first.plan : undefined,
        window: null,
      };
    }
    offset += answer.messages.length;
    growingLimit = Math.min(2 * growingLimit, PAGE_MAX_ROWS);
    limit = nextPageLimit(growingLimit, { rows: rows.length, bubbles, target });
  }
}

/** Half of the records that the last count of bubbles lets expect. 0 bubbles mean that they were not counted. */
export function nextPageLimit(
  growingLimit: number,
  { rows, bubbles, target }: { rows: number; bubbles: number; target: number },
): number {
  const expectedRows = bubbles > 0 ? Math.floor(((target - bubbles) * rows) / bubbles / 2) : 0;
  return Math.min(Math.max(growingLimit, expectedRows), PAGE_MAX_ROWS);
}

function isAtCeiling(sessionId: string, count: number): boolean {
  if (count < TIMELINE_RAW_ROW_SOFT_CEILING) return false;
  log.log(
    `💬 openSession ${sessionId.slice(0, 8)}: stopping at ${count} raw rows (bubble target unreachable)`,
  );
  return true;
}
