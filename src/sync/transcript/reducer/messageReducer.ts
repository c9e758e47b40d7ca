/**
 * Turns the transcript's records, in whatever order and however often they come, into the messages of a conversation.
 * A call works on the records it is given and on the rows that these touch, never on the whole transcript.
 */
import type { AgentState } from '../../session/agentState';
import type { NormalizedMessage } from '../records/normalizedMessage';
import { clearUsage, processUsageData } from './livePlan';
import { parseMessageAsEvent } from './messageEvents';
import { applyAgentState } from './reducerPermissions';
import {
  agentImage,
  agentRow,
  agentTextRow,
  convertReducerMessageToMessage,
  rewriteUserRow,
  type UserRecord,
  userRow,
} from './reducerRows';
import { applySideRecords } from './reducerSidechains';
import { applyToolCalls, applyToolDeltas, applyToolResults, isNoisyInputCall } from './reducerTools';
import type { ReducerMessage, ReducerResult, ReducerState } from './reducerTypes';
import {
  type AgentRecord,
  createTracer,
  type SideRecord,
  type TracedRecord,
  traceMessages,
} from './sidechainTracer';

type EventRecord = Extract<NormalizedMessage, { role: 'event' }>;

/** New records, by what becomes of them. */
type Batch = {
  conversation: (UserRecord | AgentRecord)[];
  /** Those of the conversation that an agent wrote. */
  agent: AgentRecord[];
  events: EventRecord[];
  /** Rows of events that agents reported in ordinary records. */
  eventRows: ReducerMessage[];
  side: SideRecord[];
  isReady: boolean;
};

/** With this message a machine reports that a conversation's context was compacted. */
export const COMPACTION_COMPLETED = 'Compaction completed';

/** The messages with which a machine reports that the agent starts with an empty context. */
const EMPTY_CONTEXT_MESSAGES = new Set(['Context was reset', COMPACTION_COMPLETED]);

export function createReducer(): ReducerState {
  return {
    messages: new Map(),
    messageIds: new Map(),
    toolIdToMessageId: new Map(),
    sidechainToolIdToMessageId: new Map(),
    permissions: new Map(),
    sidechains: new Map(),
    taskRows: new Map(),
    pendingToolResults: new Map(),
    tracerState: createTracer(),
  };
}

export function reducer(
  state: ReducerState,
  records: readonly NormalizedMessage[],
  agentState: AgentState | null = null,
  now = Date.now(),
): ReducerResult {
  const changed = new Set<string>();
  const add = (row: ReducerMessage) => {
    state.messages.set(row.id, row);
    changed.add(row.id);
  };

  rewriteKnownUserRows(state, records, changed);
  const batch = sortBatch(state, traceMessages(state.tracerState, records));
  batch.eventRows.forEach(add);
  if (agentState) applyAgentState(state, agentState, callIds(batch.agent), changed, now);
  for (const record of batch.conversation) {
    if (record.role === 'agent') addAgentRows(state, record, add);
    else addUserRow(state, record, add);
  }
  applyToolCalls(state, batch.agent, changed);
  applyToolDeltas(state, batch.agent, changed);
  applyToolResults(state, batch.agent, changed);
  applySideRecords(state, batch.side, changed);
  for (const record of batch.events) add({ ...agentRow(record, 'mode-switch'), event: record.content });
  return reducerResult(state, changed, batch.isReady);
}

/** Updates the bubble of a sent message from the transcript's copy of it, or when its delivery state changes. */
function rewriteKnownUserRows(
  state: ReducerState,
  records: readonly NormalizedMessage[],
  changed: Set<string>,
): void {
  for (const record of records) {
    if (record.role !== 'user') continue;
    const row = state.messages.get(state.messageIds.get(record.id) ?? '');
    if (!row) continue;
    const isBubble = row.meta?.deliveryState !== undefined || record.meta?.deliveryState !== undefined;
    // A message that skipped the queue already looks final, but has this device's time.
    const isKnown = row.createdAt === record.createdAt && !row.images?.some(({ data }) => data !== undefined);
    if (!isBubble && isKnown) continue;
    rewriteUserRow(row, record);
    changed.add(row.id);
  }
}

function sortBatch(state: ReducerState, records: readonly TracedRecord[]): Batch {
  const batch: Batch = { conversation: [], agent: [], events: [], eventRows: [], side: [], isReady: false };
  for (const record of records) {
    if (record.sidechainId !== undefined) batch.side.push(record);
    else if (!state.messageIds.has(record.id)) sortMainRecord(state, record, batch);
  }
  return batch;
}

function sortMainRecord(state: ReducerState, record: NormalizedMessage, batch: Batch): void {
  if (record.role === 'event') {
    if (record.content.type === 'ready') {
      state.messageIds.set(record.id, record.id);
      batch.isReady = true;
      return;
    }
    if (record.content.type === 'message' && EMPTY_CONTEXT_MESSAGES.has(record.content.message)) {
      clearUsage(state, record.createdAt);
    }
    batch.events.push(record);
    return;
  }
  const event = parseMessageAsEvent(record);
  if (event) {
    state.messageIds.set(record.id, record.id);
    batch.eventRows.push({ ...agentRow(record, 'event'), event });
    return;
  }
  batch.conversation.push(record);
  if (record.role === 'agent') batch.agent.push(record);
}

function callIds(records: readonly AgentRecord[]): Set<string> {
  const ids = new Set<string>();
  for (const record of records) {
    for (const item of record.content) {
      if (item.type === 'tool-call' && !isNoisyInputCall(item)) ids.add(item.id);
    }
  }
  return ids;
}

function addUserRow(state: ReducerState, record: UserRecord, add: (row: ReducerMessage) => void): void {
  const row = userRow(record);
  state.messageIds.set(record.id, row.id);
  add(row);
}

/** Adds rows for texts, thinking and images. Images go with the last text before them. */
function addAgentRows(state: ReducerState, record: AgentRecord, add: (row: ReducerMessage) => void): void {
  state.messageIds.set(record.id, record.id);
  if (record.usage) processUsageData(state, record.usage, record.createdAt);
  let textRow: ReducerMessage | null = null;
  for (const [index, item] of record.content.entries()) {
    if (item.type === 'text' || item.type === 'thinking') {
      const row = agentTextRow(record, index, item);
      if (item.type === 'text') textRow = row;
      add(row);
    } else if (item.type === 'image') {
      const image = agentImage(item, record.id);
      if (!image) continue;
      if (textRow?.images) textRow.images.push(image);
      else if (textRow) textRow.images = [image];
      else add({ ...agentRow(record, index), text: '', images: [image] });
    }
  }
}

function reducerResult(state: ReducerState, changed: ReadonlySet<string>, isReady: boolean): ReducerResult {
  const result: ReducerResult = { messages: [] };
  for (const rowId of changed) {
    const row = state.messages.get(rowId);
    const message = row && convertReducerMessageToMessage(state, row);
    if (message) result.messages.push(message);
  }
  if (state.latestUsage) {
    const { timestamp: _, ...usage } = state.latestUsage;
    result.usage = usage;
  }
  if (isReady) result.hasReadyEvent = true;
  return result;
}
