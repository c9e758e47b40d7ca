/** The user's answers to an agent at work: permissions, questions, the session's goal and its limits. */
import { createKeyQueue } from '@/utils/keyQueue';
import { type GoalState, parseGoalState } from '../session/goalState';
import type { RpcParams } from '../socket/localHost';
import { storage } from '../store/storage';
import type { PermissionDecision } from '../transcript/records/normalizedMessage';
import { askSession, foldFailure, type MachineAnswer, throwIfRefused } from './envelope';

/** What changes a session's goal. A new one comes with a message or a new session. */
export type GoalAction =
  | { action: 'pause' | 'resume' | 'clear' }
  | { action: 'edit_objective'; objective: string }
  | { action: 'set_budget'; tokenBudget: number | null };

/** The sandbox changes under way, by session: how many there are, and the policy that the agent accepted last. */
const policyChanges = new Map<string, { accepted: string | undefined; open: number }>();
const policyCalls = createKeyQueue();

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

/** Shows the policy at once. When the machine does not take it the old one is back: the screen must not promise a stricter sandbox than the agent runs in. */
export async function sessionSetSandboxPolicy(sessionId: string, policy: string): Promise<void> {
  const { sessions, updateSessionSandboxPolicy } = storage.getState();
  const change = policyChanges.get(sessionId) ?? {
    accepted: sessions.get(sessionId)?.sandboxPolicy,
    open: 0,
  };
  policyChanges.set(sessionId, change);
  change.open += 1;
  updateSessionSandboxPolicy(sessionId, policy);
  try {
    await policyCalls.run(sessionId, () => send(sessionId, 'set-sandbox-policy', { policy }));
    change.accepted = policy;
  } catch (error) {
    // A newer choice that is still on its way stays on screen.
    if (change.open === 1 && change.accepted !== undefined)
      updateSessionSandboxPolicy(sessionId, change.accepted);
    throw error;
  } finally {
    change.open -= 1;
    if (change.open === 0) policyChanges.delete(sessionId);
  }
}

export function sessionSwitch(sessionId: string, target: string): Promise<MachineAnswer> {
  return askSession(sessionId, 'switch', { to: target });
}

async function send(sessionId: string, method: string, params: RpcParams): Promise<void> {
  throwIfRefused(await askSession(sessionId, method, params), `${method} failed`);
}
