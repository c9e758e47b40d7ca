/** Tool calls of the main chain: the call, its streamed input and its result meet in one row, in any order. */
import { asJsonObject, isJsonObject } from '@/utils/json';
import { inLedgerOrder } from '@/utils/ledgerOrder';
import type { AgentToolCallItem, AgentToolResultItem } from '../records/normalizedMessage';
import { updateLatestTodosFromTool } from './livePlan';
import { answerDetails, refuseTool } from './reducerPermissions';
import { agentRow } from './reducerRows';
import type { PendingToolResult, ReducerState, ToolCall } from './reducerTypes';
import type { AgentRecord } from './sidechainTracer';
import { addToolRow, mainToolRow, type ToolRow } from './toolRows';

/**
 * Bounds the results that wait for a call. A call whose result has been pushed out shows as
 * running when it is read.
 */
const PENDING_RESULTS_MAX = 512;

/**
 * Entries must be in lower case and without outer spaces, because names are compared in that form.
 */
const NOISY_INPUT_TOOLS = new Set(['write_stdin', 'functions__write_stdin']);

/** True for key presses sent to a running program, which would fill the transcript. */
export function isNoisyInputCall(item: AgentToolCallItem): boolean {
  return NOISY_INPUT_TOOLS.has(item.name.trim().toLowerCase());
}

/**
 * Gives every call a row or merges it into the one it has, then applies a result that was read
 * earlier.
 */
export function applyToolCalls(
  state: ReducerState,
  records: readonly AgentRecord[],
  changed: Set<string>,
): void {
  for (const record of records) {
    for (const item of record.content) {
      // A skipped call has no row, so its deltas are ignored and its result waits in the buffer
      // until newer ones push it out.
      if (item.type !== 'tool-call' || isNoisyInputCall(item)) continue;
      const known = mainToolRow(state, item.id);
      // A record that was only partly in the resident window is read again for its other rows.
      if (known?.realID === record.id) continue;
      if (known) repeatCall(known, record, item);
      const row = known ?? newCall(state, record, item);
      changed.add(row.id);

      const result = state.pendingToolResults.get(item.id);
      // A call that the user refused is in the error state from the start, so its waiting result
      // isn't applied. It is still removed from the buffer below.
      if (result && row.tool.state === 'running') applyToolResult(state, row, item.id, result);
      if (result) state.pendingToolResults.delete(item.id);
      updateLatestTodosFromTool(state, row.tool, row.tool.createdAt);
    }
  }
}

export function applyToolDeltas(
  state: ReducerState,
  records: readonly AgentRecord[],
  changed: Set<string>,
): void {
  for (const record of records) {
    for (const item of record.content) {
      if (item.type !== 'tool-call-delta') continue;
      const row = mainToolRow(state, item.id);
      // Also skips a delta whose call has no row: deltas aren't buffered as results are.
      if (row?.tool.state !== 'running') continue;
      changed.add(row.id);
      if (!isJsonObject(item.patch)) continue;
      // Makes a new object instead of writing into the old one, which messages returned earlier
      // still share, since their copy of the tool is shallow.
      row.tool.input = { ...asJsonObject(row.tool.input), ...item.patch };
      const { elapsedTimeSeconds: elapsed } = item.patch;
      if (typeof elapsed === 'number' && Number.isFinite(elapsed) && elapsed >= 0) {
        // Seconds are turned into milliseconds and counted back from the record: at 10,000 with 5
        // elapsed, the tool started at 5000. The lower bound keeps a large value from giving a
        // negative time.
        row.tool.startedAt = Math.max(0, record.createdAt - elapsed * 1000);
      }
    }
  }
}

export function applyToolResults(
  state: ReducerState,
  records: readonly AgentRecord[],
  changed: Set<string>,
): void {
  for (const record of records) {
    for (const item of record.content) {
      if (item.type !== 'tool-result') continue;
      const result = resultOf(record, item);
      const row = mainToolRow(state, item.tool_use_id);
      if (!row) bufferPendingToolResult(state, item.tool_use_id, result);
      else if (row.tool.state === 'running') {
        applyToolResult(state, row, item.tool_use_id, result);
        changed.add(row.id);
      }
    }
  }
}

export function bufferPendingToolResult(
  state: ReducerState,
  callId: string,
  result: PendingToolResult,
): void {
  // A Map keeps the order in which its keys were first set, so the loop meets the oldest first. A
  // result that replaces another under the same id keeps the old one's age.
  state.pendingToolResults.set(callId, result);
  for (const oldest of state.pendingToolResults.keys()) {
    if (state.pendingToolResults.size <= PENDING_RESULTS_MAX) break;
    state.pendingToolResults.delete(oldest);
  }
}

export function applyToolResult(
  state: ReducerState,
  row: ToolRow,
  callId: string,
  result: PendingToolResult,
): void {
  // Callers check that the tool is running, since this overwrites whatever state and result it
  // has.
  finishTool(row.tool, callId, result);
  row.resultRealID = result.rowId;
  updateLatestTodosFromTool(state, row.tool, result.createdAt);
}

export function resultOf(record: AgentRecord, item: AgentToolResultItem): PendingToolResult {
  const { content, is_error: isError, permissions } = item;
  return { rowId: record.id, createdAt: record.createdAt, content, isError, permissions };
}

export function finishTool(tool: ToolCall, callId: string, result: PendingToolResult): void {
  tool.state = result.isError ? 'error' : 'completed';
  tool.result = result.content;
  tool.completedAt = result.createdAt;
  // Without an answer in the result, the permission that the tool already has stays.
  if (!result.permissions) return;
  const { result: answer, date, ...details } = result.permissions;
  const current = tool.permission;
  // Every answer but `approved` counts as denied. The date marks the answer as the transcript's
  // own, after which `reducerPermissions` no longer replaces it. The mode and the allowed tools
  // come from the result alone, while the reason is kept from before and the decision falls back
  // to the earlier one.
  tool.permission = {
    id: callId,
    status: answer === 'approved' ? 'approved' : 'denied',
    date,
    ...answerDetails({
      ...details,
      reason: current?.reason,
      decision: details.decision ?? current?.decision,
    }),
  };
}

/**
 * Merges a newer input into the current one, which wins once the user was asked about the call, since it is what they
 * were shown.
 */
export function mergeToolInput(tool: ToolCall, input: unknown): void {
  // An input that is no object can't be merged by key, so the current one stays.
  if (!isJsonObject(input)) return;
  const current = asJsonObject(tool.input);
  // The later spread wins, so the two orders decide whose value is kept for a shared key; keys
  // that just one side has survive either way. `terminalInteraction` is set last and thus follows
  // the newer call even after a permission.
  tool.input = {
    ...(tool.permission ? { ...input, ...current } : { ...current, ...input }),
    ...(Object.hasOwn(input, 'terminalInteraction') && { terminalInteraction: input.terminalInteraction }),
  };
}

/** An older page can contain an earlier record of a call: it adds what the later one left out. */
export function addEarlierInput(tool: ToolCall, input: unknown): void {
  // The current input is spread last: an earlier `{ command: 'ls', cwd: '/a' }` under `{ command:
  // 'ls -la' }` adds `cwd` and leaves the command.
  if (isJsonObject(input)) tool.input = { ...input, ...asJsonObject(tool.input) };
}

function newCall(state: ReducerState, record: AgentRecord, item: AgentToolCallItem): ToolRow {
  // Entries are written by `applyAgentState`, which has to run before the calls of its batch get
  // their rows.
  const request = state.permissions.get(item.id);
  const tool: ToolCall = {
    name: item.name,
    state: 'running',
    input: request?.arguments ?? item.input,
    createdAt: request?.createdAt ?? record.createdAt,
    startedAt: record.createdAt,
    completedAt: null,
    description: item.description,
    callId: item.id,
  };
  if (request) {
    tool.permission = { id: item.id, status: request.status, ...answerDetails(request) };
    // Puts the tool in the error state, so later deltas and results pass it by. A pending or
    // approved call goes on as running.
    if (request.status === 'denied' || request.status === 'canceled') {
      refuseTool(tool, request.completedAt ?? record.createdAt, request.reason);
    }
  }
  const row = addToolRow(state, agentRow(record, `tool:${item.id}`), item.id, tool);
  // The id is made from the first record and stays when the call is repeated, so this entry
  // remains valid.
  state.toolIdToMessageId.set(item.id, row.id);
  return row;
}

function repeatCall(row: ToolRow, record: AgentRecord, item: AgentToolCallItem): void {
  const { tool } = row;
  // The row keeps its place, by which its neighbours are sorted.
  if (inLedgerOrder(record, row) < 0) {
    addEarlierInput(tool, item.input);
    return;
  }
  // Moves the row to the newer record, which `applyToolCalls` then recognises by this id and skips
  // if it is read again.
  row.realID = record.id;
  row.seq = record.seq;
  row.createdAt = record.createdAt;
  tool.callId = item.id;
  tool.description = item.description;
  tool.startedAt = record.createdAt;
  mergeToolInput(tool, item.input);
  // A record that comes late can be older than the call's result: that call doesn't run again.
  const runsAgain = tool.completedAt === null || record.createdAt >= tool.completedAt;
  // A call that ended in an error isn't restarted. For one completed at 30, a repeat at 40 clears
  // the result and the end time, so that the next result is accepted; a repeat at 25 leaves them.
  if (tool.permission?.status === 'approved' && tool.state === 'completed' && runsAgain) {
    tool.state = 'running';
    tool.completedAt = null;
    tool.result = undefined;
  }
}
