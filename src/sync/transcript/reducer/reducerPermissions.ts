/** Applies the user's answers to permission requests to the tool calls that needed them. */
import { plainDataEqual } from '@/utils/plainDataEqual';
import type { AgentState, CompletedRequest } from '../../session/agentState';
import type { PermissionEntry, ReducerState, ToolCall, ToolPermission } from './reducerTypes';
import { mainToolRow } from './toolRows';

type AnswerDetails = Pick<ToolPermission, 'reason' | 'mode' | 'allowedTools' | 'decision'>;
type GivenDetails = { [Key in keyof AnswerDetails]: AnswerDetails[Key] | null };

/** @param callsInBatch calls whose rows are created next, and then read the entries that are written here */
export function applyAgentState(
  state: ReducerState,
  agentState: AgentState,
  callsInBatch: ReadonlySet<string>,
  changed: Set<string>,
  now: number,
): void {
  const open = agentState.requests ?? {};
  const completed = agentState.completedRequests ?? {};
  for (const [callId, request] of Object.entries(open)) {
    if (Object.hasOwn(completed, callId)) continue;
    state.permissions.set(callId, {
      tool: request.tool,
      arguments: request.arguments,
      createdAt: request.createdAt || now,
      status: 'pending',
    });
  }
  for (const [callId, request] of Object.entries(completed)) {
    const row = mainToolRow(state, callId);
    if (row) {
      if (!takeAnswer(row.tool, callId, request, now)) continue;
      changed.add(row.id);
    } else if (!callsInBatch.has(callId) && Object.hasOwn(open, callId)) {
      continue;
    }
    state.permissions.set(callId, completedEntry(request, now));
  }
}

/** Leaves out the details that have no value. */
export function answerDetails({ reason, mode, allowedTools, decision }: GivenDetails): AnswerDetails {
  const details: AnswerDetails = {};
  if (reason) details.reason = reason;
  if (mode) details.mode = mode;
  if (allowedTools) details.allowedTools = allowedTools;
  if (decision) details.decision = decision;
  return details;
}

export function refuseTool(tool: ToolCall, completedAt: number, reason: string | null | undefined): void {
  tool.state = 'error';
  tool.completedAt = completedAt;
  if (reason && tool.result === undefined) tool.result = { error: reason };
}

function completedEntry(request: CompletedRequest, now: number): PermissionEntry {
  return {
    tool: request.tool || 'unknown',
    arguments: request.arguments,
    createdAt: request.createdAt || now,
    ...(request.completedAt && { completedAt: request.completedAt }),
    status: request.status,
    ...answerDetails(request),
  };
}

/** Returns false if the answer changes nothing. */
function takeAnswer(tool: ToolCall, callId: string, request: CompletedRequest, now: number): boolean {
  const current = tool.permission;
  if (current && isSettled(tool, current, request)) return false;
  const reason = request.reason || current?.reason;
  const permission = { id: callId, status: request.status, ...answerDetails({ ...request, reason }) };
  if (plainDataEqual(current, permission)) return false;
  tool.permission = permission;
  if (request.status !== 'approved' && tool.state === 'running') {
    refuseTool(tool, request.completedAt || now, request.reason);
  }
  return true;
}

/** The transcript's own answer is final, and so is the approval of a started tool, once its details are there. */
function isSettled(tool: ToolCall, current: ToolPermission, request: CompletedRequest): boolean {
  if (current.date !== undefined) return true;
  if (current.status !== 'approved' || tool.startedAt === null) return false;
  return request.status !== 'approved' || Boolean(current.mode ?? current.allowedTools ?? current.decision);
}
