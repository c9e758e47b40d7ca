/** Requests parts of a transcript from a machine, and parses the answers. */
import { z } from 'zod';
import { isJsonObject } from '@/utils/json';
import { numberOrNull, optionalFlag } from '@/utils/lenient';
import { askMachine, requireField } from '../ops/envelope';
import type { RpcParams } from '../socket/localHost';
import type { PersistedRow } from '../transcript/records/persistedRows';
import { parseAppendedLocalSessionMessage } from '../transcript/records/recordReaders';
import { normalizeTodosForState } from '../transcript/reducer/livePlan';
import type { PlanSnapshot } from '../transcript/reducer/planSnapshot';
import type { TranscriptWindowEntry } from '../transcript/windowSync/transcriptSyncState';

export type TranscriptRow = PersistedRow & { payloadMode?: string };

/** Identifies a row, even one of a kind that this app doesn't know. */
export type RowMark = Pick<PersistedRow, 'id' | 'seq'>;

const flag = z.boolean().catch(false);
const place = numberOrNull;

/** Each kind of request has its own answer fields. Those that an answer lacks are false or null. */
const TranscriptAnswerSchema = z.object({
  success: z.boolean().optional(),
  error: z.string().optional(),
  messages: z.array(z.unknown()).catch([]),
  hasMore: flag,
  /** The ledger's head. */
  rev: place,
  plan: z.unknown().optional().transform(readPlanSnapshot),
  reactions: z.unknown().optional(),

  /** Undefined from a machine that doesn't support pages around a message. */
  targetFound: optionalFlag,
  offset: place,
  hasNewer: flag,

  ledgerEpoch: place,
  epochReset: flag,
  nextBeforeSeq: place,
  headSeq: place,

  reset: flag,
  hasMoreNewer: flag,
  epochMismatch: flag,
});

export type TranscriptAnswer = Omit<z.infer<typeof TranscriptAnswerSchema>, 'messages'> & {
  /** The rows that this app can read. */
  messages: TranscriptRow[];
  /** One for each value that was sent, since the machine's offsets count them all; null for one without an id. */
  marks: (RowMark | null)[];
};

/** Also resolves if the machine refused: `throwIfRefused` checks that. */
export async function askForTranscript(
  machineId: string,
  params: RpcParams,
  method: 'get-session-messages' | 'hydrate-transcript-entries' = 'get-session-messages',
): Promise<TranscriptAnswer> {
  const reply = requireField(await askMachine(machineId, method, params), 'messages', `${method} failed`);
  const answer = TranscriptAnswerSchema.parse(reply);
  return {
    ...answer,
    messages: readTranscriptRows(answer.messages),
    marks: answer.messages.map(readRowMark),
  };
}

/** Reads the rows in their order. Values that aren't rows are left out. */
export function readTranscriptRows(values: unknown): TranscriptRow[] {
  return Array.isArray(values) ? values.flatMap((value) => readTranscriptRow(value) ?? []) : [];
}

function readTranscriptRow(value: unknown): TranscriptRow | null {
  const row: TranscriptRow | null = parseAppendedLocalSessionMessage(value);
  if (!row || !isJsonObject(value)) return null;
  if (typeof value.payloadMode === 'string') row.payloadMode = value.payloadMode;
  return row;
}

function readRowMark(value: unknown): RowMark | null {
  if (!isJsonObject(value) || typeof value.id !== 'string') return null;
  return { id: value.id, seq: typeof value.seq === 'number' ? value.seq : undefined };
}

/** A row without a place in the ledger gets one in the order given. */
export function withPlaces(rows: readonly TranscriptRow[], after = 0): TranscriptWindowEntry[] {
  return rows.map((row, index) => ({ ...row, seq: row.seq ?? after + index + 1 }));
}

/** Null when the machine says that there is no plan, undefined when it says nothing. */
export function readPlanSnapshot(value: unknown): PlanSnapshot | null | undefined {
  if (value === null) return null;
  if (!isJsonObject(value) || typeof value.timestamp !== 'number') return undefined;
  const todos = normalizeTodosForState(value.todos);
  const { timestamp, sourceEntryId } = value;
  return todos
    ? {
        ...value,
        todos,
        timestamp,
        sourceEntryId: typeof sourceEntryId === 'string' ? sourceEntryId : undefined,
      }
    : undefined;
}
