/** Changes the model and the permission mode of a session that runs, and says what came of it. */
import { z } from 'zod';
import { elapsedSince } from '@/utils/clock';
import { createKeyQueue } from '@/utils/keyQueue';
import { isMissingHandlerError, isRetryableRelayError, isUnansweredChange } from '@/utils/rpcError';
import { storage } from '../store/storage';
import { changeAccess, chooseAccess, PERMISSION_MODE } from './agentAccess';
import {
  askMachine,
  askSession,
  foldFailure,
  type MachineAnswer,
  machineIdForSession,
  throwIfRefused,
} from './envelope';
import { changeModels } from './modelLists';
import { machineReconnectSession } from './sessionLifecycle';

/** How long a repeated choice of the same model counts as a second tap. */
export const REPEATED_MODEL_CHANGE_MS = 3_000;

const DEFAULT_EFFORT = 'default';
const MODEL_CHANGE_FAILED = 'Failed to update the session model selection.';

export const RuntimeControlOutcomeSchema = z.enum(['applied', 'restart_required', 'unsupported', 'failed']);
export type RuntimeControlOutcome = z.infer<typeof RuntimeControlOutcomeSchema>;

/** What changing a control of a running session leads to. */
export type RuntimeControlCapability = { outcome: RuntimeControlOutcome; reason: string | null };

/** `message` can be shown to the user. */
export type RuntimeControlResult = { outcome: RuntimeControlOutcome; message: string };

type Control = 'model' | 'permission mode';

type ModelChoice = { modelId: string; reasoningEffort?: string; fastMode?: boolean };

/** Changes run one after another, so that a slow answer never replaces the answer to a later choice. */
const changes = createKeyQueue();

/** Each session's last change of model. */
const modelChanges = new Map<string, { key: string; at: number }>();

export async function sessionApplyRuntimeModelChange(
  sessionId: string,
  machineId: string | null | undefined,
  modelId: string,
  reasoningEffort: string | undefined,
  control: RuntimeControlCapability,
  fastMode?: boolean,
): Promise<RuntimeControlResult> {
  if (control.outcome === 'unsupported') return describe('model', control);
  const key = [modelId, reasoningEffort, fastMode === undefined ? '-' : Number(fastMode)].join('::');
  const last = modelChanges.get(sessionId);
  if (last?.key === key && elapsedSince(last.at) < REPEATED_MODEL_CHANGE_MS)
    return describe('model', control);

  const change = { key, at: Date.now() };
  modelChanges.set(sessionId, change);
  const choice = { modelId, reasoningEffort, fastMode };
  const result = await foldFailure(
    () =>
      changes.run(`model:${sessionId}`, async () => {
        const { outcome, reason } = readOutcome(await switchModel(sessionId, machineId, choice), control);
        if (isAccepted(outcome)) showModel(sessionId, choice);
        return describe('model', { outcome, reason });
      }),
    (message): RuntimeControlResult => ({ outcome: 'failed', message }),
    MODEL_CHANGE_FAILED,
  );
  // The next try is no second tap: it must go to the machine.
  if (!isAccepted(result.outcome) && modelChanges.get(sessionId) === change) modelChanges.delete(sessionId);
  return result;
}

export const sessionApplyRuntimeProfileChange = sessionApplyRuntimeModelChange;

/** Changes the model through the machine. A session without a live agent is reconnected with the new model. */
export async function machineSwitchSessionModel(
  machineId: string,
  sessionId: string,
  modelId: string,
  reasoningEffort?: string,
  fastMode?: boolean,
): Promise<MachineAnswer> {
  const params = { sessionId, ...modelParams({ modelId, reasoningEffort, fastMode }) };
  const answer = await askMachine(machineId, 'switch-session-model', params);
  if (answer.success || !/not found/i.test(answer.error ?? '')) return answer;
  const { status } = await machineReconnectSession(machineId, sessionId, modelId);
  return status === 'reconnected' || status === 'already_connected'
    ? { success: true, outcome: 'applied' }
    : { success: false, error: 'Failed to reconnect the session to apply the model selection.' };
}

export async function sessionApplyPermissionModeChange(
  sessionId: string,
  mode: string,
  control: RuntimeControlCapability,
): Promise<RuntimeControlResult> {
  if (control.outcome !== 'applied') return describe('permission mode', control);
  return foldFailure(
    async () => {
      await chooseAccess(sessionId, PERMISSION_MODE, mode, (isWanted) =>
        setModeOnLiveSession(sessionId, mode, isWanted),
      );
      return describe('permission mode', control);
    },
    (message): RuntimeControlResult => ({ outcome: 'failed', message }),
    'Failed to update the session permission mode.',
  );
}

export function sessionSetPermissionMode(sessionId: string, mode: string): Promise<void> {
  return changeAccess(sessionId, PERMISSION_MODE, mode, async () =>
    throwIfRefused(
      await askSession(sessionId, 'set-permission-mode', { mode }),
      'set-permission-mode failed',
    ),
  );
}

/** The session's agent is not there to answer; waking the session may help. */
export function isReconnectableSessionRpcError(error: unknown): boolean {
  return !isUnansweredChange(error) && (isMissingHandlerError(error) || isRetryableRelayError(error));
}

/** The mode in which new sessions of a project begin. */
export async function machineSetProjectPermissionMode(
  machineId: string,
  workdir: string,
  mode: string,
): Promise<{ success: boolean; error?: string }> {
  return foldFailure(
    async () => {
      const params = { workdir, mode };
      const { success = true, error } = await askMachine(machineId, 'set-project-permission-mode', params);
      return { success, error };
    },
    (error) => ({ success: false, error }),
    'Failed to persist project permission mode',
  );
}

/** The model that compacts the context of sessions on that vendor's subscription. */
export function machineSetSubscriptionCompress(
  machineId: string,
  vendor: string,
  model: string | null,
): Promise<MachineAnswer> {
  return changeModels(machineId, 'set-subscription-compress', { vendor, model });
}

async function switchModel(
  sessionId: string,
  machineId: string | null | undefined,
  choice: ModelChoice,
): Promise<MachineAnswer> {
  try {
    return throwIfRefused(await askSession(sessionId, 'set-model', modelParams(choice)), MODEL_CHANGE_FAILED);
  } catch (error) {
    if (!machineId || isUnansweredChange(error)) throw error;
    const { modelId, reasoningEffort, fastMode } = choice;
    return throwIfRefused(
      await machineSwitchSessionModel(machineId, sessionId, modelId, reasoningEffort, fastMode),
      MODEL_CHANGE_FAILED,
    );
  }
}

/** Gives the session that has the mode now: a woken one may go on under another id. */
async function setModeOnLiveSession(
  sessionId: string,
  mode: string,
  isWanted: () => boolean,
): Promise<string | null> {
  try {
    await sessionSetPermissionMode(sessionId, mode);
    return sessionId;
  } catch (error) {
    const machineId = machineIdForSession(sessionId);
    if (!machineId || !isReconnectableSessionRpcError(error)) throw error;
    const { status, newSessionId } = await machineReconnectSession(machineId, sessionId);
    const target = (status === 'session_replaced' && newSessionId) || sessionId;
    if (!isWanted()) return null;
    await sessionSetPermissionMode(target, mode);
    return target;
  }
}

function modelParams({ modelId, reasoningEffort, fastMode }: ModelChoice): ModelChoice {
  return {
    modelId,
    reasoningEffort: reasoningEffort === DEFAULT_EFFORT ? undefined : reasoningEffort,
    fastMode,
  };
}

function showModel(sessionId: string, { modelId, reasoningEffort, fastMode }: ModelChoice): void {
  const { updateSessionMetadata, updateSessionRuntimeEffort, updateSessionFastMode } = storage.getState();
  updateSessionMetadata(sessionId, { modelId });
  if (reasoningEffort) updateSessionRuntimeEffort(sessionId, reasoningEffort);
  if (fastMode !== undefined) updateSessionFastMode(sessionId, fastMode);
}

function readOutcome(answer: MachineAnswer, control: RuntimeControlCapability): RuntimeControlCapability {
  return {
    outcome: RuntimeControlOutcomeSchema.catch(control.outcome).parse(answer.outcome),
    reason: typeof answer.reason === 'string' ? answer.reason : control.reason,
  };
}

function isAccepted(outcome: RuntimeControlOutcome): boolean {
  return outcome === 'applied' || outcome === 'restart_required';
}

function describe(control: Control, { outcome, reason }: RuntimeControlCapability): RuntimeControlResult {
  return { outcome, message: reason || plainMessage(control, outcome) };
}

function plainMessage(control: Control, outcome: RuntimeControlOutcome): string {
  if (outcome === 'applied') return `Updated the session ${control}.`;
  // A permission mode is only sent to an agent that applies it at once, so none was saved.
  return outcome === 'restart_required' && control === 'model'
    ? 'Saved the new model, but this session must restart before it applies.'
    : `This session cannot change its ${control} at runtime.`;
}
