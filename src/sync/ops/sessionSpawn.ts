/** Starts sessions on a machine: in a folder, as a thread, or as a fork of another thread. */
import { z } from 'zod';
import { modelsLocked } from '@/config/editionFeatures';
import { managedModelsVisible } from '@/config/storefrontPolicy';
import { settleWithin } from '@/net/withTimeout';
import { optionalText } from '@/utils/lenient';
import { nowOf } from '@/utils/otherClocks';
import { isUnansweredChange } from '@/utils/rpcError';
import { apiSocket } from '../apiSocket';
import { DefaultModelInvalidSessionError, parseDefaultModelInvalidError } from '../models/defaultModel';
import { pinnedModelIdForNewSession } from '../models/lastSelectedModel';
import { shouldShowThreadInHistory } from '../session/threadSurface';
import type { RpcParams } from '../socket/localHost';
import { storage } from '../store/storage';
import type { IncomingSession } from '../store/types';
import type { InitialGoal } from '../submissions/sendPayload';
import {
  askMachine,
  foldFailure,
  type MachineAnswer,
  readAnswer,
  refusal,
  throwIfRefused,
  withoutMissing,
} from './envelope';
import { machineListModels } from './modelLists';
import { machineGetSession, machineListSessionsOrThrow } from './sessionLists';
import { readSessionRow } from './sessionRow';
import { createdFromNow, withLookUp } from './withLookUp';

const OWN_VENDOR = 'norvo';
const UNNAMED_HOST = 'local-shell';
/** How long a new conversation waits for the list of models. */
const PIN_CHECK_TIMEOUT_MS = 3_000;

export type SpawnSessionOptions = {
  machineId: string;
  /** An absolute path. */
  directory: string;
  /** Whether the folder may be created when it is missing. */
  approvedNewDirectoryCreation?: boolean;
  token?: string;
  /** The vendor whose agent runs the session. */
  agent?: string;
  modelId?: string;
  reasoningEffort?: string;
  initialGoal?: InitialGoal;
  environmentVariables?: Readonly<Record<string, string>>;
  permissionMode?: string;
};

const SpawnAnswerSchema = z.looseObject({
  /** "success", "error", or "requestToApproveDirectoryCreation" when the folder is missing and may not be made. */
  type: z.string().catch('error'),
  sessionId: optionalText,
  directory: optionalText,
  errorMessage: optionalText,
});

export type SpawnSessionResult = z.infer<typeof SpawnAnswerSchema>;

/** The new session is in the store as soon as this completes. */
export function machineSpawnNewSession(options: SpawnSessionOptions): Promise<SpawnSessionResult> {
  return foldFailure(
    async () => {
      const { machineId, approvedNewDirectoryCreation = false, ...params } = options;
      const modelId = options.modelId || (await resolveStoreSafeDefaultModel(machineId, options.agent));
      const request = { ...params, type: 'spawn-in-directory', approvedNewDirectoryCreation, modelId };
      const answer = SpawnAnswerSchema.parse(
        readAnswer(await askForSession(machineId, 'spawn-pellu-session', request)),
      );
      if (answer.type === 'success' && answer.sessionId) {
        const spawnedAt = nowOf(machineId);
        seedSession(answer.sessionId, { ...options, modelId }, spawnedAt);
        void fetchSpawnedSession(machineId, answer.sessionId, spawnedAt);
      }
      return answer;
    },
    (errorMessage): SpawnSessionResult => ({ type: 'error', errorMessage }),
    'Failed to spawn session',
  );
}

export type ThreadInput = Readonly<Record<string, unknown>> & {
  agent?: string;
  workdir?: string;
  modelId?: string;
};

/**
 * Null when the machine made no thread. It only rejects if the machine may have made one, or if its default model can't be
 * used, as the user can do something about that.
 */
export async function machineCreateThread(
  machineId: string,
  input: ThreadInput,
): Promise<IncomingSession | null> {
  const create = async () => {
    const modelId = input.modelId || (await resolveStoreSafeDefaultModel(machineId, input.agent));
    return askForSession(machineId, 'create-thread', { ...input, modelId });
  };
  const answer = await create().catch((error: unknown) => {
    if (isUnansweredChange(error)) throw error;
    return null;
  });
  const invalidDefault = parseDefaultModelInvalidError(answer);
  if (invalidDefault) throw new DefaultModelInvalidSessionError(invalidDefault);
  return readThread(readAnswer(answer), machineId);
}

/** Begins a thread that knows what the other one said, up to the message where one is named. */
export function machineCreateForkThreadDetailed(
  machineId: string,
  parentThreadId: string,
  options: { title?: string; messageId?: string; workdir?: string } = {},
): Promise<{ session: IncomingSession | null; error?: string }> {
  return foldFailure(
    async () => {
      const request = { parentThreadId, ...options };
      const answer = readAnswer(await askForSession(machineId, 'create-fork-thread', request));
      const session = readThread(answer, machineId);
      return session ? { session } : { session, error: answer.error };
    },
    (error) => ({ session: null, error }),
  );
}

export function machineSendThreadMessage(
  machineId: string,
  threadId: string,
  message: string,
): Promise<MachineAnswer> {
  return foldFailure(() => askMachine(machineId, 'send-thread-message', { threadId, message }), refusal);
}

const FreshStartSchema = z.looseObject({
  /** "empty" when the conversation had not begun yet. */
  outcome: z.string().catch(''),
  sessionId: optionalText,
});

export type FreshStart = z.infer<typeof FreshStartSchema>;

/** Begins a persona's main conversation anew. While its agent is replying the failure's text holds "CONVERSATION_BUSY". */
export async function machineConversationStartFresh(
  machineId: string,
  threadId: string,
): Promise<FreshStart> {
  const answer = await askMachine(machineId, 'conversation-start-fresh', { threadId });
  return FreshStartSchema.parse(throwIfRefused(answer, 'conversation-start-fresh failed'));
}

/**
 * The model of a new session for which none was chosen: the one last used on the machine, if the machine still lists it.
 * Without one the machine takes its default. Where not all models may be offered, that could be one that the
 * user can't see, so that a listed one is named in any case.
 */
export async function resolveStoreSafeDefaultModel(
  machineId: string,
  vendor?: string,
): Promise<string | undefined> {
  if (vendor && vendor !== OWN_VENDOR) return undefined;
  const pinned = pinnedModelIdForNewSession(machineId);
  const leavesItToMachine = managedModelsVisible() && !modelsLocked();
  if (!pinned && leavesItToMachine) return undefined;
  try {
    const request = machineListModels(machineId);
    const { models, defaultModelId } = await (leavesItToMachine
      ? settleWithin(request, PIN_CHECK_TIMEOUT_MS, 'Checking the pinned model timed out')
      : request);
    const isListed = (id: string | undefined) => models.some((model) => model.id === id);
    if (leavesItToMachine) return isListed(pinned) ? pinned : undefined;
    return [pinned, defaultModelId].find(isListed) ?? models[0]?.id ?? pinned;
  } catch {
    // Nothing says that the machine no longer has it.
    return pinned;
  }
}

/** Asks for a new session. If the answer is lost, it is the newest one that the machine has made since. */
function askForSession(machineId: string, method: string, request: RpcParams): Promise<unknown> {
  const isNew = createdFromNow(machineId, storage.getState().sessions);
  const ask = () => apiSocket.machineRPC(machineId, method, withoutMissing(request));
  return withLookUp(ask, async () => {
    const sessions = await machineListSessionsOrThrow(machineId);
    const [thread] = sessions
      .filter((session) => isNew(session.id, session.createdAt) && shouldShowThreadInHistory(session))
      .sort((a, b) => b.createdAt - a.createdAt);
    return thread && { success: true, type: 'success', sessionId: thread.id, thread };
  });
}

/** Lists then show the session before the machine has reported it. `now` is the machine's time, as in its reports. */
function seedSession(
  sessionId: string,
  { machineId, directory, agent, modelId }: SpawnSessionOptions,
  now: number,
): void {
  const { sessions, applySessions } = storage.getState();
  const current = sessions.get(sessionId);
  const { vendor, flavor } = current?.metadata ?? {};
  applySessions([
    {
      seq: 0,
      createdAt: now,
      metadataVersion: 0,
      agentState: null,
      agentStateVersion: 0,
      ...current,
      id: sessionId,
      updatedAt: now,
      active: true,
      connected: undefined,
      activeAt: now,
      metadata: {
        path: directory,
        host: UNNAMED_HOST,
        ...current?.metadata,
        machineId,
        vendor: agent || vendor || flavor || OWN_VENDOR,
        flavor: agent || flavor || vendor || OWN_VENDOR,
        ...(modelId && { modelId }),
      },
    },
  ]);
}

/** The machine may still report a session that it has just started as inactive. */
async function fetchSpawnedSession(machineId: string, sessionId: string, spawnedAt: number): Promise<void> {
  const { sessions: rowsAtRequestStart } = storage.getState();
  const row = await foldFailure(
    () => machineGetSession(machineId, sessionId),
    () => null,
  );
  if (!row) return;
  const { sessions, applySessions } = storage.getState();
  const current = sessions.get(sessionId);
  const activeRow = {
    ...row,
    active: row.active || current?.active === true,
    activeAt: Math.max(row.activeAt, current?.activeAt ?? 0, spawnedAt),
  };
  applySessions([activeRow], rowsAtRequestStart);
}

function readThread({ success, thread, session }: MachineAnswer, machineId: string): IncomingSession | null {
  return success === true ? readSessionRow(thread ?? session, machineId) : null;
}
