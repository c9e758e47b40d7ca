/** Finds the rows of tool calls: by their call, and above a side chain. */
import type { ReducerMessage, ReducerState, ToolCall } from './reducerTypes';
import { isTaskTool } from './sidechainTracer';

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

export function addToolRow(state: ReducerState, emptyRow: ReducerMessage, tool: ToolCall): ToolRow {
  const row = Object.assign(emptyRow, { tool });
  state.messages.set(row.id, row);
  registerTaskRow(state, row);
  return row;
}

function registerTaskRow(state: ReducerState, row: ToolRow): void {
  if (isTaskTool(row.tool.name) && !state.taskRows.has(row.realID)) state.taskRows.set(row.realID, row.id);
}

/** A repeated call belongs to the record that repeats it, and its side chain goes with it. */
export function moveToolRow(state: ReducerState, row: ToolRow, recordId: string): void {
  const sidechain = state.sidechains.get(row.realID);
  if (sidechain && state.taskRows.get(row.realID) === row.id) {
    state.sidechains.delete(row.realID);
    state.sidechains.set(recordId, sidechain);
  }
  row.realID = recordId;
  registerTaskRow(state, row);
}

/** Absent while the record that holds the call has no place yet. */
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

/** Garbled records can name their own task call, or one below it, as the one that started them. */
export function opensSidechain(state: ReducerState, recordId: string, sidechainId: string): boolean {
  let id: string | undefined = sidechainId;
  while (id !== undefined && id !== recordId) id = taskRowOf(state, id)?.sidechainId;
  return id === recordId;
}
