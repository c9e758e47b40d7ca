/** The user's answers to an agent at work: permissions, questions, the session's goal and its limits. */
import { type GoalState, parseGoalState } from '../session/goalState';
import type { RpcParams } from '../socket/localHost';
import type { PermissionDecision } from '../transcript/records/normalizedMessage';
import { changeAccess, chooseAccess, SANDBOX_POLICY } from './agentAccess';
import { askSession, foldFailure, type MachineAnswer, throwIfRefused } from './envelope';

/** What changes a session's goal. A new one comes with a message or a new session. */
export type GoalAction =
  | { action: 'pause' | 'resume' | 'clear' }
  | { action: 'edit_objective'; objective: string }
  | { action: 'set_budget'; tokenBudget: number | null };

/** `mode` also switches the session's permission mode, and `allowTools` names tools to allow from now on. */
export async function sessionAllow(
  sessionId: string,
  requestId: string,
  mode?: string,
  allowTools?: readonly string[],
  decision?: PermissionDecision,
  /** The tool's input as the user changed it. */
  updatedInput?: unknown,
): Promise<void> {
  await send(sessionId, 'permission', {
    id: requestId,
    approved: true,
    mode,
    allowTools,
    decision,
    updatedInput,
  });
}

export async function sessionDeny(
  sessionId: string,
  requestId: string,
  mode?: string,
  allowTools?: readonly string[],
  decision?: PermissionDecision,
  reason?: string,
): Promise<void> {
  await send(sessionId, 'permission', {
    id: requestId,
    approved: false,
    mode,
    allowTools,
    decision,
    reason: reason || undefined,
  });
}

export async function sessionRespondToElicitation(
  sessionId: string,
  requestId: string,
  response: Readonly<Record<string, unknown>>,
): Promise<void> {
  await send(sessionId, 'elicitation', { id: requestId, response });
}

/** The agent goes on while the tool call runs. */
export async function sessionSendToBackground(sessionId: string, callId: string): Promise<void> {
  await send(sessionId, 'send-to-background', { callId });
}

export async function setSessionGoal(sessionId: string, action: GoalAction): Promise<void> {
  await send(sessionId, 'set-goal', action);
}

/** Polled while a goal is pursued; a failed request counts as no goal for now. */
export async function getSessionGoal(sessionId: string): Promise<GoalState | null> {
  return foldFailure(
    async () => parseGoalState(await askSession(sessionId, 'get-goal')),
    () => null,
  );
}

/** Shows a looser policy at once, and a stricter one when the agent has taken it. */
export function sessionSetSandboxPolicy(sessionId: string, policy: string): Promise<void> {
  const change = () => send(sessionId, 'set-sandbox-policy', { policy });
  return chooseAccess(sessionId, SANDBOX_POLICY, policy, async () => {
    await changeAccess(sessionId, SANDBOX_POLICY, policy, change);
    return sessionId;
  });
}

export function sessionSwitch(sessionId: string, target: string): Promise<MachineAnswer> {
  return askSession(sessionId, 'switch', { to: target });
}

async function send(sessionId: string, method: string, params: RpcParams): Promise<MachineAnswer> {
  return throwIfRefused(await askSession(sessionId, method, params), `${method} failed`);
}
