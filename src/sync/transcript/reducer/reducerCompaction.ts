/** Shrinks a session's reducer state to what the messages in memory still need. */
import type { DisplayMessage, ReducerMessage, ReducerState } from './reducerTypes';
import { createTracer, type TracerState } from './sidechainTracer';
import { mainToolRow, sideToolRow, taskRowOf } from './toolRows';

export function compactReducerStateToMessages(
  state: ReducerState,
  resident: readonly DisplayMessage[],
): void {
  const rowIds = new Set(resident.map((message) => message.id));
  const recordIds = new Set(resident.flatMap((message) => message.realID || []));
  const sidechains = new Set<ReducerMessage[]>();
  const sidechainsOf = sidechainsByRecord(state);
  // The set grows while it is read: a side chain can contain task calls with side chains of their own.
  for (const recordId of recordIds) {
    for (const rows of sidechainsOf.get(recordId) ?? []) {
      sidechains.add(rows);
      for (const row of rows) {
        rowIds.add(row.id);
        recordIds.add(row.realID);
      }
    }
  }

  state.tracerState = tracerOfOpenTasks(state, rowIds, recordIds);
  const cutRecords = new Set<string>();
  for (const row of state.messages.values()) {
    if (!rowIds.has(row.id)) cutRecords.add(row.realID);
  }
  const hasRow = (rowId: string) => rowIds.has(rowId);
  retain(state.messages, (_, rowId) => hasRow(rowId));
  retain(state.toolIdToMessageId, hasRow);
  retain(state.sidechainToolIdToMessageId, hasRow);
  retain(state.taskRows, hasRow);
  retain(state.sidechains, (rows) => sidechains.has(rows));
  // A record that lost some of its rows is read again when the user scrolls back to them.
  retain(state.messageIds, (rowId, recordId) => {
    return hasRow(rowId) || (recordIds.has(recordId) && !cutRecords.has(recordId));
  });
}

/** A side chain stays with the record of its task call: the call's own row may be cut off and read again. */
function sidechainsByRecord(state: ReducerState): Map<string, ReducerMessage[][]> {
  const byRecord = new Map<string, ReducerMessage[][]>();
  for (const [callId, rows] of state.sidechains) {
    const recordId = taskRowOf(state, callId)?.realID ?? state.tracerState.toolIdToTaskId.get(callId);
    if (recordId !== undefined) byRecord.set(recordId, [...(byRecord.get(recordId) ?? []), rows]);
  }
  return byRecord;
}

/**
 * Sub-agents go on writing, even when their task call has left the window: what they write must neither wait for ever
 * nor show in the main chain. Everything else is forgotten.
 */
function tracerOfOpenTasks(
  state: ReducerState,
  rowIds: ReadonlySet<string>,
  recordIds: ReadonlySet<string>,
): TracerState {
  const { toolIdToTaskId, otherCalls, promptToTaskId, uuidToSidechainId } = state.tracerState;
  for (const calls of [toolIdToTaskId, otherCalls]) {
    retain(calls, (recordId, callId) => recordIds.has(recordId) || isRunning(state, callId));
  }
  retain(promptToTaskId, (callId) => toolIdToTaskId.has(callId));
  retain(uuidToSidechainId, (sidechainId) => rowIds.has(taskRowOf(state, sidechainId)?.id ?? ''));
  return { ...createTracer(), toolIdToTaskId, otherCalls, promptToTaskId, uuidToSidechainId };
}

/** The result of a call that has left the window is among those without a row. */
function isRunning(state: ReducerState, callId: string): boolean {
  const row = mainToolRow(state, callId) ?? sideToolRow(state, callId);
  return row ? row.tool.state === 'running' : !state.pendingToolResults.has(callId);
}

function retain<Key, Value>(map: Map<Key, Value>, isNeeded: (value: Value, key: Key) => boolean): void {
  for (const [key, value] of map) {
    if (!isNeeded(value, key)) map.delete(key);
  }
}
