/**
 * What a session's agent may do: its sandbox and its permission mode. Nobody may believe it to be restricted while it isn't,
 * so the screen shows the looser value for as long as it isn't known which one applies.
 */
import { isUnansweredChange } from '@/utils/rpcError';
import { onMachineReturn } from '../machines/machineReturns';
import { normalizePermissionMode } from '../store/mergeSessionRow';
import { DEFAULT_SANDBOX_POLICY } from '../store/preferenceSeeds';
import { storage } from '../store/storage';
import type { IncomingSession } from '../store/types';
import { changeSession } from './changeSession';
import { type MachineAnswer, machineIdForSession } from './envelope';
import { machineGetSession } from './sessionLists';

type AgentAccess = {
  name: string;
  /** From the strictest to the loosest. */
  values: readonly string[];
  /** Applies to a session for which nothing else is known. */
  initial: string;
  of(session: Pick<IncomingSession, 'sandboxPolicy' | 'permissionMode' | 'metadata'>): string | undefined;
  show(sessionId: string, value: string): void;
};

export const SANDBOX_POLICY: AgentAccess = {
  name: 'sandbox policy',
  values: ['workspace_write', 'unrestricted'],
  initial: DEFAULT_SANDBOX_POLICY,
  of: ({ sandboxPolicy }) => sandboxPolicy || undefined,
  show: (sessionId, policy) => storage.getState().updateSessionSandboxPolicy(sessionId, policy),
};

export const PERMISSION_MODE: AgentAccess = {
  name: 'permission mode',
  values: ['plan', 'default', 'acceptEdits', 'bypassPermissions'],
  initial: 'default',
  of: ({ permissionMode, metadata }) => {
    const mode = permissionMode || metadata?.permissionMode;
    return normalizePermissionMode(mode) ?? (mode || undefined);
  },
  show: (sessionId, mode) => storage.getState().updateSessionPermissionMode(sessionId, mode),
};

/** Shows the value unless the current one is looser. */
export function showLooser(sessionId: string, access: AgentAccess, value: string): void {
  const session = storage.getState().sessions.get(sessionId);
  const current = (session && access.of(session)) ?? access.initial;
  if (access.values.indexOf(value) > access.values.indexOf(current)) access.show(sessionId, value);
}

/** `change` must fail if the agent refuses. The new value is up to the caller to show. */
export async function changeAccess(
  sessionId: string,
  access: AgentAccess,
  value: string,
  change: () => Promise<MachineAnswer>,
): Promise<void> {
  const machineId = machineIdForSession(sessionId);
  const readValue = async () => {
    const session = machineId && (await machineGetSession(machineId, sessionId));
    const reported = session && access.of(session);
    if (reported) access.show(sessionId, reported);
  };
  try {
    const name = [access.name, value];
    const isDone = (session: IncomingSession | null) => !!session && access.of(session) === value;
    await changeSession({ machineId, sessionId, name }, change, isDone);
  } catch (error) {
    if (isUnansweredChange(error)) {
      showLooser(sessionId, access, value);
      readValue().catch(() => {
        const stop = onMachineReturn([sessionId], () => void readValue().then(stop, () => {}));
      });
    }
    throw error;
  }
}
