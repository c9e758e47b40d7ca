/** Waking, stopping and removing sessions. The store follows only once the machine has agreed. */
import { z } from 'zod';
import { systemClock } from '@/utils/clock';
import { optionalFlag, optionalNumber, optionalText, readRows } from '@/utils/lenient';
import { nowOf } from '@/utils/otherClocks';
import { pause } from '@/utils/pause';
import { isTransientSocketFailure, isUnansweredChange } from '@/utils/rpcError';
import { isSessionOnThisMachine } from '../daemonTransport';
import { sessionVisibilityGuard } from '../session/visibilityGuard';
import { enginePort } from '../store/enginePort';
import { storage } from '../store/storage';
import { COMPACTION_COMPLETED } from '../transcript/reducer/messageReducer';
import { deletedHere } from './deletedHere';
import { askMachine, askSession, foldFailure, type MachineAnswer, machineIdForSession } from './envelope';

/** Sent to the agent when the user stops it. */
const ABORT_REASON =
  "The user doesn't want to proceed with this tool use. The tool use was rejected (eg. if it was a file edit, the new_string was NOT written to the file). STOP what you are doing and wait for the user to tell you how to proceed.";

/** How long a compaction whose answer was lost may take before it counts as unknown whether it was done. */
const COMPACTION_MAX_MS = 300_000;
const COMPACTION_CHECK_MS = 1_000;

const ReconnectAnswerSchema = z.looseObject({
  status: z.enum(['already_connected', 'reconnected', 'session_replaced', 'error']).catch('error'),
  /** The session that goes on in place of the requested one. */
  newSessionId: optionalText,
});

export type ReconnectAnswer = z.infer<typeof ReconnectAnswerSchema>;

/** The outcome of an operation, with the reason when it failed. */
export type Outcome = { success: boolean; message?: string };

const failed = (message: string): Outcome => ({ success: false, message });

/** Makes sure that the session has a running agent. With a model id, the agent restarts with that model. */
export async function machineReconnectSession(
  machineId: string,
  sessionId: string,
  modelId?: string,
): Promise<ReconnectAnswer> {
  const answer = await foldFailure(
    async () =>
      ReconnectAnswerSchema.parse(await askMachine(machineId, 'reconnect-session', { sessionId, modelId })),
    (): ReconnectAnswer => ({ status: 'error' }),
  );
  if (answer.status === 'already_connected' || answer.status === 'reconnected') {
    const { sessions, applySessions } = storage.getState();
    const session = sessions.get(answer.newSessionId ?? sessionId);
    const activeAt = Math.max(nowOf(machineId), session?.activeAt ?? 0);
    if (session) applySessions([{ ...session, connected: true, activeAt }]);
  }
  return answer;
}

/** Asks the machine if the session's agent can't do it. */
async function askSessionOrMachine(
  sessionId: string,
  method: string,
  machineMethod: string,
): Promise<MachineAnswer> {
  const machineId = machineIdForSession(sessionId);
  try {
    return await askSession(sessionId, method);
  } catch (error) {
    if (!machineId || isUnansweredChange(error)) throw error;
    return askMachine(machineId, machineMethod, { sessionId });
  }
}

/** Ends the session's agent, which also archives the session on its machine. */
export async function sessionKill(sessionId: string): Promise<MachineAnswer> {
  const machineId = machineIdForSession(sessionId);
  return foldFailure(
    () => askSessionOrMachine(sessionId, 'killSession', 'kill-session'),
    failed,
    machineId ? 'Machine RPC failed' : undefined,
  );
}

/** `beforeRemove` runs while the store still has the session. */
export async function sessionArchive(
  sessionId: string,
  options: { beforeRemove?: () => void } = {},
): Promise<Outcome> {
  const { success, message } = await sessionKill(sessionId);
  if (success === false) return { success, message };
  sessionVisibilityGuard.markArchived(sessionId);
  options.beforeRemove?.();
  storage.getState().deleteSession(sessionId, { isArchived: true });
  return { success: true };
}

export async function sessionUnarchive(sessionId: string, machineId: string): Promise<Outcome> {
  return foldFailure(async () => {
    const { success, error } = await askMachine(machineId, 'unarchive-session', { sessionId });
    if (success === false) return { success, message: error };
    sessionVisibilityGuard.markUnarchived(sessionId);
    enginePort.refreshSessions();
    return { success: true };
  }, failed);
}

/** `machineId` serves only a session whose own machine is not known. */
export async function sessionDelete(
  sessionId: string,
  machineId?: string | null,
  /** `clearDutyBinding` also takes the session's inbox source off it. */
  options: { clearDutyBinding?: boolean } = {},
): Promise<Outcome> {
  const target = machineIdForSession(sessionId) ?? machineId;
  if (!target) return failed('Missing machineId on session — cannot route delete to daemon');
  deletedHere.add(sessionId);
  const outcome = await foldFailure(async () => {
    const params = { sessionId, clearDutyBinding: options.clearDutyBinding || undefined };
    const { success = true, message } = await askMachine(target, 'delete-session', params);
    if (success) {
      sessionVisibilityGuard.markDeleted(sessionId);
      storage.getState().deleteSession(sessionId);
    }
    return { success, message };
  }, failed);
  if (!outcome.success) deletedHere.delete(sessionId);
  return outcome;
}

/** Stops the running turn. A session whose agent can't stop it is closed. */
export async function sessionAbort(sessionId: string): Promise<void> {
  try {
    await askSession(sessionId, 'abort', { reason: ABORT_REASON });
  } catch (error) {
    const machineId = machineIdForSession(sessionId);
    // Closing the session is more than what the user wants, so a lost connection is no reason for it.
    if (!machineId || isTransientSocketFailure(error)) throw error;
    const { success, message } = await askMachine(machineId, 'close-session', { sessionId });
    if (success === false) throw new Error(message || 'Failed to close session');
  }
}

const CompactAnswerSchema = z.looseObject({
  compacted: z.boolean().catch(false),
  /** The size of the context, in tokens. */
  before: optionalNumber,
  after: optionalNumber,
  /** Why nothing was compacted. */
  reason: optionalText,
});

export type CompactAnswer = z.infer<typeof CompactAnswerSchema>;

/** A long context takes longer than a call may. The transcript then shows when it is done, though not the sizes. */
export async function sessionCompact(sessionId: string): Promise<CompactAnswer> {
  const askedAfter = messagesOf(sessionId).at(-1)?.createdAt ?? 0;
  try {
    return CompactAnswerSchema.parse(await askSessionOrMachine(sessionId, 'compact', 'compact-session'));
  } catch (error) {
    if (!isUnansweredChange(error)) throw error;
    const deadline = systemClock.now() + COMPACTION_MAX_MS;
    for (; systemClock.now() < deadline; await pause(COMPACTION_CHECK_MS)) {
      if (showsCompactionAfter(sessionId, askedAfter)) return { compacted: true };
    }
    throw error;
  }
}

/** The user may load older pages meanwhile, which report earlier compactions. */
function showsCompactionAfter(sessionId: string, time: number): boolean {
  return messagesOf(sessionId).some(
    (message) =>
      message.createdAt > time &&
      message.kind === 'agent-event' &&
      message.event.type === 'message' &&
      message.event.message === COMPACTION_COMPLETED,
  );
}

function messagesOf(sessionId: string) {
  return storage.getState().sessionMessages.get(sessionId)?.messages ?? [];
}

export function sessionIsOnThisMachine(sessionId: string): Promise<boolean> {
  return isSessionOnThisMachine(sessionId);
}

const WorktreeSchema = z.looseObject({
  path: z.string(),
  branch: optionalText,
  isMain: optionalFlag,
  isCurrent: optionalFlag,
});

export type Worktree = z.infer<typeof WorktreeSchema>;

/** The working trees of the repository in which the session works. */
export async function machineListWorktrees(machineId: string, sessionId: string): Promise<Worktree[]> {
  return foldFailure(
    async () => {
      const { success, worktrees } = await askMachine(machineId, 'list-workdir-worktrees', { sessionId });
      return success === true ? readRows(worktrees, WorktreeSchema) : [];
    },
    () => [],
  );
}

/**
 * Opens the folder in the machine's file manager; with `dryRun` it only checks that the folder exists. The answer's
 * `exists` is false for a folder that is gone.
 */
export function machineOpenDirectory(
  machineId: string,
  path: string,
  options: { dryRun?: boolean } = {},
): Promise<MachineAnswer> {
  return askMachine(machineId, 'open-directory', { path, dryRun: options.dryRun });
}
