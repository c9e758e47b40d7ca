/** The rows of sub-agents' side chains. They show under the task call that opened the chain, never on their own. */
import { inLedgerOrder } from '@/utils/ledgerOrder';
import type { AgentToolCallItem, AgentToolResultItem } from '../records/normalizedMessage';
import { agentRow, agentTextRow } from './reducerRows';
import {
  addEarlierInput,
  bufferPendingToolResult,
  finishTool,
  isNoisyInputCall,
  mergeToolInput,
  resultOf,
} from './reducerTools';
import type { PendingToolResult, ReducerMessage, ReducerState, ToolCall } from './reducerTypes';
import type { SideRecord } from './sidechainTracer';
import {
  addToolRow,
  mainRowAbove,
  mainToolRow,
  opensOwnSidechain,
  sideToolRow,
  type ToolRow,
} from './toolRows';

/**
 * Adds the rows of each new record to the list of its chain, then marks the main row above as
 * changed, so that the task call is returned with its new children.
 */
export function applySideRecords(
  state: ReducerState,
  records: readonly SideRecord[],
  changed: Set<string>,
): void {
  for (const record of records) {
    if (state.messageIds.has(record.id)) continue;
    // Noted before the check below, so a record that is turned away there isn't tried again when
    // it is read twice.
    state.messageIds.set(record.id, record.id);
    // Display messages are built by following task calls into their chains recursively, which
    // wouldn't end if a chain contained the call that opens it.
    if (opensOwnSidechain(state, record)) continue;
    applySideRecord(state, record, changed);
    // There is no such row while the task call is unread. The rows then wait in `state.sidechains`
    // and show once the call has its row.
    const shownIn = mainRowAbove(state, record.sidechainId);
    if (shownIn) changed.add(shownIn.id);
  }
}

function applySideRecord(state: ReducerState, record: SideRecord, changed: Set<string>): void {
  const rows = sidechainRows(state, record.sidechainId);
  const add = (row: ReducerMessage) => {
    state.messages.set(row.id, row);
    insertInOrder(rows, row);
  };
  const [first] = record.content;
  // An opening record becomes a single row with the prompt, as if the user had written it. Its
  // other blocks aren't read.
  if (first?.type === 'sidechain') {
    add({ ...agentRow(record, 'sidechain-root'), role: 'user', text: first.prompt });
    return;
  }
  for (const [index, item] of record.content.entries()) {
    if (item.type === 'text' || item.type === 'thinking') {
      add(agentTextRow(record, index, item));
    } else if (item.type === 'tool-call' && !isNoisyInputCall(item)) {
      const known = sideToolRow(state, item.id);
      // A call known from another chain doesn't count as repeated and gets a new row here.
      const isRepeated = known?.sidechainId === record.sidechainId;
      const row = isRepeated ? repeatCall(known, record, item) : newCall(state, record, item);
      // A repeated call is in the list already, and `repeatCall` leaves its place alone, so the
      // list stays sorted.
      if (!isRepeated) insertInOrder(rows, row);
      takePermission(state, row, record, item, changed);
    } else if (item.type === 'tool-result') {
      applyResult(state, record, item, changed);
    }
  }
}

/** An older page brings earlier rows of a chain after its later ones. */
function insertInOrder(rows: ReducerMessage[], row: ReducerMessage): void {
  // The row goes behind the last one that isn't later than it. With rows at places 1, 3 and 3, a
  // new 3 goes to the end and a 2 to index 1; a 0 finds no such row, and -1 + 1 puts it at the
  // front.
  rows.splice(rows.findLastIndex((other) => inLedgerOrder(other, row) <= 0) + 1, 0, row);
}

function sidechainRows(state: ReducerState, sidechainId: string): ReducerMessage[] {
  const existing = state.sidechains.get(sidechainId);
  if (existing) return existing;
  const rows: ReducerMessage[] = [];
  state.sidechains.set(sidechainId, rows);
  return rows;
}

function newCall(state: ReducerState, record: SideRecord, item: AgentToolCallItem): ToolRow {
  const tool: ToolCall = {
    name: item.name,
    state: 'running',
    input: item.input,
    createdAt: record.createdAt,
    startedAt: null,
    completedAt: null,
    description: item.description,
  };
  const row = addToolRow(state, agentRow(record, `sidechain-tool:${item.id}`), item.id, tool);
  state.sidechainToolIdToMessageId.set(item.id, row.id);
  // The result stays in the buffer, where `applyToolCalls` can still find it for a main row of the
  // same call.
  const result = state.pendingToolResults.get(item.id);
  if (result) finishSideTool(row, item.id, result);
  return row;
}

function repeatCall(row: ToolRow, record: SideRecord, item: AgentToolCallItem): ToolRow {
  if (inLedgerOrder(record, row) < 0) {
    addEarlierInput(row.tool, item.input);
    return row;
  }
  // The row's `seq` and `createdAt` stay, unlike in the main chain, and a finished call stays
  // finished.
  row.realID = record.id;
  row.tool.description = item.description;
  mergeToolInput(row.tool, item.input);
  return row;
}

/** The user may have been asked about the call in the main chain, where it then has a row too. */
function takePermission(
  state: ReducerState,
  row: ToolRow,
  record: SideRecord,
  item: AgentToolCallItem,
  changed: Set<string>,
): void {
  const main = mainToolRow(state, item.id);
  if (!main?.tool.permission) return;
  // A copy, so that a later change to one row's permission doesn't alter the other's.
  row.tool.permission = { ...main.tool.permission };
  if (main.tool.state !== 'running') return;
  // With a start time and its details, an approval counts as settled in `reducerPermissions`.
  main.tool.startedAt = record.createdAt;
  main.tool.description = item.description;
  changed.add(main.id);
}

function applyResult(
  state: ReducerState,
  record: SideRecord,
  item: AgentToolResultItem,
  changed: Set<string>,
): void {
  const callId = item.tool_use_id;
  const result = resultOf(record, item);
  const row = sideToolRow(state, callId);
  // A second result for a finished call is dropped, since neither branch applies to it.
  if (!row) bufferPendingToolResult(state, callId, result);
  else if (row.tool.state === 'running') finishSideTool(row, callId, result);
  // The same result also ends the call's main row, which would otherwise go on running.
  const main = mainToolRow(state, callId);
  if (main?.tool.state === 'running') {
    finishTool(main.tool, callId, result);
    changed.add(main.id);
  }
}

function finishSideTool(row: ToolRow, callId: string, result: PendingToolResult): void {
  finishTool(row.tool, callId, result);
  row.resultRealID = result.rowId;
}
