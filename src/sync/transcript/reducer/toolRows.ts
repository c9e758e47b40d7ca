/** Finds the rows of tool calls: by their call, and above a side chain. */
import type { ReducerMessage, ReducerState, ToolCall } from './reducerTypes';
import { isTaskTool, type SideRecord } from './sidechainTracer';

export type ToolRow = ReducerMessage & { tool: ToolCall };

export function mainToolRow(state: ReducerState, callId: string): ToolRow | undefined {
  return toolRow(state, state.toolIdToMessageId.get(callId));
}

export function sideToolRow(state: ReducerState, callId: string): ToolRow | undefined {
  return toolRow(state, state.sidechainToolIdToMessageId.get(callId));
}

function toolRow(state: ReducerState, rowId: string | undefined): ToolRow | undefined {
  const row = rowId === undefined ? undefined : state.messages.get(rowId);
  return row && hasTool(row) ? row : undefined;
}

function hasTool(row: ReducerMessage): row is ToolRow {
  return row.tool !== null;
}

export function addToolRow(
  state: ReducerState,
  emptyRow: ReducerMessage,
  callId: string,
  tool: ToolCall,
): ToolRow {
  const row = Object.assign(emptyRow, { tool });
  state.messages.set(row.id, row);
  // A call may have a row in two chains; its side chain shows under the first alone.
  if (isTaskTool(tool.name) && !state.taskRows.has(callId)) {
    state.taskRows.set(callId, row.id);
    row.taskCallId = callId;
  }
  return row;
}

/** Undefined while the record that contains the call has no place yet. */
export function taskRowOf(state: ReducerState, sidechainId: string): ReducerMessage | undefined {
  const rowId = state.taskRows.get(sidechainId);
  return rowId === undefined ? undefined : state.messages.get(rowId);
}

/** Side chains show under a row of the main chain, however deep they are nested. */
export function mainRowAbove(state: ReducerState, sidechainId: string): ReducerMessage | undefined {
  let row = taskRowOf(state, sidechainId);
  while (row?.sidechainId !== undefined) row = taskRowOf(state, row.sidechainId);
  return row;
}

/** True for a garbled record that names its own task call, or one below it, as the one that started it. */
export function opensOwnSidechain(state: ReducerState, record: SideRecord): boolean {
  const holdsCall = (id: string) =>
    record.content.some((item) => item.type === 'tool-call' && item.id === id);
  let id: string | undefined = record.sidechainId;
  while (id !== undefined && !holdsCall(id)) id = taskRowOf(state, id)?.sidechainId;
  return id !== undefined;
}
