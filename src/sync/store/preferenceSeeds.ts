/**
 * What the user chose for single sessions, as this device remembers it. After a restart each choice waits as a seed for
 * its session's first row: machines send their sessions one after another, and some not for days.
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

export function loadSessionPreferences() {
  const choices = {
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
  const all = Object.values(choices);

  return {
    seedOf: (sessionId: string): SessionSeed => ({
      draft: choices.draft.seeds.get(sessionId),
      permissionMode: choices.permissionMode.seeds.get(sessionId),
      runtimeEffort: choices.runtimeEffort.seeds.get(sessionId),
      fastMode: choices.fastMode.seeds.get(sessionId),
      sandboxPolicy: choices.sandboxPolicy.seeds.get(sessionId),
    }),
    /** The session has a row that holds its choices from now on. */
    spendSeed: (sessionId: string) => {
      for (const { seeds } of all) seeds.delete(sessionId);
    },
    save: (choice: keyof SessionSeed, session: Session) => choices[choice].save(session),
    forget: (sessionId: string) => {
      for (const choice of all) choice.forget(sessionId);
    },
  };
}

function remembered<Value>(
  load: () => Record<string, Value>,
  store: (saved: Record<string, Value>) => void,
  /** Falsy when there is nothing worth remembering. */
  chosenIn: (session: Session) => Value | null | undefined | false,
) {
  const seeds = new Map(Object.entries(load()));
  return {
    seeds,
    /** The other sessions' choices stay as they are stored: another tab of the browser may have written them. */
    save: (session: Session) => {
      const saved = new Map(Object.entries(load()));
      const chosen = chosenIn(session);
      if (chosen) saved.set(session.id, chosen);
      else saved.delete(session.id);
      store(Object.fromEntries(saved));
    },
    forget: (sessionId: string) => {
      seeds.delete(sessionId);
      const saved = new Map(Object.entries(load()));
      if (saved.delete(sessionId)) store(Object.fromEntries(saved));
    },
  };
}
