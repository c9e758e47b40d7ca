/** Reads the full records of chosen messages: the windows of newer machines contain long ones only in part. */
import { inLedgerOrder } from '@/utils/ledgerOrder';
import type { SyncMembers } from '../engine/syncMembers';
import { machineIdForSession, requireMachineId, unwrapOrThrow } from '../ops/envelope';
import { storage } from '../store/storage';
import type { NormalizedMessage } from '../transcript/records/normalizedMessage';
import type { PersistedRow } from '../transcript/records/persistedRows';
import { normalizePersistedSessionMessages } from '../transcript/records/replayPersistedRows';
import type { HydratedRows } from '../transcript/windowSync/transcriptEffectRunner';
import { supportsTranscriptViewSyncV2 } from './openRoute';
import { askForTranscript } from './transcriptAnswers';

/** The most that a machine returns of one transcript at once. */
const DETAIL_MAX_IDS = 500;
/** Full records can be long. This many arrive before a call times out. */
const SLICE_IDS = 100;

export class MessageDetails {
  /** The rows that a window's state machine has fetched for a running read, by session. */
  private readonly hydrated = new Map<string, Map<string, PersistedRow>>();

  constructor(private readonly sync: Pick<SyncMembers, 'transcriptSyncRunner'>) {}

  /**
   * Resolves to the messages, oldest first. Nothing is written to the store, and messages that the machine doesn't know
   * are missing.
   */
  async loadSessionMessageDetails(
    sessionId: string,
    messageIds: readonly string[],
  ): Promise<NormalizedMessage[]> {
    const ids = [...new Set(messageIds)].slice(0, DETAIL_MAX_IDS);
    if (ids.length === 0 || !machineIdForSession(sessionId)) return [];
    const rows = supportsTranscriptViewSyncV2(sessionId)
      ? await this.readFullRows(sessionId, ids)
      : await readRowsOf(sessionId, ids);
    return normalizePersistedSessionMessages(sessionId, rows, {
      inputOrder: 'oldest-first',
      applyEffects: false,
    });
  }

  keepHydrated(sessionId: string, rows: readonly PersistedRow[]): void {
    const rowsById = this.hydrated.get(sessionId) ?? new Map<string, PersistedRow>();
    for (const row of rows) rowsById.set(row.id, row);
    this.hydrated.set(sessionId, rowsById);
  }

  readonly clearHydrated = (): void => this.hydrated.clear();

  private async readFullRows(sessionId: string, ids: readonly string[]): Promise<PersistedRow[]> {
    const { transcriptSyncRunner } = this.sync;
    const rows: PersistedRow[] = [];
    if (transcriptSyncRunner.state(sessionId).phase === 'first_painted') {
      await transcriptSyncRunner.dispatch(sessionId, { kind: 'expand-hydrate', entryIds: ids });
      rows.push(...this.takeHydrated(sessionId, ids));
    }
    // The state machine doesn't fetch again what was expanded before.
    const found = new Set(rows.map(({ id }) => id));
    const missing = ids.filter((id) => !found.has(id));
    if (missing.length === 0) return rows;
    const epoch = storage.getState().sessionMessages.get(sessionId)?.ledgerEpoch ?? null;
    const failure = 'hydrate-transcript-entries detail load failed';
    const { hydratedRows } = await hydrateEntries(sessionId, missing, epoch, failure);
    return [...rows, ...hydratedRows].sort(inLedgerOrder);
  }

  private takeHydrated(sessionId: string, ids: readonly string[]): PersistedRow[] {
    const rowsById = this.hydrated.get(sessionId);
    const taken = ids.flatMap((id) => rowsById?.get(id) ?? []);
    for (const { id } of taken) rowsById?.delete(id);
    if (rowsById?.size === 0) this.hydrated.delete(sessionId);
    return taken.sort(inLedgerOrder);
  }
}

/** The full rows of a session whose machine keeps its transcript as a ledger. */
export function hydrateEntries(
  sessionId: string,
  ids: readonly string[],
  expectedEpoch: number | null,
  failure: string,
): Promise<HydratedRows> {
  return hydrateSlices(ids.slice(0, DETAIL_MAX_IDS), async (messageIds) => {
    const answer = await askForTranscript(
      requireMachineId(sessionId),
      { sessionId, messageIds, ...(expectedEpoch !== null && { expectedEpoch }) },
      'hydrate-transcript-entries',
    );
    unwrapOrThrow(answer, failure);
    const { ledgerEpoch, messages, epochMismatch } = answer;
    return { ledgerEpoch: ledgerEpoch ?? expectedEpoch ?? 0, hydratedRows: messages, epochMismatch };
  });
}

/** Reads the rows in several calls, one after the other, and returns them together, oldest first. */
export async function hydrateSlices(
  ids: readonly string[],
  readSlice: (ids: readonly string[]) => Promise<HydratedRows>,
): Promise<HydratedRows> {
  const hydratedRows: PersistedRow[] = [];
  let ledgerEpoch = 0;
  for (let start = 0; start < ids.length; start += SLICE_IDS) {
    const slice = await readSlice(ids.slice(start, start + SLICE_IDS));
    // The rows read so far belong to a ledger that is gone.
    if (slice.epochMismatch) return { ...slice, hydratedRows: [] };
    hydratedRows.push(...slice.hydratedRows);
    ledgerEpoch = slice.ledgerEpoch;
  }
  return { ledgerEpoch, hydratedRows: hydratedRows.sort(inLedgerOrder), epochMismatch: false };
}

async function readRowsOf(sessionId: string, messageIds: readonly string[]): Promise<PersistedRow[]> {
  const answer = await askForTranscript(requireMachineId(sessionId), { sessionId, messageIds });
  unwrapOrThrow(answer, 'get-session-messages detail load failed');
  return answer.messages;
}
