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
import { machineIdForSession } from './envelope';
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

type Choices = {
  last: symbol;
  /** What the agent is known to have. */
  confirmed: string;
  running: Set<Promise<unknown>>;
};

/** By the session and what is chosen for it, while any choice is on its way. */
const openChoices = new Map<string, Choices>();

/**
 * Sends a choice at once, and not only after the answers to earlier ones, so that an access that was given by mistake can be
 * taken back. Whatever order they arrive in, the last choice wins, and only its failure is reported.
 */
export async function chooseAccess(
  sessionId: string,
  access: AgentAccess,
  value: string,
  /** Resolves with the session that has the value now, or with null if it was not sent because it is no longer wanted. */
  send: (isWanted: () => boolean) => Promise<string | null>,
): Promise<void> {
  const key = JSON.stringify([sessionId, access.name]);
  const session = storage.getState().sessions.get(sessionId);
  const choices: Choices = openChoices.get(key) ?? {
    last: Symbol(),
    confirmed: (session && access.of(session)) ?? access.initial,
    running: new Set(),
  };
  const own = Symbol();
  choices.last = own;
  const isLast = () => choices.last === own;
  const earlier = [...choices.running];

  const apply = async () => {
    const target = await send(isLast);
    if (target === null) return;
    choices.confirmed = value;
    if (isLast()) access.show(target, value);
    else showLooser(target, access, value);
  };
  const track = (running: Promise<void>) => {
    openChoices.set(key, choices);
    choices.running.add(running);
    return running.finally(() => {
      choices.running.delete(running);
      if (choices.running.size === 0) openChoices.delete(key);
    });
  };

  showLooser(sessionId, access, value);
  // An earlier choice may have reached the agent after this one.
  const repeat = () => Promise.allSettled(earlier).then(() => (isLast() ? apply() : undefined));
  try {
    await track(apply());
    if (earlier.length > 0) track(repeat()).catch(() => {});
  } catch (error) {
    if (!isLast()) return;
    if (!isUnansweredChange(error)) access.show(sessionId, choices.confirmed);
    throw error;
  }
}

/** `change` must fail if the agent refuses. The new value is up to the caller to show. */
export async function changeAccess(
  sessionId: string,
  access: AgentAccess,
  value: string,
  change: () => Promise<unknown>,
): Promise<void> {
  const readValue = async () => {
    const machineId = machineIdForSession(sessionId);
    const session = machineId && (await machineGetSession(machineId, sessionId));
    const reported = session && access.of(session);
    if (reported) access.show(sessionId, reported);
  };
  try {
    await change();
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
