/**
 * What the user chose for single sessions, as this device remembers it. After a restart each choice is the seed of its
 * session's first row: machines send their sessions one after another, and some not for days. Other tabs of the browser
 * write to these records too, so none of them is cached in memory: a draft that was sent in another tab would come back.
 */
import {
  loadSessionDrafts,
  loadSessionFastModes,
  loadSessionPermissionModes,
  loadSessionRuntimeEfforts,
  loadSessionSandboxPolicies,
  saveSessionDrafts,
  saveSessionFastModes,
  saveSessionPermissionModes,
  saveSessionRuntimeEfforts,
  saveSessionSandboxPolicies,
} from '../settings/persistence';
import type { Session } from './types';

export const DEFAULT_RUNTIME_EFFORT = 'default';
export const DEFAULT_SANDBOX_POLICY = 'workspace_write';

/** The choices with which a session's first row is completed. */
export type SessionSeed = Partial<
  Pick<Session, 'draft' | 'permissionMode' | 'runtimeEffort' | 'fastMode' | 'sandboxPolicy'>
>;

const CHOICES = {
  draft: remembered(loadSessionDrafts, saveSessionDrafts, ({ draft }) => draft),
  permissionMode: remembered(
    loadSessionPermissionModes,
    saveSessionPermissionModes,
    ({ permissionMode }) => permissionMode,
  ),
  runtimeEffort: remembered(
    loadSessionRuntimeEfforts,
    saveSessionRuntimeEfforts,
    ({ runtimeEffort }) => runtimeEffort !== DEFAULT_RUNTIME_EFFORT && runtimeEffort,
  ),
  fastMode: remembered(loadSessionFastModes, saveSessionFastModes, ({ fastMode }) => fastMode),
  sandboxPolicy: remembered(
    loadSessionSandboxPolicies,
    saveSessionSandboxPolicies,
    ({ sandboxPolicy }) => sandboxPolicy !== DEFAULT_SANDBOX_POLICY && sandboxPolicy,
  ),
};

/** Reads the stored choices once, for any number of sessions. */
export function loadSeeds(): (sessionId: string) => SessionSeed {
  const drafts = CHOICES.draft.load();
  const permissionModes = CHOICES.permissionMode.load();
  const runtimeEfforts = CHOICES.runtimeEffort.load();
  const fastModes = CHOICES.fastMode.load();
  const sandboxPolicies = CHOICES.sandboxPolicy.load();
  return (sessionId) => ({
    draft: drafts.get(sessionId),
    permissionMode: permissionModes.get(sessionId),
    runtimeEffort: runtimeEfforts.get(sessionId),
    fastMode: fastModes.get(sessionId),
    sandboxPolicy: sandboxPolicies.get(sessionId),
  });
}

export function rememberChoice(choice: keyof SessionSeed, session: Session): void {
  CHOICES[choice].save(session);
}

export function forgetChoices(sessionId: string, { keepsDraft }: { keepsDraft: boolean }): void {
  const { draft, ...others } = CHOICES;
  for (const choice of Object.values(others)) choice.forget(sessionId);
  if (!keepsDraft) draft.forget(sessionId);
}

function remembered<Value>(
  read: () => Record<string, Value>,
  write: (saved: Record<string, Value>) => void,
  /** Falsy when there is nothing worth remembering. */
  chosenIn: (session: Session) => Value | null | undefined | false,
) {
  const load = () => new Map(Object.entries(read()));
  return {
    load,
    save: (session: Session) => {
      const saved = load();
      const chosen = chosenIn(session);
      if (chosen) saved.set(session.id, chosen);
      else saved.delete(session.id);
      write(Object.fromEntries(saved));
    },
    forget: (sessionId: string) => {
      const saved = load();
      if (saved.delete(sessionId)) write(Object.fromEntries(saved));
    },
  };
}
